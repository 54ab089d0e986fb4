/*
 * Dresses a flying icon as the collected thing and holds back the check of goals during its
 * flight. SetItem looks for a picture, SetIcon scales it to the old one's place, and Launch takes
 * a lock that OnLanded gives back. The icon must be set, as it is used without a test.
 */
#include "board/effects/CollectionEffect.h"

#include <algorithm>

#include "board/ISlotContent.h"
#include "board/SetSpriteColor.h"
#include "board/SpriteHelper.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Sprite.h"
#include "engine/SpriteRenderer.h"

template struct Registered<CollectionEffect>;

void CollectionEffect::Describe(Fields& f) {
  NodeEffect::Describe(f);
  f("getSpriteFromChip", getSpriteFromChip)("icon", icon);
}

namespace {

// Tries the sprite for this colour first, then the renderer named by the helper, then the one on
// the helper's own object.
const Sprite* PictureOf(const SceneObject& item, ItemColor color) {
  if (const auto* colors = item.GetBelow<SetSpriteColor>(true))
    if (const Sprite* colored = colors->GetSprite(color)) return colored;
  const auto* holder = item.GetBelow<SpriteHelper>(true);
  if (!holder) return nullptr;
  return holder->renderer ? holder->renderer->sprite : holder->object->Get<SpriteRenderer>()->sprite;
}

}  // namespace

void CollectionEffect::SetItem(const ISlotContent& item, ItemColor color) {
  const SceneObject* own = item.object->Find("Icon");
  const auto* tinted = icon->object->Get<SetSpriteColor>();
  // An icon of its own with a physical colour only picks the tinted sprite; if the effect has no
  // SetSpriteColor, the picture stays as it is.
  if (own && ItemColorUtils::IsPhysicalColor(color)) {
    if (tinted) SetIcon(tinted->GetSprite(color));
  } else if (own) {
    if (const auto* renderer = own->Get<SpriteRenderer>()) {
      SetIcon(renderer->sprite);
      icon->color = renderer->color;
    }
  } else if (getSpriteFromChip) {
    const Sprite* picture = PictureOf(*item.object, color);
    // One that was swept away has lost its layers already.
    if (!picture && item.original) picture = PictureOf(*item.original, color);
    if (picture) SetIcon(picture);
  }
}

void CollectionEffect::SetIcon(const Sprite* sprite) {
  const Sprite* old = icon->sprite;
  if (getSpriteFromChip) icon->sprite = sprite;
  if (!old || !sprite) return;
  // The smaller ratio keeps the whole picture inside: 100 by 100 replaced by 200 by 50 gives 0.5
  // and 2, so 0.5 is used.
  const Vector2 ratio = old->size / sprite->size;
  icon->object->SetLocalScale(icon->object->LocalScale() * std::min(ratio.x, ratio.y));
}

void CollectionEffect::SetOrder(int more) { icon->sortingOrder += more; }

void CollectionEffect::Launch() {
  // Locked and subscribed before the flight starts, so that no arrival can come before the lock.
  ISlotContent::targetCollectionLockers->Add(this);
  onReach.Add(this, &CollectionEffect::OnLanded);
  NodeEffect::Launch();
}

void CollectionEffect::OnLanded() { ISlotContent::targetCollectionLockers->Remove(this); }
