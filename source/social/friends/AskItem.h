#pragma once

#include <string>

#include "engine/Component.h"

// A friend who can be asked for a life, with a tick that a tap changes.
class AskItem final : public Component {
 public:
  void Describe(Fields& f) override;
  void Show(const std::string& id, bool isTicked);

  Ref<SceneObject> tick;

 private:
  void Toggle();
  std::string friendId;
};
