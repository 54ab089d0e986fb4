/*
 * Draws a sprite or a plain coloured rectangle, whole or in part. For a partial fill, Draw settles
 * the box, sets a cutting shape on the painter, paints the full box through it and lifts the cut
 * again, so the picture is clipped and not squeezed.
 */
#include "engine/Image.h"

#include <algorithm>
#include <array>

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Painter.h"
#include "engine/Rectangle.h"
#include "engine/SceneObject.h"
#include "engine/Sprite.h"

template struct Registered<Image>;

void Image::Describe(Fields& f) {
  Graphic::Describe(f);
  f("sprite", sprite)("keepAspect", keepAspect)("fill", fill)("fillAmount", fillAmount);
}

void Image::SetNativeSize() {
  if (sprite && object->Rect()) object->Rect()->SetSize(sprite->size);
}

void Image::Draw(Painter& painter) {
  Box box = Bounds();
  if (sprite && keepAspect) {
    const Vector2 room = box.Size() / sprite->size;
    // The tighter direction decides: a sprite of 100 by 50 in a box of 200 by 200 has room for 2
    // and 4, so it becomes 200 by 100.
    box = Box::Around(box.Center(), sprite->size * std::min(room.x, room.y));
  }
  const float share = std::clamp(fillAmount, 0.f, 1.f);
  const Vector2 size = box.Size(), center = box.Center();
  if (fill == Fill::Whole || share == 1) return Paint(painter, box);
  if (fill != Fill::Radial) {
    const Vector2 far = box.min + size * (fill == Fill::Horizontal ? Vector2{share, 1} : Vector2{1, share});
    painter.Cut(std::array{box.min, Vector2{far.x, box.min.y}, far, Vector2{box.min.x, far.y}});
    Paint(painter, box);
    return painter.Uncut();
  }
  // Slices of up to a quarter, clockwise from the top; long enough to reach past the corners.
  const Vector2 up{0, size.Length()};
  // A share of 0.6 takes three slices, up to 0.25, 0.5 and 0.6; a share of 0 takes none. A
  // quarter's outer edge passes the centre at 0.71 of the box's diagonal, beyond the corners at
  // 0.5.
  for (float from = 0; from < share; from += 0.25f) {
    const float to = std::min(from + 0.25f, share);
    painter.Cut(std::array{center, center + up.Rotated(-360 * from), center + up.Rotated(-360 * to)});
    Paint(painter, box);
    painter.Uncut();
  }
}

void Image::Paint(Painter& painter, const Box& box) {
  if (sprite)
    painter.Draw(*sprite, box, color);
  else
    painter.Fill(box, color);
}
