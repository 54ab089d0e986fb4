#pragma once

#include "engine/SortingLayer.h"

class Fields;

// Where the board's floor and outline are drawn.
struct SortingLayerAndOrder {
  void Describe(Fields& f);

  SortingLayer layerID = SortingLayer::Default;
  int order = 0;
};
