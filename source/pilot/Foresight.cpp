/*
 * Foretells whether removing a group of chips makes a match possible where a goal needs one. The
 * constructor takes a snapshot of the board as plain numbers and notes the wanted things that no
 * match reaches yet. WaysOpened then plays a removal on a copy of it, lets the chips fall and
 * counts which of those ways have opened. The snapshot isn't renewed, so a changed board needs a
 * new object.
 */
#include "pilot/Foresight.h"

#include <algorithm>

#include "board/SessionInfo.h"
#include "board/SimpleChip.h"
#include "board/Slot.h"
#include "board/blockers/Balloon.h"
#include "board/blockers/DamagedBeside.h"
#include "board/blockers/ShootingGenerator.h"

namespace {

// Cells in which a match brings the slot's content on its way, or harms it.
std::vector<int2> WaysTo(Slot& slot) {
  ISlotContent* content = slot.GetCurrentContent();
  if (!content || content->As<Balloon>()) return {};
  if (content->As<IDropItem>()) {
    const Slot* below = slot[Side::Bottom];
    if (below && below->GetCurrentContent() == content) return {};  // it is large, and this its upper half
    return {slot.position + Side::Bottom};
  }
  std::vector<int2> ways;
  if (dynamic_cast<DamagedBeside*>(content))
    for (const Side side : Utils::straightSides) ways.push_back(slot.position + side);
  return ways;
}

}  // namespace

bool Foresight::IsWanted(Slot& slot) {
  constexpr int much = 9;  // goals say more of what they ask for
  if (dynamic_cast<ShootingGenerator*>(slot.GetCurrentContent())) return true;
  const auto& goals = SessionInfo::current->goals;
  return std::any_of(goals.begin(), goals.end(),
                     [&slot](ILevelGoal* goal) { return !goal->IsComplete() && goal->GetAssess(slot) > much; });
}

// Two passes, since IsOpen looks at neighbours and needs all cells filled in first. Cells without
// an active slot remain Gap; a blocked slot is Fixed whatever chip it holds.
Foresight::Foresight() : size(SessionInfo::current->design.Area().size) {
  now.assign(static_cast<std::size_t>(size.x * size.y), Gap);
  for (Slot* slot : *Slot::allActive) {
    int& cell = now[Index(slot->position)];
    if (slot->block || (slot->chip && slot->chip->As<IAntiGravity>()))
      cell = Fixed;
    else if (!slot->chip)
      cell = Empty;
    else
      cell = slot->chip->As<SimpleChip>() ? static_cast<int>(slot->Color()) : Other;
  }
  for (Slot* slot : *Slot::allActive) {
    std::vector<int2> way = WaysTo(*slot);
    if (way.empty() || !IsWanted(*slot) || IsOpen(now, way)) continue;
    // A drop item is reached through the cell below it, other content at its own place. This must
    // come before the way is moved from.
    unreached.push_back(slot->GetCurrentContent()->As<IDropItem>() ? way.front() : slot->position);
    closedWays.push_back(std::move(way));
  }
}

int Foresight::WaysOpened(const std::vector<Slot*>& group) const {
  if (closedWays.empty()) return 0;
  Cells later = now;
  for (const Slot* slot : group) later[Index(slot->position)] = Empty;
  Fall(later);
  return static_cast<int>(std::count_if(closedWays.begin(), closedWays.end(),
                                        [&](const std::vector<int2>& way) { return IsOpen(later, way); }));
}

int Foresight::Get(const Cells& cells, int2 at) const {
  const bool isInside = at.x >= 0 && at.y >= 0 && at.x < size.x && at.y < size.y;
  return isInside ? cells[Index(at)] : Gap;
}

// Goes upwards, so that the hole a chip leaves is filled in its turn. Chips pass gaps but not
// Fixed: from the bottom, {Empty, 2, Fixed, 1} becomes {2, Empty, Fixed, 1}. Nothing new drops in
// from above.
void Foresight::Fall(Cells& cells) const {
  for (int x = 0; x < size.x; ++x)
    for (int y = 0; y < size.y; ++y) {
      if (Get(cells, {x, y}) != Empty) continue;
      int from = y + 1;
      while (from < size.y && (Get(cells, {x, from}) == Empty || Get(cells, {x, from}) == Gap)) ++from;
      if (from < size.y && Get(cells, {x, from}) != Fixed) std::swap(cells[Index({x, y})], cells[Index({x, from})]);
    }
}

bool Foresight::CanBeMatched(const Cells& cells, int2 at) const {
  const int color = Get(cells, at);
  // Two equal neighbours suffice. The bounds keep two gaps, two empty cells or two Other chips
  // from passing as a pair.
  return color >= 0 && color < Other &&
         std::any_of(
             Utils::straightSides.begin(), Utils::straightSides.end(),
             [&](Side side) { return Get(cells, at + side) == color; });
}

bool Foresight::IsOpen(const Cells& cells, const std::vector<int2>& way) const {
  return std::any_of(way.begin(), way.end(), [&](int2 at) { return CanBeMatched(cells, at); });
}
