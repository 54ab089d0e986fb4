#pragma once

#include "engine/Drawable.h"

struct Sprite;

// A sprite in the world, 100 of its units a world unit.
class SpriteRenderer final : public Drawable {
 public:
  void Describe(Fields& f) override;
  void Draw(Painter& painter) override;
  Box Bounds() const override;

  const Sprite* sprite = nullptr;
  bool flipX = false;
  bool flipY = false;
  // Stretches a sliced sprite to this size in world units; zero keeps the sprite's own.
  Vector2 size;
  // How sprite masks act on it. The last is for what shows whole where no mask reaches it.
  enum class Masking { None, InsideMask, OutsideMask, InsideIfMasked };
  Masking masking = Masking::None;
};
