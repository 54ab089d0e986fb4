#pragma once

#include "board/blockers/BlockerReaction.h"
#include "board/blockers/ColoredBlocker.h"

// Its colour changes after each move. A match of the one that it shows takes it.
class PaperLantern final : public ColoredBlocker, public IGeneratedWithProbability, public IGeneratedWithCondition {
 public:
  int DestroyReward() const override { return 3; }
  bool GenerationCondition() const override;
  // The next of the colours in play.
  void AfterMove();
};

class PaperLanternReaction final : public BlockerReaction<PaperLantern> {};
