#pragma once

#include <vector>

#include "economy/shop/IBlockClick.h"
#include "shell/windows/WindowBase.h"

class Button;
class Image;
class Slider;
struct ShopDataRow;

// The weekend trail: its levels with chests and checkpoints, the tokens, and one deal for the weekend.
class WeeklyEventWindow final : public WindowBase, public IBlockClick {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;
  void OnWindowOpen() override;
  void OnButtonClick(std::string_view name) override;

  static constexpr int IAP_PURCHASE_LIMIT = 1;

 private:
  void TellOfEnd();
  // --- Once: the trail doesn't change while the window is open
  void ShowTrail();
  void ShowChest(SceneObject& chest, std::size_t tier);
  void ShowCheckpoints() const;
  void ShowDeal();
  // --- Each second
  void UpdateView();
  void ShowTokens(bool isPlayable);
  void ShowTime() const;

  void Play();
  void ExplainTokens() const;
  void Buy();
  void OfferAd();
  static void AdsGranted(const Ref<WeeklyEventWindow>& window);

  Ref<SceneObject> trail, progressPointGO, firstCheckPoint, secondCheckPoint;
  std::vector<Ref<SceneObject>> rewardGO;  // the chests, by tier
  Ref<Slider> progressFill;
  Ref<Text> timeLeftText, tokens, cooldownText, iapLeftText, fallbackDescGO;
  Ref<SceneObject> timeContainerRT;
  Ref<SceneObject> iapPurchaseGO, purchaseItemTemplate;
  Ref<Button> playButton, purchaseButton, adsButton;
  Ref<SceneObject> rechargeInfo, lockIcon;
};
