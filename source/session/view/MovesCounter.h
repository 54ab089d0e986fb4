#pragma once

#include "engine/Component.h"

class Text;

// Shows how many moves are left.
class MovesCounter final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnFrame() override;

  Ref<Text> label;

 private:
  int shown = -1;
};
