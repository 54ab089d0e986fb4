#pragma once

#include "engine/Vector2.h"

// The sparkles around a piece of furniture that was just bought.
namespace DecorBoughtEffect {
void Show(Vector2 position);
// Below one that stands on the floor.
void StirDust(Vector2 feet);
}  // namespace DecorBoughtEffect
