#pragma once

#include "economy/shop/IBlockClick.h"
#include "engine/Callback.h"
#include "engine/Component.h"
#include "engine/Tween.h"

class Button;
class Image;
class Text;
struct RegularData;
struct ShopDataRow;

// A card of the shop: one row, what it gives and what it costs. Templates decide what of it is seen:
// parts that a card doesn't have are left out. Offers derive cards of their own.
class ShopCard : public Component, public IBlockClick {
 public:
  void Describe(Fields& f) override;
  void UpdateView(const ShopDataRow& row);

  // Money goes through the phone's store, coins and points are taken at once.
  void OnBuyButtonClick();
  void OnRedeemButtonClick();
  void ShowPointsInfo();
  // Paid. It is the shop's, which makes new cards while a purchase may run.
  Callback<const ShopDataRow&> ShopItemBuyClick;

  // --- What it gives
  Ref<Image> icon;
  Ref<Text> reward;        // a headline, or all in one line
  Ref<SceneObject> prize;  // a row: copied for each further reward
  Ref<Text> description;   // instead of the prizes
  // --- What it costs
  Ref<Text> price;
  Ref<Text> previousPrice;
  Ref<Text> points;  // that it costs, or that it brings
  Ref<Button> buyButton;
  Ref<Button> redeemButton;
  // --- Marks
  Ref<SceneObject> noAds;
  Ref<SceneObject> voucher;
  Ref<Text> extra;
  Ref<Text> sticker;
  Ref<Text> tag;
  Ref<Text> countdown;

 protected:
  virtual void ShowRewards();
  const ShopDataRow* data = nullptr;

 private:
  void ShowMarks();
  void ShowPrice();
  void ShowPrizes(const std::vector<RegularData>& prizes);
  void UpdateCountdownText();
  void ShutDown();
  void Redeem();
  Tween ticking;
};
