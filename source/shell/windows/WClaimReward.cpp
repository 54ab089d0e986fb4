#include "shell/windows/WClaimReward.h"

#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Rows.h"
#include "engine/Text.h"
#include "foundation/Outside.h"
#include "foundation/Rewards.h"
#include "foundation/Utilities.h"
#include "shell/widgets/RewardView.h"
#include "vaza/decoration/DecorManager.h"

template struct Registered<WClaimReward>;

void WClaimReward::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("titleText", titleText)("rewardTemp", rewardTemp)("closeButton", closeButton);
}

void WClaimReward::InitWithData(const std::any& data) {
  const auto& claim = std::any_cast<const WClaimRewardData&>(data);
  SetText(*titleText, claim.title);
  constexpr int coinsForEachRoom = 50;
  for (RegularData reward : claim.rewardList) {
    if (reward.type == RegularType::Money)
      reward.amount += coinsForEachRoom * FurnitureRules().GetRoomCompleteCount("Regular");
    if (!IsPeriod(reward.type)) reward.amountString = std::to_string(reward.amount);
    rewardList.push_back(reward);
  }
  FillRows(*rewardTemp, rewardList, RewardView::Fill);
  Utilities::AddRegular(rewardList, false, {}, {.actionType = claim.actionType});
  closeButton->object->SetActive(false);
}

void WClaimReward::OnButtonClick(std::string_view name) {
  if (name != "claim") return;
  std::string summary;
  for (const RegularData& reward : rewardList)
    summary += (summary.empty() ? "+" : "\n+") + Utilities::GetIcon(reward.texture) + std::to_string(reward.amount);
  outside->showGain(summary, {});
  std::exchange(claimAction, {})();
  CloseWindow();
}
