#pragma once

#include "board/effects/NodeEffect.h"

class ISlotContent;
class SpriteRenderer;
struct Sprite;

// The icon of a collected thing, on its way to the goal's counter. Goals are checked after it landed.
class CollectionEffect : public NodeEffect {
 public:
  void Describe(Fields& f) override;

  // Takes the picture of a content, or of its template, in a colour.
  void SetItem(const ISlotContent& item, ItemColor color);
  // Fits the picture into the place of the old one.
  void SetIcon(const Sprite* sprite);
  void SetOrder(int more);

  bool getSpriteFromChip = true;
  Ref<SpriteRenderer> icon;

 protected:
  void Launch() override;

 private:
  void OnLanded();
};
