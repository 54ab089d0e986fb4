/*
 * Gathers the sprite renderers below its object anew each time it is enabled, so that
 * UpdateSorting can give them one common drawing order.
 */
#include "board/bombs/BombGlowAnim.h"

#include "engine/Classes.h"
#include "engine/SceneObject.h"
#include "engine/SpriteRenderer.h"

template struct Registered<BombGlowAnim>;

void BombGlowAnim::OnEnable() {
  spriteAr.clear();
  for (SpriteRenderer* sprite : object->GetAllBelow<SpriteRenderer>(true)) spriteAr.push_back(sprite);
}

void BombGlowAnim::UpdateSorting(int order) {
  for (SpriteRenderer* sprite : spriteAr) sprite->sortingOrder = order;
}
