#pragma once

#include <algorithm>
#include <cmath>
#include <string>
#include <string_view>

class Fields;

// Two bounds, in any order.
struct FloatRange {
  FloatRange() = default;
  FloatRange(float value) : min(value), max(value) {}
  FloatRange(float min, float max) : min(min), max(max) {}

  // The first "(0.5,2)" in a text, without blanks and signs. Throws when there is none.
  static FloatRange Parse(std::string_view text);
  std::string ToString() const;
  void Describe(Fields& f);

  float interval() const { return std::abs(max - min); }
  bool IsInRange(float value) const { return std::min(min, max) <= value && value <= std::max(min, max); }
  float Lerp(float part) const { return min + (max - min) * std::clamp(part, 0.f, 1.f); }

  float min = 0;
  float max = 0;
};
