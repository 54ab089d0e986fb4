/*
 * Turns a layer's name into its enum value by its place in a list; an unknown name gives Default.
 */
#include "engine/SortingLayer.h"

#include <algorithm>
#include <array>

SortingLayer SortingLayerNamed(std::string_view name) {
  // Must keep the order of the enum, since the index becomes the value: "Chips" at 2 is
  // SortingLayer::Chips.
  static constexpr std::array<std::string_view, 7> names = {
      "Default", "Reflection", "Chips", "SlotFront", "UI Canvas", "Top Layer Canvas", "Overlay Canvas"};
  if (name == "UI") return SortingLayer::UICanvas;
  const auto found = std::find(names.begin(), names.end(), name);
  return found == names.end() ? SortingLayer::Default : static_cast<SortingLayer>(found - names.begin());
}
