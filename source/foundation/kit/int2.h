#pragma once

#include <compare>
#include <cstdlib>
#include <functional>
#include <string>
#include <string_view>

class Fields;

// A cell of the board's grid by its column and row, y up. Ordered column by column, from below.
struct int2 {
  static const int2 zero, right, up, left, down, one;

  int x = 0;
  int y = 0;

  // The first "(3,-1)" in a text, blanks after the comma allowed. Throws when there is none.
  static int2 Parse(std::string_view text);
  // "(3, -1)"
  std::string ToString() const;
  void Describe(Fields& f);

  friend constexpr int2 operator+(int2 a, int2 b) { return {a.x + b.x, a.y + b.y}; }
  friend constexpr int2 operator-(int2 a, int2 b) { return {a.x - b.x, a.y - b.y}; }
  friend constexpr int2 operator*(int2 a, int n) { return {a.x * n, a.y * n}; }
  friend constexpr int2 operator*(int n, int2 a) { return a * n; }
  friend constexpr auto operator<=>(int2, int2) = default;

  // Steps to another cell over straight sides only, and over all eight.
  int FourSideDistanceTo(int2 other) const { return std::abs(x - other.x) + std::abs(y - other.y); }
  int EightSideDistanceTo(int2 other) const { return std::max(std::abs(x - other.x), std::abs(y - other.y)); }
};

inline constexpr int2 int2::zero{0, 0}, int2::right{1, 0}, int2::up{0, 1}, int2::left{-1, 0}, int2::down{0, -1},
    int2::one{1, 1};

template <>
struct std::hash<int2> {
  std::size_t operator()(int2 cell) const noexcept {
    return static_cast<std::uint32_t>(cell.x) * 0x9E3779B1u ^ static_cast<std::uint32_t>(cell.y);
  }
};
