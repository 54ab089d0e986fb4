#pragma once

#include "engine/Component.h"

class Text;

// The score as a number that runs up.
class ScoreCounter final : public Component {
 public:
  void OnEnable() override;
  void OnFrame() override;

 private:
  Ref<Text> label;
  float current = 0;
};
