#include "board/blockers/GiftBox.h"

#include "board/SessionInfo.h"
#include "engine/Classes.h"

static const Registered<GiftBox> registered;

bool GiftBox::GenerationCondition() const {
  return Count<GiftBox>() < SessionInfo::current->ChipCompleteTargetLeft<GiftBox>();
}
