#pragma once

#include "board/blockers/ColoredBlocker.h"

// A fussy present: it opens beside a match of its colour.
class ColorGiftBox final : public ColoredBlocker, public IGeneratedWithProbability, public IGeneratedWithCondition {
 public:
  // Keeps a colour that it was given.
  void OnSetup(Slot* slot) override;
  bool GenerationCondition() const override;
};
