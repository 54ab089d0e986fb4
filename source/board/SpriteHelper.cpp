/*
 * Finds the renderer and the bomb glow of a board object, gives both their drawing order, and
 * builds the name of a coloured sprite from a colour and a picture's name. OnEnable fills the
 * references that are still empty, and SetSorting and SetTexture work with what it has found. A
 * missing renderer or glow is skipped rather than treated as an error.
 */
#include "board/SpriteHelper.h"

#include "board/SimpleChip.h"
#include "board/bombs/BombGlowAnim.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Log.h"
#include "engine/Sprite.h"
#include "engine/SpriteRenderer.h"

template struct Registered<SpriteHelper>;

namespace {
template <class E>
std::string LowerName(E value) {
  std::string name(EnumName(value));
  for (char& letter : name) letter = static_cast<char>(std::tolower(static_cast<unsigned char>(letter)));
  return name;
}
}  // namespace

void SpriteHelper::Describe(Fields& f) { f("renderer", renderer)("bombGlow", bombGlow); }

void SpriteHelper::OnEnable() {
  if (!renderer) renderer = object->Get<SpriteRenderer>();
  // A glow that is set already ends the setup here, so the order is passed on only right after a
  // lookup.
  if (bombGlow) return;
  bombGlow = object->GetBelow<BombGlowAnim>(true);
  if (renderer) SetSorting(renderer->sortingOrder);
}

void SpriteHelper::SetSorting(int order) {
  if (renderer) renderer->sortingOrder = order;
  if (bombGlow) bombGlow->UpdateSorting(order - 1);
}

void SpriteHelper::SetTexture(ISlotContent& content, const Sprite* texture, Direction direction) {
  const auto* colored = content.As<IColored>();
  if (!renderer || !colored || !ItemColorUtils::IsPhysicalColor(colored->color)) return;
  std::string name = LowerName(colored->color);
  if (texture) {
    // Puts the colour in place of what stands before the first underscore: "blue_rocket" for a red
    // item gives "red" + "_rocket". Without an underscore find returns npos, which min cuts to the
    // length, so substr adds nothing instead of throwing.
    name += texture->name.substr(std::min(texture->name.find('_'), texture->name.size()));
    const bool isTurned = direction == Direction::Right || direction == Direction::Top;
    // Only these two directions have rocket pictures of their own; the others keep the name
    // without a suffix.
    if (isTurned && name.find("rocket") != std::string::npos) name += "_" + LowerName(direction);
  } else if (content.As<SimpleChip>()) {
    name += "_tile";
  } else {
    return;
  }
  const Sprite* sprite = Sprite::Find(name);
  if (sprite)
    renderer->sprite = sprite;
  else
    Log::Error("[SpriteHelper] There is no sprite " + name);
}
