/*
 * Changes pictures, buttons and drawables in place. The four grey functions share one helper, so
 * grey is set to 1 or 0 and nothing between.
 */
#include "foundation/ObjectUtilities.h"

#include <algorithm>

#include "engine/Drawable.h"
#include "engine/Image.h"
#include "engine/Rectangle.h"
#include "engine/SceneObject.h"
#include "engine/Sprite.h"
#include "engine/Tween.h"

namespace Utilities {
namespace {

void SetGrey(const SceneObject& object, float grey) {
  for (Drawable* drawable : object.GetAll<Drawable>()) drawable->grey = grey;
}

}  // namespace

// Without a sprite there is no shape to compare, so the rectangle stays as it was.
void FitImageIntoRect(Image& image, float maxWidth, float maxHeight) {
  if (!image.sprite) return;
  Rectangle& rectangle = *image.object->Rect();
  const Vector2 size = rectangle.Size(), sprite = image.sprite->size;
  const bool isWide = sprite.x / sprite.y >= maxWidth / maxHeight;
  // The sprite's shape picks the side that limits, and the rectangle's own size gives the scale. A
  // 200 by 100 rectangle with a 2:1 sprite and limits of 100 by 100 is wide, so 100 / 200 halves
  // it to 100 by 50.
  const float scale = isWide ? maxWidth / size.x : maxHeight / size.y;
  rectangle.SetSize(size * std::min(scale, 1.f));
}

void TweenPunchScaleButton(SceneObject* button) {
  PunchScale(button, {0.07f, 0.07f}, 1.5f, 1).Ease(Ease::InBack).Loop(false, 3);
}

void SetAlpha(Image& image, float alpha) { image.color.a = alpha; }

void AddGrayscaleEffect(SceneObject* object) { SetGrey(*object, 1); }
void RemoveGrayscaleEffect(SceneObject* object) { SetGrey(*object, 0); }

void AddGrayScaleToAllChild(SceneObject* object) {
  object->ForEachBelow([](const SceneObject& below) { SetGrey(below, 1); });
}
void RemoveGrayScaleToAllChild(SceneObject* object) {
  object->ForEachBelow([](const SceneObject& below) { SetGrey(below, 0); });
}

}  // namespace Utilities
