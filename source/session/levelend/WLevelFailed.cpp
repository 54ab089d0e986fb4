/*
 * Offers a player who ran out of moves five more for gems, or leads on to giving up. Enabling the
 * page picks a price tier from playOnCount, and the price, the booster icons and the purchase all
 * go by that tier. Its boosters enter the level's usedBoosterID while the page is filled, before
 * anything is paid, so giving up has to clear that list. blockClick goes up with the purchase or
 * with giving up and comes down at the next OnEnable.
 */
#include "session/levelend/WLevelFailed.h"

#include <algorithm>

#include "backend/config/ABTestManager.h"
#include "board/SessionInfo.h"
#include "board/levels/LevelData.h"
#include "economy/currencies/GemsManager.h"
#include "economy/currencies/PriceButton.h"
#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Rows.h"
#include "engine/Text.h"
#include "events/weekend/EventBypass.h"
#include "foundation/BalanceReport.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "foundation/Utilities.h"
#include "services/WrapperClass.h"
#include "session/FieldAssistant.h"
#include "session/LevelKind.h"
#include "session/SessionAssistant.h"
#include "session/levelend/AttemptReport.h"
#include "session/levelend/GivingUp.h"
#include "session/view/TargetCounter.h"
#include "session/view/TargetPanel.h"
#include "shell/Core.h"
#include "shell/UIAssistant.h"
#include "shell/language/RightToLeft.h"
#include "shell/windows/WindowManager.h"

template struct Registered<WLevelFailed>;

using Kind = BuildConfig::LevelType;

namespace {

struct Tier {
  int cost;  // gems
  std::vector<std::string> boosters;
};
// The index is the number of times the player went on before, so the order counts: with a
// playOnCount of 2 the next moves cost 58 and bring two boosters. Each name must be one that
// BoosterData::Find knows, since ShowBoosters dereferences the result.
const std::vector<Tier> tiers{{28, {}},
                              {38, {"Double_Drill"}},
                              {58, {"Double_Drill", "Double_Bomb"}},
                              {80, {"Double_Drill", "Double_Bomb", "Double_Battery"}}};

}  // namespace

void WLevelFailed::Describe(Fields& f) {
  f("titleText", titleText)("plusText", plusText)("goalTemplate", goalTemplate)("boosterTemplate", boosterTemplate);
  f("playOnButton", playOnButton)("weeklyEventWarning", weeklyEventWarning)("offer", offer)("eventOver", eventOver);
  f.Operation<&WLevelFailed::OnButtonClicked>("OnButtonClicked", this);
}

// The affordable look of the button has to follow the gems while the page stands open.
void WLevelFailed::OnFirstFrame() { Gems().OnValueUpdated.Add(this, &WLevelFailed::ShowPrice); }

// Throws for a tier outside the table. In the test group with value 1 the price is half as much
// again: 28 becomes 42, 58 becomes 87.
int WLevelFailed::GetCost(int currentTier) {
  const int cost = tiers.at(static_cast<std::size_t>(currentTier)).cost;
  return ABTests().GetValue("level_fail_gem_cost", 0) == 1 ? cost + cost / 2 : cost;
}

void WLevelFailed::OnEnable() {
  blockClick = false;
  isShowing = true;
  // Held at the last tier, so a playOnCount of 3 and one of 6 both give tier 3. ShowBoosters and
  // ShowPrice read it, so it's set before them.
  tier = std::min(SessionInfo::current->playOnCount, static_cast<int>(tiers.size()) - 1);
  ShowGoals();
  ShowBoosters();
  *wasClose = IsClose();
  // The verdict outlives this page: WRetryLevel reads wasClose for its comforting line.
  titleText->SetText(*wasClose ? outside->translate("so_close", "So close!")
                               : outside->translate("lose_title", "Out of moves"));
  ShowPrice();
  const bool isWorthWinning = LevelKind::Current().isWorthWinning();
  offer->SetActive(isWorthWinning);
  eventOver->SetActive(!isWorthWinning);
  weeklyEventWarning->SetActive(isWorthWinning && LevelData::Instance()->CurrentLevelType == Kind::WeeklyEvent &&
                                EventBypass::Instance().CurrentBypass() == 0);
}

void WLevelFailed::OnDisable() { isShowing = false; }

void WLevelFailed::ShowPrice() {
  const int cost = GetCost(tier);
  playOnButton->object->GetBelow<Text>()->SetText(Utilities::InReadingOrder(
      {outside->translate("play_on", "Play on"), " ", Utilities::GetIcon("gem"), " ", std::to_string(cost)}));
  PriceButton::SetAffordable(*playOnButton, Gems().HasAmount(cost));
}

// Most of what was asked for is there, and a tap or two would bring the rest.
bool WLevelFailed::IsClose() {
  // Both limits must hold. Of 20 asked, 5 left is close, as 5 * 4 = 20; of 12 asked, 4 left isn't,
  // as 16 > 12.
  constexpr int few = 5, smallPart = 4;
  int left = 0, asked = 0;
  for (const TargetCounter* counter : FieldAssistant::main->uiTargetPanel->counters) {
    left += counter->left;
    asked += counter->asked;
  }
  return left <= few && left * smallPart <= asked;
}

// What is still missing shines.
void WLevelFailed::ShowGoals() {
  const auto& counters = FieldAssistant::main->uiTargetPanel->counters;
  FillRows(*goalTemplate, counters, [](SceneObject& card, const Ref<TargetCounter>& counter) {
    card.Find("Icon")->Get<Image>()->sprite = counter->nodeTarget->GetBelow<Image>(true)->sprite;
    // Takes over the text that the panel's counter shows at this moment; a finished goal gets the
    // tick instead.
    card.Find("Left")->Get<Text>()->SetText(counter->complete ? "" : counter->counter->text);
    card.Find("Tick")->SetActive(counter->complete);
    card.Find("Honey")->SetActive(!counter->complete);
  });
}

// They come onto the board when play goes on.
void WLevelFailed::ShowBoosters() {
  const std::vector<std::string>& names = tiers[static_cast<std::size_t>(tier)].boosters;
  plusText->SetActive(!names.empty());
  FillRows(*boosterTemplate, names, [](SceneObject& icon, const std::string& name) {
    icon.Get<Image>()->sprite = Core::Instance()->IconSprite(Utilities::ToLower(name));
    // Filling the rows is more than drawing: this entry is what takes the booster along.
    LevelData::Instance()->usedBoosterID.push_back(*BoosterData::Find(name));
  });
}

// The back key gives up.
void WLevelFailed::OnFrame() {
  // blockClick is asked first, so that the page doesn't claim the key once a choice has been made.
  if (!blockClick && Windows().ClaimEscape()) OnButtonClicked("giveup");
}

void WLevelFailed::OnButtonClicked(std::string_view btnName) {
  if (blockClick) return;
  if (btnName == "play") Buy();
  if (btnName == "giveup") GiveUp();
}

// --- Going on

void WLevelFailed::Buy() {
  // Filling the page again swaps the offer for eventOver before any gems are taken.
  if (!LevelKind::Current().isWorthWinning()) return OnEnable();  // midnight passed while the player read
  constexpr int moves = 5;
  const std::string reason = "trade_" + LevelData::Instance()->KindForReports();
  // When the payment fails, blockClick is still down and the page stays usable.
  if (!Gems().TrySubtract(GetCost(tier), GemSpending::AddMove, true, reason)) return;
  blockClick = true;
  // Raises the tier of the next showing; the one just paid for stays as it was.
  ++SessionInfo::current->playOnCount;
  SessionInfo::current->AddMoves(moves);
  SessionAssistant::main->Continue();
  AttemptReport::MovesBought();
  BalanceReport{.currency = "moves", .level = AttemptReport::Level(), .earned = moves}.SendAction(reason);
}

// --- Giving up

bool WLevelFailed::CanOfferFreeMoves() {
  // A first ad is open to all in a normal level, a second only to those who don't count as
  // spenders, and after two there is no offer.
  const int watched = SessionInfo::current->totalWatchAdsForMovesInThisLevel;
  return LevelData::Instance()->IsNormal() &&
         (watched < 1 || (watched == 1 && !Core::Instance()->IsSpenderBaseOnStatus())) &&
         WrapperClass::IsAdReady(AdsID::Helper, AdsTarget::LevelFailed);
}

void WLevelFailed::GiveUp() {
  blockClick = true;
  // Unpaid boosters must not reach WRetryLevel, which hands this list to its picker.
  LevelData::Instance()->usedBoosterID.clear();
  if (CanOfferFreeMoves()) {
    UIAssistant::main->SetPanelVisible(object->name, false);
    Windows().ShowWindow("Game/WFreeMoves");
  } else {
    UIAssistant::main->HideAll();
    GivingUp::Confirm(false);
  }
}
