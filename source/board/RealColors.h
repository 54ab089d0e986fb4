#pragma once

#include "board/ItemColor.h"
#include "engine/Color.h"

// What the colours of chips look like.
namespace RealColors {
// White for anything that is no physical colour.
Color Get(ItemColor color);
}  // namespace RealColors
