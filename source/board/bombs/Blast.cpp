/*
 * Spreads an explosion over the board. BlastLines holds the directions and the width, RunRays
 * walks them outwards and a Blast passes the hits on to the slots. The Blast remembers what it has
 * hit, so one object has to serve the whole explosion.
 */
#include "board/bombs/Blast.h"

#include <algorithm>

#include "board/GameStatus.h"
#include "board/SessionInfo.h"
#include "board/Slot.h"
#include "board/effects/LineExplosionEffect.h"
#include "engine/Fields.h"

void BlastLines::Describe(Fields& f) {
  f("top", top)("topRight", topRight)("right", right)("bottomRight", bottomRight);
  f("bottom", bottom)("bottomLeft", bottomLeft)("left", left)("topLeft", topLeft)("offset", offset);
}

std::vector<Side> BlastLines::Sides() const {
  const std::pair<bool, Side> all[]{
      {top, Side::Top},       {topRight, Side::TopRight},     {right, Side::Right}, {bottomRight, Side::BottomRight},
      {bottom, Side::Bottom}, {bottomLeft, Side::BottomLeft}, {left, Side::Left},   {topLeft, Side::TopLeft}};
  std::vector<Side> sides;
  for (const auto& [isSet, side] : all)
    if (isSet) sides.push_back(side);
  return sides;
}

void BlastLines::ShowRays(IEffect& effect) const {
  if (auto* beams = effect.As<LineExplosionEffect>()) beams->SetSides(Sides());
}

void Blast::Count(std::initializer_list<std::pair<Status, int>> counts) {
  if (SessionInfo::current->IsTargetReached()) return;
  for (const auto& [status, count] : counts) GameStatus::Instance().Add(status, count);
}

void Blast::Hit(int2 cell, bool hitsFloor) {
  if (std::find(cells.begin(), cells.end(), cell) != cells.end()) return;
  cells.push_back(cell);
  if (Slot* slot = Slot::allActive->At(cell)) Hit(slot, hitsFloor);
}

void Blast::Hit(Slot* slot, bool hitsFloor) {
  IChip* chip = slot->chip;
  // A chip of two by two cells that counts as one slot is hit through the first cell reached. At
  // the other three this returns, after at most a hit on the block there.
  if (chip && std::find(chips.begin(), chips.end(), chip) != chips.end()) {
    if (hitsFloor && slot->block && slot->block->As<ISlotRendererBlocker>()) slot->Hit(HitReason::BombExplosion);
    return;
  }
  const auto* large = chip ? chip->As<IMultiSlot>() : nullptr;
  if (large && large->CountAsASlot()) chips.push_back(chip);
  slot->HitAndScore(HitReason::BombExplosion);
}

void Blast::HitRing(int2 center, int distance) {
  // A copy, since hits may change the active slots. These hits bypass the list of cells, which
  // rings of different distance don't need: they share no cell.
  for (Slot* slot : std::vector<Ref<Slot>>(Slot::allActive->begin(), Slot::allActive->end()))
    if (slot->position.EightSideDistanceTo(center) == distance) Hit(slot, floors == Floors::All);
}

void Blast::HitAcross(int2 cell, Side direction, int offset) {
  Hit(cell);
  for (int k = 1; k <= offset; ++k)
    for (const int turn : {-2, 2})
      Hit(cell + Utils::ToInt2(Utils::RotateSide(direction, turn)) * k, floors == Floors::All);
}

// Lines and blast come by value, because the routine outlives the call and references could dangle
// while it waits.
Routine<> RunRays(int2 center, BlastLines lines, int firstStep, float pushRadius, float pushForce, Blast blast) {
  const std::vector<Side> active = lines.Sides();
  std::vector<Side> sides;
  std::copy_if(Utils::allSides.begin(), Utils::allSides.end(), std::back_inserter(sides),
               [&active](Side side) { return std::find(active.begin(), active.end(), side) != active.end(); });
  for (int step = firstStep; !sides.empty(); ++step) {
    // A ray ends at the window's edge, not at a cell without an active slot. From column 2 in a
    // window of columns 0 to 4, a ray to the right takes 3 and 4 and is dropped at step 3.
    std::erase_if(sides, [&](Side side) {
      return !SessionInfo::current->activeArea.IsItInclude(center + Utils::ToInt2(side) * step);
    });
    for (const Side side : sides) {
      const int2 cell = center + Utils::ToInt2(side) * step;
      if (const Slot* slot = Slot::allActive->At(cell)) IChip::Explode(slot->object->Position(), pushRadius, pushForce);
      blast.HitAcross(cell, side, lines.offset);
    }
    co_await Seconds(0.06f);
  }
}
