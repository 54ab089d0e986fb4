/*
 * Keeps two views of the same slots in step: a list in order of adding, and a table by cell that
 * grows only as far as needed.
 */
#include "board/SlotGrid.h"

#include <algorithm>
#include <stdexcept>

#include "board/Slot.h"

void SlotGrid::Add(int2 cell, Slot* slot) {
  const std::size_t place = Place(cell);
  // Place gives the largest size_t for cells outside its columns or below row 0, so one test
  // catches these and rows that are too high. Cell (63, 63) has place 4095, the last allowed.
  if (place >= std::size_t{columns} * columns) throw std::invalid_argument("No board has a slot at " + cell.ToString());
  if (Contains(cell)) throw std::invalid_argument("Two slots at " + cell.ToString());
  if (cells.size() <= place) cells.resize(place + 1);
  cells[place] = slot;
  slots.push_back(slot);
}

void SlotGrid::Remove(int2 cell) {
  Slot* slot = At(cell);
  if (!slot) return;
  std::erase(slots, slot);
  cells[Place(cell)] = nullptr;
}

void SlotGrid::Clear() {
  slots.clear();
  cells.clear();
}
