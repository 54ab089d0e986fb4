#pragma once

#include "engine/Color.h"
#include "engine/Component.h"

// The floor of a slot, in two tones by turns, so that cells are easy to tell apart.
class SlotFloor final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;

  Color odd;
};
