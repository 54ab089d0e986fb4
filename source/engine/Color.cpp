/*
 * Turns texts into colours and back. Parse swaps a name for its hex form and widens short forms to
 * eight digits, so that one way of reading serves all; Hex writes those eight digits, which Parse
 * takes again.
 */
#include "engine/Color.h"

#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <utility>

namespace {
constexpr std::pair<std::string_view, std::string_view> named[] = {
    {"white", "#ffffff"}, {"black", "#000000"}, {"red", "#ff0000"},    {"green", "#008000"},  {"blue", "#0000ff"},
    {"yellow", "#ffff00"}, {"orange", "#ffa500"}, {"purple", "#800080"}, {"grey", "#808080"}, {"clear", "#00000000"},
};
}

Color Color::Parse(std::string_view text, Color otherwise) {
  for (auto [name, hex] : named)
    if (text == name) text = hex;
  if (text.empty() || text[0] != '#') return otherwise;
  std::string digits(text.substr(1));
  // Checked first because strtoul would also take signs, spaces and "0x".
  if (digits.find_first_not_of("0123456789abcdefABCDEF") != std::string::npos) return otherwise;
  // "#f80" becomes ff8800 here and ff8800ff in the next step.
  if (digits.size() == 3) digits = {digits[0], digits[0], digits[1], digits[1], digits[2], digits[2]};
  if (digits.size() == 6) digits += "ff";
  if (digits.size() != 8) return otherwise;
  const unsigned long value = std::strtoul(digits.c_str(), nullptr, 16);
  const auto part = [value](int shift) { return static_cast<float>(value >> shift & 255) / 255.f; };
  return {part(24), part(16), part(8), part(0)};
}

std::string Color::Hex() const {
  // fmax turns NaN into 0, so each part is 0 to 255 and fits its two digits.
  const auto part = [](float value) { return static_cast<int>(std::lround(std::fmin(std::fmax(value, 0), 1) * 255)); };
  char text[10];
  std::snprintf(text, sizeof text, "#%02x%02x%02x%02x", part(r), part(g), part(b), part(a));
  return text;
}
