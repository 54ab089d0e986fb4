/*
 * Shows the gifts of the player's room along a bar, hands them out and keeps the window open until
 * that is done. OnFirstFrame notes the room, and ShowTiers counts the gifts that are ready. That
 * count steers the window's height, the entry of the prize for every look and the close button, so
 * it has to be there before them. A claim arrives through OnRewardClick, which lowers the count,
 * saves, and checks the prize and the button again. The tournament bonus is only displayed and
 * explained here.
 */
#include "vaza/prestige/WPrestige.h"

#include <algorithm>

#include "engine/Button.h"
#include "engine/Camera.h"
#include "engine/CanvasGroup.h"
#include "engine/Classes.h"
#include "engine/EnumNames.h"
#include "engine/Fields.h"
#include "engine/Rectangle.h"
#include "engine/Rows.h"
#include "engine/SceneObject.h"
#include "engine/Slider.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "foundation/DataTexts.h"
#include "foundation/ObjectUtilities.h"
#include "foundation/Outside.h"
#include "foundation/RewardTexts.h"
#include "foundation/Rewards.h"
#include "foundation/SaveManager.h"
#include "services/LoyaltyFunctions.h"
#include "services/WrapperClass.h"
#include "shell/TooltipManager.h"
#include "shell/windows/WindowController.h"
#include "vaza/decoration/DecorManager.h"
#include "vaza/home/DecorSceneController.h"
#include "vaza/home/HomePopUp.h"
#include "vaza/prestige/AllDecorPrestige.h"
#include "vaza/prestige/PrestigePanelController.h"
#include "vaza/prestige/PrestigeTier.h"
#include "vaza/rooms/ClientRoomData.h"

template struct Registered<WPrestige>;

void WPrestige::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("description", description)("progressPanel", progressPanel)("bar", bar)("tierTemplate", tierTemplate);
  f("bonus", bonus)("bonusText", bonusText)("allDecor", allDecor)("closeButton", closeButton);
}

void WPrestige::OnFirstFrame() {
  // Kept for the life of the window, so that a claim is booked to the room whose gifts are shown.
  room = CurrentRoom();
  SetText(*description, outside->translate("unlock_features_desc",
                                           "Nothing more fun than buying new types of furniture using your hard-earned "
                                           "Money. Remember, each type gives you a Prestige Point. Collect all the "
                                           "points and receive your Rewards here!"));
  ShowTiers();
  ShowBonus();
  CenterProgress();
  CheckAllDecor(false);
  CheckCloseButton();
  constexpr float roomForClaims = 110;
  // The 110 units are for gifts to claim or for the prize for every look. With neither, the window
  // gets shorter, which can be judged only after ShowTiers and CheckAllDecor.
  if (canClaimCount <= 0 && !allDecor->object->IsActive())
    object->Rect()->SetSize(object->Rect()->Size() - Vector2{0, roomForClaims});
  // A full bar takes a second.
  const int categories = Prestige().GetMaxPoints(room);
  // The share is also the length of the tween: 6 of 12 points fill half the bar in half a second.
  // Points beyond the maximum stop at a full bar.
  const float share = categories > 0 ? std::min(1.f, Prestige().GetValue(room) / static_cast<float>(categories)) : 0;
  TweenValue(this, 0, share, share, [this](float value) { bar->SetValue(value); }).RealTime().OnDone(this, [this] {
    hasFilled = true;
    CheckCloseButton();
  });
}

void WPrestige::ShowTiers() {
  const int categories = std::max(Prestige().GetMaxPoints(room), 1);
  FillRows(*tierTemplate, Prestige().Tiers(room), [&](SceneObject& marker, const auto& tier) {
    marker.name = "Tier " + std::to_string(tier.no);
    // A gift for 6 points in a room of 12 stands at half the panel's width.
    marker.Rect()->anchoredPosition.x = tier.reqPoint * progressPanel->Rect()->Size().x / categories;
    const bool isReady = Prestige().GetValue(room) >= tier.reqPoint,
               isClaimed = SaveManager::privateData().prestigeRewardClaimed[room][tier.no - 1];
    // Adds to the count without clearing it first, so ShowTiers is meant to run once in a window.
    canClaimCount += isReady && !isClaimed;
    using State = PrestigeTier::State;
    marker.Get<PrestigeTier>()->Show(tier, isClaimed ? State::Claimed : isReady ? State::Ready : State::ToCome);
  });
}

// The bar with its star and the gifts, which may reach beyond its end.
void WPrestige::CenterProgress() {
  constexpr float star = 112, roomForBonus = 125;
  const float width = progressPanel->Rect()->Size().x;
  float end = width;
  for (const PrestigeTier* tier : progressPanel->GetAllBelow<PrestigeTier>())
    end = std::max(end, tier->object->Rect()->anchoredPosition.x + tier->plate->Rect()->Size().x / 2);
  // The group reaches from the star, 112 units before the bar's start, to its farthest plate. With
  // a width of 600 and a plate that ends at 700, middle is 294 - 300 = -6: the panel moves to 6,
  // or to -119 when the bonus needs its 125.
  const float middle = (end - star) / 2 - width / 2;
  progressPanel->Rect()->anchoredPosition.x = -middle - (BonusPercent() > 0 ? roomForBonus : 0);
}

// --- Gifts

void WPrestige::OnRewardClick(PrestigeTier& marker) {
  const auto& tiers = Prestige().Tiers(room);
  const auto tier = std::find_if(tiers.begin(), tiers.end(), [&](const auto& its) { return its.no == marker.no; });
  if (tier == tiers.end()) return;
  --canClaimCount;
  // Takes the marker out of Ready before anything is paid, so a further tap on it ends in
  // PrestigeTier::Claim.
  marker.PlayClaimed();
  const SaveManager::Together together;  // all gifts, and that they were claimed
  // Gifts count from 1 and their flags from 0.
  SaveManager::privateData().prestigeRewardClaimed[room][marker.no - 1] = true;
  const auto rewards = Utilities::ParseRegular(tier->rewards);
  // Below the gift, other buttons wait to be seen.
  Utilities::AddRegular(rewards, true, marker.plate->Position(), {.freeCollectionType = "prestige_reward"});
  SaveManager::SaveGame();
  Report(marker.no);
  for (const RegularData& reward : rewards)
    LoyaltyFunctions::TrackAction("REWARD_CLAIMED", {{"type", std::string(EnumName(reward.type))},
                                                     {"reason", "prestige"},
                                                     {"amount", std::to_string(reward.amount)},
                                                     {"room", "room_" + std::to_string(room)}});
  // The counter at home looks again whether something is left to claim, so the claim has to be
  // noted before this.
  if (const auto* home = DecorSceneController::Find(); home && home->prestigePanel) home->prestigePanel->UpdateView();
  CheckAllDecor(true);
  CheckCloseButton();
}

void WPrestige::Report(int no) {
  if (ClientRoomData::Instance().isSeasonalRoom())
    WrapperClass::LogEvent("Claim Seasonal Prestige", {{"Tier", std::to_string(no)}});
  else
    WrapperClass::LogEvent("Claim Prestige Reward", {{"Room", std::to_string(room)}});
}

// The prize for every look comes in view once nothing else is to be claimed, if all can still be had.
void WPrestige::CheckAllDecor(bool withEntrance) {
  // Once the room isn't sold any more, the prize is only for those who own every look already, as
  // others could no longer complete it.
  const bool canHaveAll = FurnitureRules().IsRoomForSale() || Prestige().CheckBoughtAllDecorVariant(room);
  const bool isShown = canClaimCount <= 0 && canHaveAll && FurnitureRules().IsAllDecorCategoryBought(room) &&
                       !Prestige().AllDecorVariantReward(room).empty();
  if (!isShown || allDecor->object->IsActive()) return;
  SceneObject* panel = allDecor->object;
  panel->SetActive(true);
  if (!withEntrance) return;
  // The resting place is read before the panel is lifted by its own height, because the tween has
  // to end there.
  const Vector2 place = panel->Rect()->anchoredPosition;
  panel->Rect()->anchoredPosition.y += panel->Rect()->Size().y;
  TweenAnchored(panel, place, 1).Ease(Ease::OutBounce).RealTime();
}

// --- The way out

void WPrestige::CheckCloseButton() {
  const bool canClose = hasFilled && canClaimCount <= 0;
  Controller()->closableByPressingBack = canClose;
  SceneObject* button = closeButton->object;
  // This runs after the fill and after claims, so a button that is right already is left alone;
  // otherwise its fade would start anew.
  if (button->IsActive() == canClose) return;
  button->SetActive(canClose);
  if (!canClose) return;
  button->GetOrAdd<CanvasGroup>()->alpha = 0;
  TweenAlpha(button, 1, 0.5f).RealTime();
}

void WPrestige::OnButtonClick(std::string_view name) {
  if (name == "bonus") ExplainBonus();
}

void WPrestige::OnWindowClosed() { Tooltips().HideTooltipImmediately(); }

// --- The bonus in tournaments

int WPrestige::BonusPercent() const {
  const ClientRoomDataRow* row = ClientRoomData::Instance().Find(room);
  // Room 2 gives 10 percent and later regular rooms 5. Rooms 0 and 1, rooms of other kinds and
  // unknown numbers give 0, which also tells the callers to leave the bonus out.
  if (!row || row->RoomType != RoomType::REGULAR || room < 2) return 0;
  return room == 2 ? 10 : 5;
}

void WPrestige::ShowBonus() {
  bonus->SetActive(BonusPercent() > 0);
  if (BonusPercent() == 0) return;
  bonusText->SetText("+ " + std::to_string(BonusPercent()) + " %");
  // Grey stands for a bonus that is still to be earned by buying the missing kinds of furniture.
  if (!FurnitureRules().IsAllDecorCategoryBought(room)) Utilities::AddGrayScaleToAllChild(bonus);
}

void WPrestige::ExplainBonus() {
  const std::string text =
      outside->translate("bonus_point_desc", "Complete this room to earn {0} % more points in Tournaments");
  // The tooltip belongs at the top edge of the bonus. The height is in canvas units, so its half
  // is converted before it is added to the position.
  const Vector2 top = bonus->Position() + Vector2{0, bonus->Rect()->Size().y / 2 / Camera::canvasUnits};
  Tooltips().ShowTooltip("", Utilities::Replace(text, "{0}", std::to_string(BonusPercent())), top, TooltipArrow::BOTTOM,
                         350, 0.5f, 4, TooltipTheme::Black);
}

// Hands the home scene a click named "prestige" instead of opening the window itself, and so
// counts on that scene being there.
static void ShowIfDue() {
  if (!SaveManager::privateData().isFreeDecorRoom && Prestige().CanClaimReward())
    DecorSceneController::Find()->OnButtonClicked("prestige");
}
static const HomePopUp popUp("prestige", &ShowIfDue);
