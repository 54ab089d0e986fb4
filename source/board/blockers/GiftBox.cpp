#include "board/blockers/GiftBox.h"

#include "engine/Classes.h"
#include "session/SessionInfo.h"

static const Registered<GiftBox> registered;

bool GiftBox::GenerationCondition() const {
  return Count<GiftBox>() < SessionInfo::current->ChipCompleteTargetLeft<GiftBox>();
}
