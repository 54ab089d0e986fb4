#pragma once

#include "engine/Callback.h"
#include "shell/windows/WindowBase.h"

class Image;
class Text;
class WShop;
struct ShopDataRow;

struct WPurchaseSuccessData {
  const ShopDataRow* shopData = nullptr;
  Callback<> PurchaseComplete;    // gives the contents
  bool alreadyPurchased = false;  // in an earlier run
  Ref<WShop> wShop;               // the shop behind, which then shows what is left
};

// Tells that a purchase went well. Its contents are given when the window closes, however it closes.
class WPurchaseSuccess final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void InitWithData(const std::any& data) override;
  void OnWindowClosed() override;

  Ref<Image> icon;
  Ref<Text> descText;
  Ref<SceneObject> pointIcon;  // with the plus before it: the pass also brings points
  Ref<SceneObject> noAdsIcon;

 private:
  WPurchaseSuccessData purchaseData;
};
