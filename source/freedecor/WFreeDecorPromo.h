#pragma once

#include "freedecor/FreeDecorDataRow.h"
#include "shell/windows/WindowBase.h"

class Button;
class Image;
class Text;

// The mystery sale: a piece is seen as a shadow until the player has watched an ad, and can then be bought for
// less, once.
class WFreeDecorPromo final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void OnCreate() override;
  void InitWithData(const std::any& data) override;
  void OnWindowOpen() override;
  void OnButtonClick(std::string_view name) override;

  Ref<Image> freeDecorImage;
  Ref<Text> freeDecorNameText, descText, saleTagText;
  Ref<SceneObject> saleTag, questionMarkText, lightImage;
  Ref<Button> buyButton;
  Ref<Text> buyText, originalPriceText;

 private:
  void AdsGranted();
  Routine<> Reveal();
  void Buy();

  FreeDecorDataRow freeDecorDataRow;
  int discountPrice = 0;
  bool alreadyWatchAds = false;
};
