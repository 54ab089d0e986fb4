#pragma once

#include <string>
#include <vector>

#include "foundation/kit/int2.h"

// A rectangle of cells: its bottom-left one and how many there are each way.
struct area {
  int2 position;
  int2 size{1, 1};

  int left() const { return position.x; }
  int down() const { return position.y; }
  int right() const { return position.x + size.x - 1; }
  int up() const { return position.y + size.y - 1; }
  int width() const { return size.x; }
  int height() const { return size.y; }

  bool IsItInclude(int2 point) const {
    return left() <= point.x && point.x <= right() && down() <= point.y && point.y <= up();
  }
  // Column by column, each from below.
  std::vector<int2> GetPoints() const;

  // "position:(0, 0) size:(9, 9)"
  std::string ToString() const { return "position:" + position.ToString() + " size:" + size.ToString(); }
  void Describe(Fields& f);

  friend bool operator==(const area&, const area&) = default;
};

template <>
struct std::hash<area> {
  std::size_t operator()(const area& cells) const noexcept {
    return std::hash<int2>()(cells.position) + std::hash<int2>()(cells.size);
  }
};
