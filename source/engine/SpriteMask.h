#pragma once

#include "engine/Component.h"
#include "engine/SortingLayer.h"
#include "engine/Vector2.h"

struct Sprite;

// Cuts sprites in a range of the drawing order by its own shape; each sprite says whether it is
// shown inside, outside or regardless of masks. A plain box costs nothing when only the inside shows.
class SpriteMask final : public Component {
 public:
  void Describe(Fields& f) override;

  void SetOrders(int lowest, int highest) {
    lowestOrder = lowest;
    highestOrder = highest;
  }

  const Sprite* sprite = nullptr;
  Vector2 size;  // of the box in place of a sprite, in world units
  SortingLayer sortingLayer = SortingLayer::Default;
  int lowestOrder = 0;
  int highestOrder = 0;
};
