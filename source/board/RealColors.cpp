/*
 * Finds the tint of a chip by using the colour's enum value as an index, so the six entries must
 * stay in the order of the physical colours.
 */
#include "board/RealColors.h"

#include <array>

Color RealColors::Get(ItemColor color) {
  static constexpr std::array<Color, 6> colors{{
      {0.85f, 0.11f, 0, 1},
      {0, 0.8f, 0, 1},
      {0.04f, 0.41f, 0.99f, 1},
      {1, 1, 0, 1},
      {0.95f, 0.09f, 0.98f, 1},
      {0.27f, 0.87f, 0.93f, 1},
  }};
  return ItemColorUtils::IsPhysicalColor(color) ? colors[static_cast<std::size_t>(color)] : Color();
}
