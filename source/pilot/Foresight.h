#pragma once

#include <vector>

#include "foundation/kit/area.h"

class Slot;

// Sees a tap ahead, as people do who want to get at something: how the chips lie once a group is gone,
// and whether one of them can then be matched where the goals need it.
class Foresight {
 public:
  Foresight();
  // Whether a goal asks for what lies there, or for what it throws onto the board.
  static bool IsWanted(Slot& slot);
  // How many of the wanted things could be reached afterwards and can't be now.
  int WaysOpened(const std::vector<Slot*>& group) const;
  // Where a power-up would bring on what no match reaches now.
  const std::vector<int2>& Unreached() const { return unreached; }

 private:
  // What lies in a cell: a colour, or one of these.
  enum Cell { Gap = -3, Fixed, Empty, Other = 100 };
  using Cells = std::vector<int>;

  int Get(const Cells& cells, int2 at) const;
  void Fall(Cells& cells) const;
  bool CanBeMatched(const Cells& cells, int2 at) const;
  // Whether a match in one of these cells is possible.
  bool IsOpen(const Cells& cells, const std::vector<int2>& way) const;
  std::size_t Index(int2 at) const { return static_cast<std::size_t>(at.y * size.x + at.x); }

  int2 size;
  Cells now;
  std::vector<std::vector<int2>> closedWays;  // where a match would do it, for each wanted thing
  std::vector<int2> unreached;
};
