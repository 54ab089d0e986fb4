/*
 * Shows a chip colour on a drawable, either by tinting it or by swapping its picture, as `action`
 * says. SetColor does the work on one object, and SetColorBelow passes a colour to every setter in
 * a whole tree.
 */
#include "board/SetSpriteColor.h"

#include "board/RealColors.h"
#include "engine/Classes.h"
#include "engine/Drawable.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/ParticleSystem.h"
#include "engine/SceneObject.h"
#include "engine/Sprite.h"
#include "engine/SpriteRenderer.h"

template struct Registered<SetSpriteColor>;

void SetSpriteColor::SpriteInfo::Describe(Fields& f) { f("color", color)("sprite", sprite); }

void SetSpriteColor::Describe(Fields& f) { f("action", action)("sprites", sprites); }

Drawable& SetSpriteColor::Target() {
  // Looked up on first use and kept. The object must have a Drawable, as the result is
  // dereferenced.
  if (!drawable) drawable = object->Get<Drawable>();
  return *drawable;
}

void SetSpriteColor::SetColor(ItemColor color, bool changeAlpha) {
  if (action == Action::ChangeColor) {
    const Color real = RealColors::Get(color);
    // Without `changeAlpha` only red, green and blue are replaced, so a part that is half faded
    // stays so.
    Target().color = changeAlpha ? real : real.WithAlpha(Target().color.a);
  } else if (const ::Sprite* sprite = GetSprite(color)) {
    // Each of these kinds has a sprite field of its own, hence the casts. A colour without a
    // picture never gets here and leaves the old one in place.
    if (auto* renderer = dynamic_cast<SpriteRenderer*>(&Target()))
      renderer->sprite = sprite;
    else if (auto* image = dynamic_cast<Image*>(&Target()))
      image->sprite = sprite;
    else if (auto* particles = dynamic_cast<ParticleSystem*>(&Target()))
      particles->sprite = sprite;
  }
}

const ::Sprite* SetSpriteColor::GetSprite(ItemColor color) const {
  // A setter that tints gives none, even if its list has entries; for a colour listed twice the
  // first entry counts.
  if (action == Action::ChangeSprite)
    for (const SpriteInfo& info : sprites)
      if (info.color == color) return info.sprite;
  return nullptr;
}

void SetSpriteColor::SetColorBelow(const SceneObject& object, ItemColor color) {
  object.ForEachBelow([color](const SceneObject& part) {
    for (SetSpriteColor* setter : part.GetAll<SetSpriteColor>()) setter->SetColor(color, false);
  });
}
