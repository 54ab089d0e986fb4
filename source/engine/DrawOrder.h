#pragma once

#include <cstdint>
#include <deque>
#include <vector>

#include "engine/Box.h"
#include "engine/Color.h"
#include "engine/Matrix.h"

class Drawable;
struct Sprite;

// Everything that is shown now, in the order in which it is drawn: sorting layer, order, then tree,
// over all cameras and canvases. Drawing goes through it from the back, taps from the front. It
// needs no display. Good for the call in which it was made: removals end its pointers.
class DrawOrder {
 public:
  // An area outside of which (or, turned round, inside of which) nothing is shown.
  struct Mask {
    Matrix toScreen;
    Box box;
    const Sprite* shape = nullptr;  // none: the whole box
    bool hidesInside = false;
    const Mask* outer = nullptr;
  };
  struct Item {
    Drawable* drawable;
    Matrix toScreen;  // from the drawable's own units to canvas units from the screen's middle
    float alpha;      // of the canvas groups above it
    float grey;
    const Mask* mask;
    bool takesTouches;    // an interface object that takes taps, and nothing above forbids it
    bool isTiny;          // a part of the interface that grows out of nothing, or shrinks to it
    std::uint64_t place;  // layer and order; equal ones keep the order of the tree
  };

  DrawOrder();
  DrawOrder(const DrawOrder&) = delete;
  DrawOrder& operator=(const DrawOrder&) = delete;

  // Back to front.
  const std::vector<Item>& Items() const { return items; }
  // Whether a point of the screen meets the item's bounds where no mask hides it.
  static bool Covers(const Item& item, Vector2 point);

 private:
  class Gatherer;
  std::vector<Item> items;
  std::deque<Mask> masks;  // a deque, because items point at them
};
