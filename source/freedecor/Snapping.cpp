/*
 * Works out where a piece should rest, from boxes alone and without moving anything: each function
 * returns a new centre for the caller to use. Settle applies the rule of a piece to an area, while
 * Clear and LookOut keep it reachable beside the controls on the screen.
 */
#include "freedecor/Snapping.h"

#include <algorithm>
#include <cmath>
#include <set>
#include <string>

#include "foundation/DataTexts.h"

namespace {

// The sides that a rule gives this mode.
std::set<std::string, std::less<>> SidesOf(std::string_view rule, std::string_view mode) {
  // For "top:out,bottom:in" the mode "in" gives only "bottom". Parts that aren't a side and a mode
  // are passed over.
  std::set<std::string, std::less<>> sides;
  for (const std::string& part : Utilities::Split(rule, ",")) {
    const std::vector<std::string> pair = Utilities::Split(part, ":");
    if (pair.size() == 2 && pair[1] == mode) sides.insert(pair[0]);
  }
  return sides;
}

}  // namespace

Vector2 Snapping::Settle(std::string_view rule, const Box& area, const Box& piece) {
  const auto in = SidesOf(rule, "in"), out = SidesOf(rule, "out");
  const Vector2 place = piece.Center(), half = piece.Size() / 2;
  const Vector2 nearest{std::clamp(place.x, area.min.x, area.max.x), std::clamp(place.y, area.min.y, area.max.y)};
  Vector2 rest = place;

  // Beyond the area, without touching it.
  const bool above = out.contains("top") && piece.min.y > area.max.y;
  const bool below = out.contains("bottom") && piece.max.y < area.min.y;
  const bool right = out.contains("right") && piece.min.x > area.max.x;
  const bool left = out.contains("left") && piece.max.x < area.min.x;
  if (above || below || right || left) {
    // The centre goes to the nearest point of the area, then half a piece outwards, so that the
    // edges touch. With an area up to y 10, a piece 4 high at y 15 comes to rest at 12.
    rest = nearest;
    if (above || below) rest.y += above ? half.y : -half.y;
    if (right || left) rest.x += right ? half.x : -half.x;
  }

  // Over its edge. The lower edge counts more: a piece that is too high stands.
  const bool overLower = in.contains("bottom") && piece.min.y < area.min.y;
  const bool overUpper = in.contains("top") && piece.max.y > area.max.y;
  // This starts from the edge and not from rest, so on this axis "in" overrules what was set
  // above.
  if (overLower || overUpper) rest.y = overLower ? area.min.y + half.y : area.max.y - half.y;
  const bool overSide =
      (in.contains("right") && piece.max.x > area.max.x) || (in.contains("left") && piece.min.x < area.min.x);
  if (overSide) {
    // A piece wider than the area would turn the limits of the clamp round. With half the area as
    // the margin they meet: a piece 14 wide in an area from 0 to 10 ends at 5.
    const float margin = std::min(half.x, area.Size().x / 2);
    rest.x = std::clamp(place.x, area.min.x + margin, area.max.x - margin);
  }
  return rest;
}

Vector2 Snapping::Clear(const Box& button, const Box& piece) {
  if (!piece.Overlaps(button)) return piece.Center();
  const float up = button.max.y - piece.min.y;
  // The middle of the screen is x 0, so a button on the left pushes to the right and the other way
  // round. If the way up is 2 and the way inwards 1, the piece moves 1 sideways; a tie also goes
  // sideways.
  const float inwards = button.Center().x < 0 ? button.max.x - piece.min.x : button.min.x - piece.max.x;
  return piece.Center() + (up < std::abs(inwards) ? Vector2{0, up} : Vector2{inwards, 0});
}

Vector2 Snapping::LookOut(const Box& row, const Box& piece) {
  constexpr float grip = 1;
  const float beside = std::max(row.min.x - piece.min.x, piece.max.x - row.max.x);
  // A piece lower than the grip needs to show only its own height. With the row's top at 2 and a
  // piece 3 high that reaches 2.4, 0.4 is visible and the piece rises by 0.6.
  const float above = piece.max.y - row.max.y, wanted = std::min(grip, piece.Size().y);
  return piece.Center() + Vector2{0, beside < grip && above < wanted ? wanted - above : 0};
}
