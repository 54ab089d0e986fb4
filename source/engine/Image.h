#pragma once

#include "engine/Graphic.h"

struct Sprite;

// A picture on a canvas. A sliced sprite is stretched between its borders; without a sprite the
// rectangle is filled with the colour.
class Image final : public Graphic {
 public:
  void Describe(Fields& f) override;
  void Draw(Painter& painter) override;

  enum class Fill { Whole, Horizontal, Vertical, Radial };

  const Sprite* sprite = nullptr;
  // As large as fits without distortion.
  bool keepAspect = false;
  // How much of it shows, 0 to 1: from the left, from below, or clockwise from the top.
  Fill fill = Fill::Whole;
  float fillAmount = 1;

  // Gives the rectangle the sprite's own size.
  void SetNativeSize();

 private:
  void Paint(Painter& painter, const Box& box);
};
