/*
 * Shows how many looks of the room's furniture are bought, and the prize for having them all.
 * OnCreate fixes the room and fills the view; the one button then either claims or leads to the
 * shop, decided afresh at each press by CheckBoughtAllDecorVariant. The room's flag in
 * allDecorPrestigeClaimed is the shared state: ShowPrize and SetToClaimButton only read it, and
 * OnClaimButtonClick sets it and calls both again.
 */
#include "vaza/prestige/AllDecorPrestige.h"

#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/EnumNames.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/SceneObject.h"
#include "engine/Slider.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "foundation/Outside.h"
#include "foundation/RewardTexts.h"
#include "foundation/Rewards.h"
#include "foundation/SaveManager.h"
#include "services/LoyaltyFunctions.h"
#include "services/WrapperClass.h"
#include "shell/Core.h"
#include "shell/language/RightToLeft.h"
#include "shell/windows/WindowManager.h"
#include "vaza/decoration/DecorManager.h"
#include "vaza/decoration/DecorShopManager.h"
#include "vaza/home/DecorSceneController.h"
#include "vaza/prestige/PrestigeManager.h"
#include "vaza/prestige/PrestigePanelController.h"
#include "vaza/rooms/ClientRoomData.h"

template struct Registered<AllDecorPrestige>;

namespace {

// Only the first of its rewards is given.
RegularData PrizeOf(int room) {
  // A room without a prize gives an empty list, and a default RegularData stands in for it.
  const auto rewards = Utilities::ParseRegular(Prestige().AllDecorVariantReward(room));
  return rewards.empty() ? RegularData() : rewards.front();
}

}  // namespace

void AllDecorPrestige::Describe(Fields& f) {
  f("description", description)("prizeImage", prizeImage)("amountText", amountText)("clearIcon", clearIcon);
  f("bar", bar)("barText", barText)("claimButton", claimButton)("claimText", claimText);
  f.Operation<&AllDecorPrestige::OnButtonClicked>("OnButtonClicked", this);
}

void AllDecorPrestige::OnCreate() {
  room = CurrentRoom();
  description->SetText(
      ClientRoomData::Instance().isSeasonalRoom()
          ? outside->translate("prestige_all_decor_event",
                               "Buy all Furniture before event ends to claim a special prize!")
          : outside->translate("prestige_all_decor_regular", "Buy all Furniture to claim a special prize!"));
  ShowPrize();
  const int bought = FurnitureRules().GetBoughtDecorCount(room), forSale = FurnitureRules().GetVariantsForSale(room);
  barText->SetText(std::to_string(bought) + "/" + std::to_string(forSale));
  // 12 of 30 gives 0.4; with nothing for sale the share is 0 instead of a division by zero.
  const float share = forSale > 0 ? static_cast<float>(bought) / forSale : 0;
  // The share is both the goal and the time, so a fuller bar runs longer at the same speed.
  TweenValue(this, 0, share, share, [this](float value) { bar->SetValue(value); }).RealTime();
  if (Prestige().CheckBoughtAllDecorVariant(room))
    SetToClaimButton();
  else
    claimText->SetText(outside->translate("buy", "Buy"));
}

// Lines break only where they are seen.
void AllDecorPrestige::OnFirstFrame() { Utilities::CheckArabicMultiline(description); }

void AllDecorPrestige::ShowPrize() {
  const RegularData prize = PrizeOf(room);
  const bool isClaimed = SaveManager::privateData().allDecorPrestigeClaimed[room];
  prizeImage->sprite = Core::Instance()->IconSprite(prize.texture);
  amountText->SetText(prize.amountString);
  prizeImage->object->SetActive(!isClaimed);
  amountText->object->SetActive(!isClaimed);
  clearIcon->SetActive(isClaimed);
}

void AllDecorPrestige::SetToClaimButton() {
  claimText->SetText(outside->translate("claim", "Claim"));
  claimButton->SetInteractable(!SaveManager::privateData().allDecorPrestigeClaimed[room]);
}

void AllDecorPrestige::OnButtonClicked() {
  if (Prestige().CheckBoughtAllDecorVariant(room))
    OnClaimButtonClick();
  else
    ShowDecorItem();
}

// The first piece of which a look is missing.
void AllDecorPrestige::ShowDecorItem() {
  for (int category = 0; category < FurnitureRules().GetTotalCategoryInRoom(room); ++category) {
    // A category with nothing for sale passes as complete, since 0 >= 0. With 4 of 4 bought in
    // category 0 and 2 of 5 in category 1, the shop opens at 1.
    if (FurnitureRules().GetBoughtDecorCount(room, category) >= FurnitureRules().GetVariantsForSale(room, category))
      continue;
    Windows().CloseActiveWindow();
    if (const auto* home = DecorSceneController::Find()) home->decorShopManager->OnDecorShopItemClick(category);
    return;
  }
}

void AllDecorPrestige::OnClaimButtonClick() {
  // Guards against a second press: the prize is given once per room.
  if (SaveManager::privateData().allDecorPrestigeClaimed[room]) return;
  const SaveManager::Together together;
  // Set before the prize is added, and both come before SaveGame, so the save holds them together.
  SaveManager::privateData().allDecorPrestigeClaimed[room] = true;
  const RegularData prize = PrizeOf(room);
  Utilities::AddRegular(prize, true, "all_prestige_reward");
  SaveManager::SaveGame();
  if (ClientRoomData::Instance().isSeasonalRoom())
    WrapperClass::LogEvent("Claim Seasonal Alldecor Reward");
  else
    WrapperClass::LogEvent("Claim Alldecor Reward", {{"Room", std::to_string(room)}});
  LoyaltyFunctions::TrackAction("REWARD_CLAIMED", {{"type", std::string(EnumName(prize.type))},
                                                   {"reason", "prestige"},
                                                   {"amount", std::to_string(prize.amount)},
                                                   {"room", "room_" + std::to_string(room)}});
  ShowPrize();
  // ShowPrize has just switched the tick on; starting it at zero lets it fade in over half a
  // second.
  clearIcon->Get<Image>()->color.a = 0;
  TweenAlpha(clearIcon, 1, 0.5f);
  // The flag is set by now, so this call switches the button off.
  SetToClaimButton();
  // Either the home or its panel may be absent; the claim stands without this refresh.
  if (const auto* home = DecorSceneController::Find(); home && home->prestigePanel) home->prestigePanel->UpdateView();
}
