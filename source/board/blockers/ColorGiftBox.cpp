/*
 * Draws a random colour only for a box that has no physical one yet, and limits how many boxes are
 * generated.
 */
#include "board/blockers/ColorGiftBox.h"

#include "board/SessionInfo.h"
#include "engine/Classes.h"

template struct Registered<ColorGiftBox>;

void ColorGiftBox::OnSetup(Slot* at) {
  if (!ItemColorUtils::IsPhysicalColor(color)) ColoredBlocker::OnSetup(at);
}

bool ColorGiftBox::GenerationCondition() const {
  // With 3 still to collect and 3 on the board, no more come; with 2 on the board, one may.
  return Count<ColorGiftBox>() < SessionInfo::current->ChipCompleteTargetLeft<ColorGiftBox>();
}
