/*
 * Draws the prizes on the first frame, shows each in a cell of the box and gives them out only in
 * Collect. The rewardList and cells run side by side, and the last entry of both is the one behind
 * the film: ShowReward hides it, AdsGranted reveals it, and Collect drops it if no film was
 * watched. The order therefore matters wherever rewards are added or removed. Closing calls the
 * action that InitWithData received, collected or not.
 */
#include "vaza/home/WOpenStarBox.h"

#include <algorithm>

#include "board/GameStatus.h"
#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "events/seasonal/SeasonalManager.h"
#include "foundation/ObjectUtilities.h"
#include "foundation/Outside.h"
#include "foundation/RewardChance.h"
#include "foundation/Rewards.h"
#include "foundation/SaveManager.h"
#include "services/LoyaltyFunctions.h"
#include "services/WrapperClass.h"
#include "shell/Core.h"
#include "shell/TooltipManager.h"
#include "shell/widgets/PrizeBox.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WindowController.h"
#include "shell/windows/WindowManager.h"
#include "vaza/home/LevelStar.h"

template struct Registered<WOpenStarBox>;

void WOpenStarBox::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("box", box);
}

// The data must hold exactly a Callback<>; any_cast throws on anything else, an empty any
// included.
void WOpenStarBox::InitWithData(const std::any& data) { closedAction = std::any_cast<Callback<>>(data); }

void WOpenStarBox::OnFirstFrame() {
  rewardList = DrawRewards();
  box->Open(rewardList, [this](SceneObject& cell, const RegularData& reward) {
    cells.push_back(&cell);
    // The cell is counted first, so with three rewards the third call compares 3 with 3 and
    // becomes the film's prize.
    ShowReward(cell, reward, cells.size() == rewardList.size());
  });
}

// By the level of the box; the last row serves all later ones.
std::vector<RegularData> WOpenStarBox::DrawRewards() {
  static const std::vector<std::vector<RewardChance::PairList>> rows{
      {{{"50-100 money"}, {1}}, {{"2 gem"}, {1}}},
      {{{"50-100 money"}, {1}}, {{"3 gem"}, {1}}},
      {{{"50-100 money"}, {1}}, {{"3 hammer"}, {1}}},
      {{{"75-125 money"}, {1}}, {{"3 saw"}, {1}}, {{"3 gem"}, {1}}},
      {{{"75-125 money"}, {1}}, {{"3 scraper"}, {1}}, {{"3 gem"}, {1}}},
      {{{"50-150 money", "2-3 gem"}, {8, 2}}, {{"1 booster"}, {1}}, {{"1 booster"}, {1}}},
  };
  // A level of 7 is clamped to 5, the last of the six rows, and a negative one to 0.
  const int level = std::clamp<int>(SaveManager::privateData().boxTargetLevel, 0, rows.size() - 1);
  std::vector<RewardChance::PairList> row = rows[static_cast<std::size_t>(level)];
  std::vector<RegularData> rewards = RewardChance::GenerateRewards(row);
  if (Season().isActive()) {
    const std::string coupons = std::to_string(SeasonalManager::STAR_BOX_REWARD) + " seasonal_currency";
    // Goes in before the last reward, so that the film's prize stays last: money and gems become
    // money, coupons, gems. The list must not be empty here, as end() - 1 would lie before its
    // start.
    rewards.insert(rewards.end() - 1, Utilities::ParseRegular(coupons).front());
  }
  return rewards;
}

void WOpenStarBox::ShowReward(SceneObject& cell, const RegularData& reward, bool isForAd) {
  const Core& core = *Core::Instance();
  auto* icon = cell.Find("Reward/Icon")->Get<Image>();
  icon->sprite = core.IconSprite(isForAd ? "clapper_board" : reward.texture);
  cell.Find("Reward/Amount")->Get<Text>()->SetText(reward.amountString);
  cell.Find("Reward/Amount")->SetActive(!isForAd);
  cell.Get<Button>()->SetEnabled(isForAd);
  if (!isForAd) return;
  cell.name = "Ad Prize";
  cell.Find("Plate")->Get<Image>()->sprite = core.WindowSprite("yellow_button");
  Utilities::TweenPunchScaleButton(icon->object);
}

// --- Buttons

void WOpenStarBox::OnButtonClick(std::string_view name) {
  if (name == "ads" && !hasWatchedAds) OfferAd();
  if (name == "ok") Collect();
}

void WOpenStarBox::OfferAd() {
  if (WrapperClass::IsAdReady(AdsID::Neutral, AdsTarget::StarBox))
    return WrapperClass::OfferAd(AdsTarget::StarBox, outside->translate("star_box", "Star box"),
                                 outside->translate("ads_free_item", "Watch a short film for a free gift?"), this,
                                 {this, &WOpenStarBox::AdsGranted});
  Windows().ShowInfo({.title = outside->translate("no_ads_available", "No film now"),
                      .message = outside->translate("no_ads", "There is no film right now. Try again later!")});
}

void WOpenStarBox::AdsGranted() {
  hasWatchedAds = true;
  Controller()->closableByPressingBack = false;  // nobody watches a film for nothing
  SceneObject& cell = *cells.back();
  auto* icon = cell.Find("Reward/Icon")->Get<Image>();
  // The punch that ShowReward started would go on changing the scale, so it is stopped before the
  // scale is set back to 1.
  Tweens::Kill(icon->object);
  icon->object->SetLocalScale(1);
  cell.Find("Plate")->Get<Image>()->sprite = Core::Instance()->WindowSprite("panel");
  cell.Find("Tick")->SetActive(true);
  // The prize replaces the clapper board while the icon is invisible, 0.25 seconds in, and takes
  // another 0.25 to appear.
  TweenAlpha(icon->object, 0, 0.25f).OnDone(this, [this, icon = Ref(icon)] {
    icon->sprite = Core::Instance()->IconSprite(rewardList.back().texture);
    TweenAlpha(icon->object, 1, 0.25f);
    cells.back()->Find("Reward/Amount")->SetActive(true);
  });
  cell.Get<Button>()->SetEnabled(false);
  WrapperClass::LogEvent("Watch StarBox Ad");
}

void WOpenStarBox::Collect() {
  const SaveManager::Together together;
  CloseWindow();
  Tooltips().HideTooltipImmediately();
  // Unearned, the last prize leaves the list before it is given or tracked: of three, two remain.
  if (!hasWatchedAds) rewardList.pop_back();
  // Index of the film's prize, 2 in a list of three; used only when the film was watched.
  const int adReward = static_cast<int>(rewardList.size()) - 1;
  Utilities::AddRegular(rewardList, true, {},
                        hasWatchedAds ? Utilities::RewardTags{"star_box_ads_reward", {adReward}}
                                      : Utilities::RewardTags{"star_box_reward"});
  GameStatus::Instance().Add(Status::open_starbox, 1);
  LevelStar::Instance().StartNextBox();
  LoyaltyFunctions::TrackBonus("starbox_open", rewardList,
                               hasWatchedAds ? std::vector{rewardList.back()} : std::vector<RegularData>{});
}
