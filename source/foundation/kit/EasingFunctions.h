#pragma once

#include "engine/Ease.h"

// The engine's curves under the names that the board uses.
namespace EasingFunctions {

inline float easeInQuad(float t) { return Eased(Ease::InQuad, t); }
inline float easeInOutQuad(float t) { return Eased(Ease::InOutQuad, t); }

}  // namespace EasingFunctions
