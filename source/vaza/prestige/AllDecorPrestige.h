#pragma once

#include "engine/Component.h"

class Button;
class Image;
class Slider;
class Text;

// The prize for every look of every piece in the room. Its button leads to what is still to be bought.
class AllDecorPrestige final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnCreate() override;
  void OnFirstFrame() override;

  void OnButtonClicked();

 private:
  void ShowPrize();
  void SetToClaimButton();
  void ShowDecorItem();
  void OnClaimButtonClick();

  Ref<Text> description;
  Ref<Image> prizeImage;
  Ref<Text> amountText;
  Ref<SceneObject> clearIcon;
  Ref<Slider> bar;
  Ref<Text> barText;
  Ref<Button> claimButton;
  Ref<Text> claimText;

  int room = 0;
};
