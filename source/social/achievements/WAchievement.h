#pragma once

#include "shell/windows/WindowBase.h"

// Lists the player's achievements.
class WAchievement final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;

  Ref<SceneObject> row;  // copied for each
};
