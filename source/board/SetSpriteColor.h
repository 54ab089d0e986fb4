#pragma once

#include <vector>

#include "board/ItemColor.h"
#include "engine/Component.h"

class Drawable;
struct Sprite;

// Gives what is drawn on its object the colour of a chip, as a tint or by another picture.
class SetSpriteColor final : public Component {
 public:
  enum class Action { ChangeColor, ChangeSprite };
  struct SpriteInfo {
    ItemColor color = ItemColor::Unknown;
    const ::Sprite* sprite = nullptr;

    void Describe(Fields& f);
  };

  void Describe(Fields& f) override;

  // Without `changeAlpha` it stays as transparent as it is.
  void SetColor(ItemColor color, bool changeAlpha);
  // The picture for a colour, or none.
  const ::Sprite* GetSprite(ItemColor color) const;
  // All of these on an object and below it, hidden ones too.
  static void SetColorBelow(const SceneObject& object, ItemColor color);

  Action action = Action::ChangeColor;
  std::vector<SpriteInfo> sprites;

 private:
  Drawable& Target();
  Ref<Drawable> drawable;
};
