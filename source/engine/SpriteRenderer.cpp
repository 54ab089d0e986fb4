/*
 * Draws one sprite in the world, mirrored or stretched on demand. Bounds works out the box around
 * the pivot, which lies at the origin, and Draw passes it to the painter.
 */
#include "engine/SpriteRenderer.h"

#include <utility>

#include "engine/Camera.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Painter.h"
#include "engine/Sprite.h"

template struct Registered<SpriteRenderer>;

void SpriteRenderer::Describe(Fields& f) {
  Drawable::Describe(f);
  f("sprite", sprite)("flipX", flipX)("flipY", flipY)("size", size)("masking", masking);
}

Box SpriteRenderer::Bounds() const {
  if (!sprite) return {};
  const Vector2 full = size == Vector2() ? sprite->size / Camera::canvasUnits : size;
  // The pivot is mirrored, too: 0.2 becomes 0.8 with flipX, so the box reaches from -0.8 to 0.2 of
  // the width and the picture turns over in place around its pivot.
  const Vector2 pivot{flipX ? 1 - sprite->pivot.x : sprite->pivot.x, flipY ? 1 - sprite->pivot.y : sprite->pivot.y};
  return {-(full * pivot), full * (Vector2{1, 1} - pivot)};
}

void SpriteRenderer::Draw(Painter& painter) {
  if (!sprite) return;
  // A box whose corners are swapped mirrors the sprite.
  Box box = Bounds();
  if (flipX) std::swap(box.min.x, box.max.x);
  if (flipY) std::swap(box.min.y, box.max.y);
  painter.Draw(*sprite, box, color);
}
