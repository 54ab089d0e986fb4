/*
 * Moves its colour one step through those in play and lets new lanterns come only while fewer are
 * counted than the goal still wants.
 */
#include "board/blockers/PaperLantern.h"

#include "board/SessionInfo.h"
#include "engine/Classes.h"

template struct Registered<PaperLantern>;
static const ReactionKind<PaperLanternReaction> paperLanternKind;

bool PaperLantern::GenerationCondition() const {
  return Count<PaperLantern>() < SessionInfo::current->ChipCompleteTargetLeft<PaperLantern>();
}

void PaperLantern::AfterMove() {
  const std::vector<ItemColor> inPlay = SessionInfo::current->ColorsInPlay();
  const auto now = std::find(inPlay.begin(), inPlay.end(), color);
  // With red, green and blue in play, red turns green and blue goes back to red. A colour that is
  // not in play also starts again at the front.
  Repaint(now == inPlay.end() || now + 1 == inPlay.end() ? inPlay.front() : now[1]);
  if (animator) animator->Play("ChangeColor");
}
