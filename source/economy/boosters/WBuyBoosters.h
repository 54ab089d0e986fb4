#pragma once

#include <string_view>

#include "board/BoosterData.h"
#include "engine/Callback.h"
#include "shell/windows/WindowBase.h"

class Button;
class Image;
class Text;

// What the window "Decor/WBuyBoosters" is opened with.
struct BuyBoosterData {
  BoosterDataRow dataRow;
  Callback<> closeAction = {};
  bool showAds = false;  // offers one for an ad, if there is an ad
};

// Sells one kind of booster for gems, and a hammer also for an ad. It is a window of its own, and a
// panel in the level, which waits meanwhile.
class WBuyBoosters final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;
  void InitWithData(const std::any& data) override;
  void OnWindowClosed() override { windowCloseAction(); }
  void OnButtonClick(std::string_view name) override;

  // The panel in the level sells the booster with this AmuletID.
  void UpdateData(int id, bool adsOffer);

  Ref<Image> icon;
  Ref<Text> titleText;
  Ref<Text> amountText;
  Ref<Text> descText;
  Ref<Text> buttonText;
  Ref<Button> buyBtn;
  Ref<Image> adsIcon;

 private:
  void Show();
  void UpdateView();
  void Close();
  void Buy();
  void OnAdsWatched();
  bool CanShowAd() const;

  BoosterDataRow boosterData;
  Callback<> windowCloseAction;
  bool showAdsOffer = false;
  bool isShowingAdsOffer = false;
};
