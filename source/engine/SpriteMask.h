#pragma once

#include "engine/Component.h"
#include "engine/SortingLayer.h"

struct Sprite;

// Cuts sprites in a range of the drawing order by its own shape; each sprite says whether it is
// shown inside, outside or regardless of masks.
class SpriteMask : public Component {
 public:
  void Describe(Fields& f) override;

  const Sprite* sprite = nullptr;
  SortingLayer sortingLayer = SortingLayer::Default;
  int lowestOrder = 0;
  int highestOrder = 0;
};
