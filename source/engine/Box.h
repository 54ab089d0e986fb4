#pragma once

#include <algorithm>

#include "engine/Vector2.h"

// A rectangle with upright sides.
struct Box {
  Vector2 min;
  Vector2 max;

  static Box Around(Vector2 center, Vector2 size) { return {center - size / 2, center + size / 2}; }

  Vector2 Size() const { return max - min; }
  Vector2 Center() const { return (min + max) / 2; }
  bool Contains(Vector2 point) const {
    return point.x >= min.x && point.x <= max.x && point.y >= min.y && point.y <= max.y;
  }
  bool Overlaps(const Box& other) const {
    return min.x < other.max.x && other.min.x < max.x && min.y < other.max.y && other.min.y < max.y;
  }
  // The smallest box that holds this one and the point.
  Box With(Vector2 point) const {
    return {{std::min(min.x, point.x), std::min(min.y, point.y)}, {std::max(max.x, point.x), std::max(max.y, point.y)}};
  }
  // What both boxes share; it has no size when they don't touch.
  Box Cut(const Box& other) const {
    const Vector2 low{std::max(min.x, other.min.x), std::max(min.y, other.min.y)};
    return {low, {std::max(low.x, std::min(max.x, other.max.x)), std::max(low.y, std::min(max.y, other.max.y))}};
  }
  friend bool operator==(const Box&, const Box&) = default;
};
