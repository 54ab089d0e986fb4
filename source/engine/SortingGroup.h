#pragma once

#include "engine/Component.h"
#include "engine/SortingLayer.h"

// Sorts all below it among themselves and moves as one in the drawing order.
class SortingGroup final : public Component {
 public:
  void Describe(Fields& f) override;

  SortingLayer sortingLayer = SortingLayer::Default;
  int sortingOrder = 0;
};
