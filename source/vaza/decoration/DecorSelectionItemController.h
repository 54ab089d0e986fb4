#pragma once

#include "engine/Component.h"

class Image;
class Text;
struct DecorDataRow;

// One look in the strip: its picture, and its price or that the player has it.
class DecorSelectionItemController final : public Component {
 public:
  void Describe(Fields& f) override;

  void UpdateView(const DecorDataRow& row);
  void SetSelected(bool isSelected);
  void PlayInsufficientMoneyAnim();
  // Tapped.
  void Select();

  int category = 0;
  int variant = 0;

  Ref<Text> priceText;
  Ref<Image> decorImage;
  Ref<Image> currencyImage;
  Ref<SceneObject> decorHighlight;
};
