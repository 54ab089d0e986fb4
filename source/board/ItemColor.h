#pragma once

#include <array>

// Colours of chips. Level files use the first ones as places: each session maps them to others.
enum class ItemColor {
  Red,
  Green,
  Blue,
  Yellow,
  Purple,
  Cyan,
  Unknown = 100,    // none, or not known yet
  Uncolored = 101,  // a setting that asks for a random one
  Universal = 102,  // matches every colour
};

namespace ItemColorUtils {

inline constexpr std::array physiscalColors{ItemColor::Red,    ItemColor::Green,  ItemColor::Blue,
                                            ItemColor::Yellow, ItemColor::Purple, ItemColor::Cyan};

// Not for numbers between the colours and Unknown either, which files may hold.
constexpr bool IsPhysicalColor(ItemColor color) { return static_cast<unsigned>(color) < physiscalColors.size(); }
constexpr bool IsUniversalColor(ItemColor color) { return color == ItemColor::Universal; }
constexpr bool IsUnknown(ItemColor color) { return color == ItemColor::Unknown; }
constexpr bool IsMatchableColor(ItemColor color) { return IsPhysicalColor(color) || IsUniversalColor(color); }
constexpr bool IsColored(ItemColor color) { return IsPhysicalColor(color) || IsUnknown(color); }
constexpr bool IsMatchWith(ItemColor a, ItemColor b) {
  return IsMatchableColor(a) && IsMatchableColor(b) && (a == b || IsUniversalColor(a) || IsUniversalColor(b));
}

}  // namespace ItemColorUtils
