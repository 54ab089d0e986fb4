#pragma once

#include <vector>

#include "engine/Ref.h"
#include "foundation/kit/int2.h"

class Slot;

// Slots by their cell. They keep the order in which they were added, and finding one is a look into
// an array: the board asks for its neighbours all the time.
//   for (Slot* slot : *Slot::allActive) ...
class SlotGrid {
 public:
  // The slot of a cell, or none.
  Slot* At(int2 cell) const {
    const std::size_t place = Place(cell);
    return place < cells.size() ? cells[place].Get() : nullptr;
  }
  bool Contains(int2 cell) const { return At(cell) != nullptr; }

  // Throws when there is one already, or when no level is that large.
  void Add(int2 cell, Slot* slot);
  void Remove(int2 cell);
  void Clear();

  std::size_t Count() const { return slots.size(); }
  auto begin() const { return slots.begin(); }
  auto end() const { return slots.end(); }

 private:
  static constexpr int columns = 64;
  static std::size_t Place(int2 cell) {
    if (cell.x < 0 || cell.x >= columns || cell.y < 0) return static_cast<std::size_t>(-1);
    return static_cast<std::size_t>(cell.y) * columns + static_cast<std::size_t>(cell.x);
  }

  std::vector<Ref<Slot>> slots;
  std::vector<Ref<Slot>> cells;
};
