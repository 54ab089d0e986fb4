#pragma once

// What is drawn over what, from back to front. Within a layer the order counts, then the tree.
enum class SortingLayer { Default, Reflection, Chips, SlotFront, UICanvas, TopLayerCanvas, OverlayCanvas };
