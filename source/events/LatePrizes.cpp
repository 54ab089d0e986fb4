#include "events/LatePrizes.h"

#include <utility>

#include "engine/RunState.h"
#include "foundation/Outside.h"
#include "foundation/RewardTexts.h"
#include "shell/Core.h"
#include "shell/Feature.h"
#include "social/inbox/WClaimGift.h"
#include "vaza/home/DecorSceneController.h"
#include "vaza/home/HomePopUp.h"

namespace {

RunState<std::vector<RegularData>> unseenPrizes;

void ShowLatePrizes() {
  if (unseenPrizes->empty()) return;
  HomePopUp::Open("Decor/WClaimGift",
                  WClaimGiftData{.description = outside->translate(
                                     "late_prizes", "Time is up, but these prizes were still waiting for you."),
                                 .rewards = std::exchange(*unseenPrizes, {}),
                                 .title = outside->translate("congratulations", "Congratulations")});
}
const HomePopUp latePrizesPopUp("late prizes", &ShowLatePrizes);

// The other record has its own.
const Feature latePrizesFeature("late prizes", {.onRecordReplaced = [] { unseenPrizes->clear(); }});

}  // namespace

// Those that are paid in the course of a visit, on a late answer of the cloud, queue up.
void LatePrizes::Pay(const std::vector<RegularData>& prizes, const Utilities::RewardTags& tags) {
  if (unseenPrizes->empty()) DecorSceneController::popUpActionList->emplace_back(Core::Instance(), &ShowLatePrizes);
  Utilities::AddRegular(prizes, false, {}, tags);
  for (const RegularData& prize : prizes) Utilities::Merge(*unseenPrizes, prize);
}
