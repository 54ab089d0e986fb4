/*
 * Numbers the neighbours of a cell from 0 to 7, so that turning is arithmetic modulo 8, while
 * steps, parts and cosines are read from one table through Facts. Null has an empty row there, so
 * adding it to a cell leaves the cell where it is.
 */
#pragma once

#include <array>

#include "foundation/kit/int2.h"

// The eight neighbours of a cell, against the clock in steps of 45 degrees.
enum class Side { Null = -1, Right, TopRight, Top, TopLeft, Left, BottomLeft, Bottom, BottomRight };

namespace Utils {

inline constexpr float sin45 = 0.7071f;

inline constexpr std::array allSides{Side::Right, Side::TopRight,   Side::Top,    Side::TopLeft,
                                     Side::Left,  Side::BottomLeft, Side::Bottom, Side::BottomRight};
inline constexpr std::array straightSides{Side::Right, Side::Top, Side::Left, Side::Bottom};
inline constexpr std::array slantedSides{Side::TopRight, Side::TopLeft, Side::BottomLeft, Side::BottomRight};

struct SideFacts {
  int2 step;
  Side horizontal = Side::Null, vertical = Side::Null;
  float cos = 0, sin = 0;
};

// The rows must follow the order of the enum, shifted by one: Null is row 0, Right row 1,
// BottomRight row 8.
inline constexpr std::array<SideFacts, 9> sideFacts{{
    {},  // no side
    {{1, 0}, Side::Right, Side::Null, 1, 0},
    {{1, 1}, Side::Right, Side::Top, sin45, sin45},
    {{0, 1}, Side::Null, Side::Top, 0, 1},
    {{-1, 1}, Side::Left, Side::Top, -sin45, sin45},
    {{-1, 0}, Side::Left, Side::Null, -1, 0},
    {{-1, -1}, Side::Left, Side::Bottom, -sin45, -sin45},
    {{0, -1}, Side::Null, Side::Bottom, 0, -1},
    {{1, -1}, Side::Right, Side::Bottom, sin45, -sin45},
}};

constexpr const SideFacts& Facts(Side side) {
  // Null is -1, which wraps round to 0 when 1 is added. Any number beyond the table also ends at
  // row 0.
  const auto number = static_cast<unsigned>(side) + 1;
  return sideFacts[number < sideFacts.size() ? number : 0];
}

constexpr int X(Side side) { return Facts(side).step.x; }
constexpr int Y(Side side) { return Facts(side).step.y; }
constexpr int2 ToInt2(Side side) { return Facts(side).step; }
constexpr Side Horizontal(Side side) { return Facts(side).horizontal; }
constexpr Side Vertical(Side side) { return Facts(side).vertical; }
constexpr float Cos(Side side) { return Facts(side).cos; }
constexpr float Sin(Side side) { return Facts(side).sin; }
// TopLeft is 3, so its angle is 135. Null shares 0 with Right.
constexpr float ToAngle(Side side) { return side == Side::Null ? 0 : static_cast<float>(side) * 45; }

// Steps of 45 degrees, against the clock when positive.
constexpr Side RotateSide(Side side, int steps) {
  // Unsigned sums wrap at a multiple of 8, so negative steps work too: Right by -1 is 4294967295,
  // and modulo 8 that is 7, BottomRight. The side must not be Null, which would count as 7.
  return static_cast<Side>((static_cast<unsigned>(side) + static_cast<unsigned>(steps)) % 8);
}
// The opposite one.
constexpr Side MirrorSide(Side side) { return RotateSide(side, 4); }
constexpr bool IsStraight(Side side) { return side != Side::Null && static_cast<int>(side) % 2 == 0; }

}  // namespace Utils

// The neighbour of a cell.
constexpr int2 operator+(int2 cell, Side side) { return cell + Utils::ToInt2(side); }
