#pragma once

#include "board/blockers/BlockerReaction.h"
#include "board/blockers/ClosingBlocker.h"

// Opens with the first hit. Without another one in the next move its lid is shut again.
class JewelleryBox final : public ClosingBlocker {
 public:
  void OnChangeLayer(int newLayer) override;

 private:
  bool IsTimeToClose() override;
  int changeLayerDate = -1;  // the match that opened it
};

class JewelleryBoxReaction final : public BlockerReaction<JewelleryBox> {};
