#include "session/view/TargetCounterColor.h"

#include "board/SetSpriteColor.h"
#include "engine/Classes.h"

static const Registered<TargetCounterColor> registered;

void TargetCounterColor::SetColor(ItemColor newColor) {
  color = newColor;
  SetSpriteColor::SetColorBelow(*object, color);
}
