/*
 * Turns the room's prestige into a bar, a "value / goal" text and a mark for something to claim.
 * The goal is the next gift's points until no kind of furniture is missing; from then on bought
 * looks are counted against those for sale.
 */
#include "vaza/prestige/PrestigePanelController.h"

#include <algorithm>
#include <cmath>

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/SceneObject.h"
#include "engine/Slider.h"
#include "engine/Text.h"
#include "foundation/SaveManager.h"
#include "foundation/Utilities.h"
#include "shell/windows/WindowManager.h"
#include "vaza/decoration/DecorManager.h"
#include "vaza/prestige/PrestigeManager.h"

template struct Registered<PrestigePanelController>;

namespace {

// Points of the next gift that isn't reached, or of the last one.
int NextGoal() {
  const auto& tiers = Prestige().Tiers(CurrentRoom());
  const auto next = std::find_if(tiers.begin(), tiers.end(),
                                 [](const auto& tier) { return tier.reqPoint > Prestige().GetValue(CurrentRoom()); });
  // With gifts at 3, 7 and 12 points, a value of 7 has reached the second, so the goal is 12, and
  // it stays 12 beyond that. A room without gifts gives 0.
  return next != tiers.end() ? next->reqPoint : tiers.empty() ? 0 : tiers.back().reqPoint;
}

}  // namespace

void PrestigePanelController::Describe(Fields& f) {
  GlobalPanelController::Describe(f);
  f("bar", bar)("notif", notif);
  f.Operation<&PrestigePanelController::OnClick>("OnClick", this);
}

// A whole room would take three seconds; less is shown at once.
float PrestigePanelController::CountingTime(double from, double to) const {
  // From 2 to 8 in a room of 12 takes 6 * 3 / 12 = 1.5 seconds. A falling value takes none, and
  // the 1 prevents a division by zero.
  return static_cast<float>(std::max(to - from, 0.) * 3 / std::max(Prestige().GetMaxPoints(CurrentRoom()), 1));
}

void PrestigePanelController::OnUpdateValue() {
  int goal = NextGoal();
  if (const DecorManager& rules = FurnitureRules(); rules.IsAllDecorCategoryBought(CurrentRoom())) {
    valueDisplayed = rules.GetBoughtDecorCount(CurrentRoom());
    goal = rules.GetVariantsForSale(CurrentRoom());
  }
  bar->SetValue(goal > 0 ? static_cast<float>(std::min(valueDisplayed / goal, 1.)) : 0);
  text->SetText(Utilities::AddCommas(std::trunc(valueDisplayed)) + " / " + std::to_string(goal));
  UpdateView();
}

void PrestigePanelController::UpdateView() { notif->SetActive(Prestige().CanClaimReward()); }

void PrestigePanelController::OnClick() { Windows().ShowWindow("Decor/WPrestige"); }
