/*
 * Moves the shimmer across the object in an endless loop, from enabling to disabling.
 */
#include "shell/LoadingPlaceholder.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Rectangle.h"
#include "engine/SceneObject.h"
#include "engine/Tween.h"

template struct Registered<LoadingPlaceholder>;

void LoadingPlaceholder::Describe(Fields& f) { f("shimmer", shimmer); }

void LoadingPlaceholder::OnEnable() {
  // Half of both widths together: with 300 and 100 the band runs from -200 to 200, so it starts
  // and ends just outside a centred placeholder.
  const float way = (object->Rect()->Size().x + shimmer->Rect()->Size().x) / 2;
  shimmer->Rect()->anchoredPosition = {-way, 0};
  TweenAnchoredX(shimmer, way, 1).Loop().RealTime();
}

void LoadingPlaceholder::OnDisable() { Tweens::Kill(shimmer); }
