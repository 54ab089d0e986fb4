#pragma once

#include "engine/Component.h"

struct DialogueDataRow;

// People write to each other, before a blurred room: each line adds a message below the others.
class DialogueChat final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnCreate() override;

  // The ground grows while the room melts.
  void SetShown(bool shown);
  void Show(const DialogueDataRow& line);
  Routine<> Leave();
  void Clear();

 private:
  void Open(float blur, float newWidth, float seconds);

  Ref<SceneObject> room;
  Ref<SceneObject> ground;
  Ref<SceneObject> tapToContinue;
  // Vadiz writes at the right, all others at the left.
  Ref<SceneObject> leftMessage, rightMessage;
  float width = 0;
};
