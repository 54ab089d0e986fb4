#pragma once

#include <string>
#include <string_view>

// A colour with straight (not premultiplied) alpha, each part 0 to 1.
struct Color {
  float r = 1;
  float g = 1;
  float b = 1;
  float a = 1;

  // "#RGB", "#RRGGBB", "#RRGGBBAA" or one of the few names that texts use ("red", "white").
  // `otherwise` when it is none of them.
  static Color Parse(std::string_view text, Color otherwise);
  std::string Hex() const;

  Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
  friend Color operator+(Color a, Color b) { return {a.r + b.r, a.g + b.g, a.b + b.b, a.a + b.a}; }
  friend Color operator-(Color a, Color b) { return {a.r - b.r, a.g - b.g, a.b - b.b, a.a - b.a}; }
  friend Color operator*(Color a, Color b) { return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a}; }
  friend Color operator*(Color a, float b) { return {a.r * b, a.g * b, a.b * b, a.a * b}; }
  friend bool operator==(Color, Color) = default;
};
