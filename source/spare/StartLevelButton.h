#pragma once

#include "engine/Component.h"

// Starts the selected level anew, without leaving the level's scene.
class StartLevelButton final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnClick();
};
