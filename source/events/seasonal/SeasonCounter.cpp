/*
 * Shows the coupons collected in a level and pays them when it is won. The counter reads the
 * session's generate_keys status, and so does the payment, so both show the same number. When a
 * field is made, CountSeason arranges for the counter to be hung up in normal levels; before a win
 * counts, EarnCoupons adds the coupons to the session's total, which the win screen then shows.
 */
#include "events/seasonal/SeasonCounter.h"

#include <string>
#include <utility>

#include "board/GameStatus.h"
#include "board/SessionInfo.h"
#include "board/levels/LevelData.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "events/seasonal/SeasonalManager.h"
#include "foundation/Outside.h"
#include "session/FieldAssistant.h"
#include "session/levelend/LevelEndScreen.h"
#include "shell/Feature.h"

template struct Registered<SeasonCounter>;

void SeasonCounter::Describe(Fields& f) {
  f("amount", amount);
  f.Operation<&SeasonCounter::Explain>("Explain", this);
}

void SeasonCounter::OnFirstFrame() {
  // The status may have a value before the first event arrives, so the label is also filled right
  // away.
  GameStatus::Instance().OnGameStatusAdd.Add(this, &SeasonCounter::OnCounted);
  Show();
}

bool SeasonCounter::ExplainOnce() {
  static RunState<bool> hasExplained;
  // The exchange returns the old value: the first call of a run finds false and explains, later
  // ones return false. Explain itself can still be called any number of times.
  if (std::exchange(*hasExplained, true)) return false;
  Explain();
  return true;
}

void SeasonCounter::Explain() const {
  FieldEvents::Explain(*object,
                       outside->translate("seasonal_gain_coupon", "Use explosive power-ups to collect coupons!"));
}

void SeasonCounter::OnCounted(Status status, int) {
  if (status != Status::generate_keys) return;
  Show();
  // Coupons can come faster than a punch lasts. Ending the old one and going back to full size
  // keeps the counter from growing or shrinking bit by bit.
  Tweens::Kill(object);
  object->SetLocalScale(1);
  PunchScale(object, {0.15f, 0.15f}, 0.3f, 2);
}

// Bombs that went off have brought the running season's coupons. Those that go off after the win counted bring none.
static void EarnCoupons() { SessionInfo::current->totalCouponEarned += Season().AddVoucherFromDestroyedBooster(); }
static const Feature seasonVouchers("vouchers", {.beforeWinCounts = &EarnCoupons});

static Routine<> ShowCouponsOfWin() {
  const SeasonalManager& season = Season();
  if (!season.PaysLevel()) co_return;
  // The total also holds coupons that a weekday quest added for the same win.
  LevelEndScreen::ShowCoupons(season.seasonalData->spriteName, SessionInfo::current->totalCouponEarned);
}
static const Feature seasonCoupons("coupons", {.showWin = &ShowCouponsOfWin});

void SeasonCounter::Show() {
  amount->SetText(std::to_string(GameStatus::Instance().CurrentSessionStatus()[Status::generate_keys]));
}

static void HangCounter() {
  // From here on TryClaimReward accepts a claim even if the season ends before the level does.
  Season().hasLevelBegun = true;
  FieldAssistant::main->events->AddCounter("Level/SeasonCounter");
}
// Levels of events bring no coupons.
static void CountSeason() {
  // Cleared for each new field, so that the mark of an earlier level doesn't carry over.
  Season().hasLevelBegun = false;
  if (LevelData::Instance()->IsNormal())
    FieldAssistant::main->events->HangOnce([] { return Season().isActive(); }, &HangCounter);
}
static const Feature seasonCounter("season", {.onFieldMade = &CountSeason});
