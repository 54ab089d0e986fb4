/*
 * Lets a new box come only while fewer are counted than the goal still wants: with 3 wanted, 2
 * allow another and 3 do not.
 */
#include "board/blockers/GiftBox.h"

#include "board/SessionInfo.h"
#include "engine/Classes.h"

template struct Registered<GiftBox>;

bool GiftBox::GenerationCondition() const {
  return Count<GiftBox>() < SessionInfo::current->ChipCompleteTargetLeft<GiftBox>();
}
