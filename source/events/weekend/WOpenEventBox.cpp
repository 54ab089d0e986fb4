#include "events/weekend/WOpenEventBox.h"

#include <algorithm>
#include <array>

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/SceneObject.h"
#include "engine/Sprite.h"
#include "events/seasonal/SeasonalManager.h"
#include "events/weekend/WeeklyEvent.h"
#include "foundation/Outside.h"
#include "foundation/RewardTexts.h"
#include "foundation/Rewards.h"
#include "foundation/SaveManager.h"
#include "shell/TooltipManager.h"
#include "shell/widgets/PrizeBox.h"
#include "shell/widgets/RewardView.h"
#include "vaza/home/HomePopUp.h"

template struct Registered<WOpenEventBox>;

void WOpenEventBox::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("box", box)("chest", chest);
}

void WOpenEventBox::OnFirstFrame() {
  const WeeklyEvent::Event* event = WeeklyEvent::Instance().currentActiveEvent();
  if (!event || !event->IsChestDue()) return CloseWindow();
  const WeeklyReward* tier = event->GetNextReward();
  const auto index = static_cast<std::size_t>(tier - event->rewards.data());
  constexpr std::array chests{"chestsmall", "chestmedium", "chestbig"};
  const std::string picture = chests.at(std::min(index, chests.size() - 1));
  for (const auto& [part, layer] : {std::pair("Back", "_back"), std::pair("Front", "_front"), std::pair("Lid", "_lid")})
    chest->FindBelow(part)->Get<Image>()->sprite = Sprite::Find(picture + layer);

  rewardList = WeeklyEvent::Instance().GetRewardsData(*tier);
  // One that is left from a weekend is worth what it was on the last day.
  if (Season().WasActive(std::min(outside->now(), event->endDate.AddDays(-1)))) {
    const int coupons = SeasonalManager::WEEKLY_EVENT_REWARD.at(std::min(index, chests.size() - 1));
    rewardList.push_back(Utilities::ParseRegular(std::to_string(coupons) + " seasonal_currency").front());
  }
  box->Open(rewardList, RewardView::Fill);
}

// The prizes and their mark are saved together.
void WOpenEventBox::OnButtonClick(std::string_view name) {
  if (name != "ok" || rewardList.empty()) return;
  const SaveManager::Together together;
  Tooltips().HideTooltipImmediately();
  Utilities::AddRegular(rewardList, true, {}, {.actionType = "weeklyevent_reward"});
  WeeklyEvent::Instance().ClaimReward(std::ranges::any_of(
      rewardList, [](const RegularData& reward) { return reward.type == RegularType::SeasonalCurrency; }));
  rewardList.clear();
  CloseWindow();
}

// --- The one that a weekend has left

namespace {

// It has the season's coupons, too, and waits for the cloud's word on that as long as no new trail is in sight.
bool IsLeftChestReady() {
  const WeeklyEvent::Event* weekend = WeeklyEvent::Instance().currentActiveEvent();
  return weekend && weekend->HasLeftChest() &&
         (!Season().IsAwaited() || outside->now() >= weekend->countdownDate.AddDays(7));
}
void ShowLeftChest() { HomePopUp::Open("Decor/WOpenEventBox"); }
const HomePopUp leftChest("weekend chest", &ShowLeftChest, &IsLeftChestReady);

}  // namespace
