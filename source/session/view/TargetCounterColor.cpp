/*
 * Keeps the counter's colour and has SetSpriteColor apply it from its object downwards.
 */
#include "session/view/TargetCounterColor.h"

#include "board/SetSpriteColor.h"
#include "engine/Classes.h"

template struct Registered<TargetCounterColor>;

void TargetCounterColor::SetColor(ItemColor newColor) {
  color = newColor;
  SetSpriteColor::SetColorBelow(*object, color);
}
