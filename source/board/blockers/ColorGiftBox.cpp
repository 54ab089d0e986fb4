#include "board/blockers/ColorGiftBox.h"

#include "engine/Classes.h"
#include "session/SessionInfo.h"

static const Registered<ColorGiftBox> registered;

void ColorGiftBox::OnSetup(Slot* at) {
  if (!ItemColorUtils::IsPhysicalColor(color)) ColoredBlocker::OnSetup(at);
}

bool ColorGiftBox::GenerationCondition() const {
  return Count<ColorGiftBox>() < SessionInfo::current->ChipCompleteTargetLeft<ColorGiftBox>();
}
