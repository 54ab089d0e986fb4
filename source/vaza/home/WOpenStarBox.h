#pragma once

#include <vector>

#include "engine/Callback.h"
#include "foundation/RegularData.h"
#include "shell/windows/WindowBase.h"

class PrizeBox;

// Opens the full star box. Its prizes jump out one after the other; the last one is for those who watch
// an ad. They are the player's with "Collect": closed in another way, the box stays full.
class WOpenStarBox final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  // What to do when it has closed.
  void InitWithData(const std::any& data) override;
  void OnFirstFrame() override;
  void OnButtonClick(std::string_view name) override;
  void OnWindowClosed() override { closedAction(); }

  // What the next box holds.
  static std::vector<RegularData> DrawRewards();

 private:
  void ShowReward(SceneObject& cell, const RegularData& reward, bool isForAd);
  void OfferAd();
  void AdsGranted();
  void Collect();

  Ref<PrizeBox> box;
  Callback<> closedAction;
  std::vector<RegularData> rewardList;
  std::vector<Ref<SceneObject>> cells;
  bool hasWatchedAds = false;
};
