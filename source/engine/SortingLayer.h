#pragma once

#include <string_view>

// What is drawn over what, from back to front. Within a layer the order counts, then the tree.
enum class SortingLayer { Default, Reflection, Chips, SlotFront, UICanvas, TopLayerCanvas, OverlayCanvas };

// By the name that data and code use: "UI Canvas", also "UI". Default for other names.
SortingLayer SortingLayerNamed(std::string_view name);
