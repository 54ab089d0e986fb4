#include "board/bombs/BombGlowAnim.h"

#include "engine/Classes.h"
#include "engine/SceneObject.h"
#include "engine/SpriteRenderer.h"

static const Registered<BombGlowAnim> registered;

void BombGlowAnim::OnEnable() {
  spriteAr.clear();
  for (SpriteRenderer* sprite : object->GetAllBelow<SpriteRenderer>(true)) spriteAr.push_back(sprite);
}

void BombGlowAnim::UpdateSorting(int order) {
  for (SpriteRenderer* sprite : spriteAr) sprite->sortingOrder = order;
}
