/*
 * Lists the cells of a rectangle, none when a side is 0 or less, and describes its fields.
 */
#include "foundation/kit/area.h"

#include "engine/Fields.h"

std::vector<int2> area::GetPoints() const {
  std::vector<int2> points;
  for (int x = left(); x <= right(); ++x)
    for (int y = down(); y <= up(); ++y) points.push_back({x, y});
  return points;
}

void area::Describe(Fields& f) { f("position", position)("size", size); }
