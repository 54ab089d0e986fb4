/*
 * Builds a card from the template for each row and turns one number, the position, into the look
 * of the whole list. Drags, taps and data updates all end in JumpTo, which clamps the position,
 * tells each card its signed distance from the middle and stacks the cards by it. ScrollTo runs a
 * tween that calls JumpTo on its way, and a drag kills that tween first so that the two don't pull
 * against each other.
 */
#include "vaza/rooms/ClientScrollViewController.h"

#include <algorithm>
#include <cmath>
#include <iterator>

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Rows.h"
#include "engine/SceneObject.h"
#include "shell/TooltipManager.h"
#include "vaza/rooms/ClientRoomDataRow.h"
#include "vaza/rooms/ClientScrollViewCell.h"

template struct Registered<ClientScrollViewController>;

namespace {
constexpr float cardGap = 528;  // canvas units that a finger moves to come to the next card
}  // namespace

void ClientScrollViewController::Describe(Fields& f) { f("cellTemplate", cellTemplate); }

void ClientScrollViewController::UpdateData(const std::vector<ClientRoomDataRow>& rows) {
  cells.clear();
  FillRows(*cellTemplate, rows, [this](SceneObject& copy, const ClientRoomDataRow& row) {
    auto* cell = copy.Get<ClientScrollViewCell>();
    // The size before the push is the card's own place, so index always matches its slot in cells.
    cell->index = static_cast<int>(cells.size());
    cells.push_back(cell);
    cell->UpdateContent(row);
  });
  JumpTo(position);
}

ClientScrollViewCell* ClientScrollViewController::GetCellByIndex(int index) const {
  return index >= 0 && index < std::ssize(cells) ? cells[index].Get() : nullptr;
}

void ClientScrollViewController::OnPressedCell(const ClientScrollViewCell& cell) { ScrollTo(cell.index, 0.4f); }

// --- Motion

float ClientScrollViewController::Within(float newPosition) const {
  // With no cards the upper end would be -1; it is raised to 0, as clamp needs a range that isn't
  // reversed.
  return std::clamp(newPosition, 0.f, std::max(0.f, static_cast<float>(cells.size()) - 1));
}

void ClientScrollViewController::JumpTo(float newPosition) {
  position = Within(newPosition);
  // The nearer to the middle, the further in front.
  std::vector<ClientScrollViewCell*> byDistance(cells.begin(), cells.end());
  std::ranges::stable_sort(byDistance, std::greater(),
                           [this](const auto* cell) { return std::abs(cell->index - position); });
  for (ClientScrollViewCell* cell : byDistance) {
    cell->UpdatePosition(static_cast<float>(cell->index) - position);
    cell->object->PutLast();
  }
  Tooltips().HideTooltipImmediately();
}

void ClientScrollViewController::ScrollTo(int index, float seconds) {
  motion.Kill();
  motion = TweenValue(this, position, Within(static_cast<float>(index)), seconds, [this](float at) { JumpTo(at); })
               .Ease(Ease::InOutSine)
               .RealTime();
}

void ClientScrollViewController::OnDragBegin(const PointerEvent&) { motion.Kill(); }

void ClientScrollViewController::OnDrag(const PointerEvent& event) {
  // The finger moves against the position: 264 units to the left add half a card.
  dragSpeed = -event.delta.x * dragSensitivity / cardGap;
  JumpTo(position + dragSpeed);
}

// A quick wipe goes on to the next card.
void ClientScrollViewController::OnDragEnd(const PointerEvent&) {
  constexpr float quick = 0.02f;
  // Half a card is added before rounding: let go at 1.2 with a speed of 0.05, the aim is 1.7 and
  // card 2 follows; let go slowly, card 1 returns.
  const float aim = std::abs(dragSpeed) > quick ? position + std::copysign(0.5f, dragSpeed) : position;
  ScrollTo(static_cast<int>(std::lround(aim)), 0.3f);
}
