#pragma once

#include "engine/Component.h"

struct DialogueDataRow;

// People write to each other: each line adds a message below the others.
class DialogueChat final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnEnable() override;

  void Show(const DialogueDataRow& line);
  void Clear();

 private:
  Ref<SceneObject> ground;
  // Vadiz writes at the right, all others at the left.
  Ref<SceneObject> leftMessage, rightMessage;
};
