/*
 * Holds a table with one row of functions for each level type, and leads a try from payment to its
 * end. Begin pays for the try and the picked boosters, and marks the level as begun in the save.
 * End takes the mark away; Undo also returns boosters and try. All three work on the level type in
 * LevelData and on the player's save, and `paidBoosters` remembers between Begin and Undo what to
 * return.
 */
#include "session/LevelKind.h"

#include <array>
#include <utility>

#include "board/levels/LevelData.h"
#include "economy/boosters/AmuletsManager.h"
#include "economy/lives/LifeManager.h"
#include "engine/RunState.h"
#include "events/leveloftheday/LevelOfTheDay.h"
#include "events/weekend/EventBypass.h"
#include "events/weekend/WeeklyEvent.h"
#include "foundation/Days.h"
#include "foundation/SaveManager.h"
#include "services/WrapperClass.h"

namespace {

LifeManager& Lives() { return LifeManager::Instance(); }

// After the weekend's end a ticket is worth nothing, but a chest still waits behind some stages.
LevelKind::Loss LossOfStage() {
  const WeeklyEvent::Event* trail = WeeklyEvent::Instance().currentActiveEvent();
  if (!trail || !trail->IsWorthWinning())
    return {"broken_bypass", "stage_over", "The weekend is over: this stage brings nothing any more.", true};
  // The ticket was paid in Begin, so 0 left means that this try used the last one. On level 7 with
  // checkpoint 5 the player falls back; on level 5 itself there is nothing to fall from, and only
  // the ticket is named.
  const bool fallsBack = trail->Status() == EventStatus::OnProgress && EventBypass::Instance().CurrentBypass() == 0 &&
                         trail->CurrentLevel() > trail->CurrentCheckPoint();
  if (fallsBack)
    return {"broken_bypass", "giveup_last_ticket_desc",
            "You will lose your last ticket, and return to the pin behind you."};
  return {"broken_bypass", "giveup_event_desc", "You will lose a ticket."};
}

// In the order of BuildConfig::LevelType.
const std::array<LevelKind, 3> kinds{{
    {.hasTry = [] { return Lives().CurrentLives() > 0 || Lives().IsInfiniteLife(); },
     .pay = [] { Lives().ReducesLives(1); },
     .giveBack =
         [] {
           // A try that cost no heart, as with endless hearts, must not earn one when it is
           // undone.
           if (Lives().HasLevelCostLife()) Lives().ForceChangeLife(1);
         },
     .countLoss =
         [](bool declinedMoves) {
           ++LevelData::Instance()->currentLevelFailCount;
           ++SaveManager::playerData().consecutiveFailCount;
           // Both counters rise with each loss, but this mark is set only if the player didn't
           // decline more moves.
           if (!declinedMoves) SaveManager::privateData().oneShotFailed = true;
         },
     .isWorthWinning = [] { return true; },
     .loss =
         [] {
           // Asks the same question as `giveBack`, so the words agree with what the try has really
           // cost.
           if (Lives().HasLevelCostLife())
             return LevelKind::Loss{"broken_heart", "give_up_desc", "You will lose the heart for this level."};
           return LevelKind::Loss{"infinite_life", "give_up_free_desc",
                                  "This level began with endless hearts: you lose none.", true};
         },
     .window = "Decor/WMoreLives",
     .leadsBack = [] { return false; }},

    {.hasTry = [] { return WeeklyEvent::Instance().ShouldShowWindow() && EventBypass::Instance().CurrentBypass() > 0; },
     .pay = [] { EventBypass::Instance().ReduceBypass(1, true); },
     .giveBack = [] { EventBypass::Instance().RechargeBypass(1); },
     .countLoss = [](bool) { WeeklyEvent::FailLevel(); },
     .isWorthWinning =
         [] {
           // There may be no active event any more; that counts as not worth winning.
           const WeeklyEvent::Event* trail = WeeklyEvent::Instance().currentActiveEvent();
           return trail && trail->IsWorthWinning();
         },
     .loss = &LossOfStage,
     .window = "AllScene/WWeeklyEvent",
     .leadsBack = [] { return true; }},

    {.hasTry = [] { return !LevelOfTheDay::Instance().IsFail(); },
     .pay = [] { LevelOfTheDay::Instance().PlayLevel(); },
     .giveBack = [] { SaveManager::privateData().levelofthedayHasPlayedGame = false; },
     .countLoss = [](bool) { LevelOfTheDay::Instance().FailLevel(); },
     .isWorthWinning = [] { return true; },
     .loss =
         [] {
           // Checked before the tries are counted: the counter belongs to the day that the try
           // began on, and the new day makes the loss free.
           if (Days::IsNewSince(SaveManager::privateData().levelofthedayStartEventDate))
             return LevelKind::Loss{"lose_icon", "giveup_leveloftheday_over_desc",
                                    "A new day has begun, and you have all its tries.", true};
           // The counter holds the tries lost before this one. If TRIES were 3, a counter of 2
           // would make this the last.
           const bool isLast = SaveManager::privateData().levelofthedayLoseCounter >= LevelOfTheDay::TRIES - 1;
           return isLast
                      ? LevelKind::Loss{"lose_icon", "giveup_leveloftheday_last_desc", "You will lose your last try."}
                      : LevelKind::Loss{"lose_icon", "giveup_leveloftheday_desc", "You will lose one try."};
         },
     .window = "Decor/WLevelOfTheDay",
     .leadsBack = [] { return LevelOfTheDay::Instance().IsWaiting(); }},
}};

}  // namespace

// The type is used as a bare index without a range check, so a new level type needs its row at the
// same place in the table.
const LevelKind& LevelKind::Current() {
  return kinds[static_cast<std::size_t>(LevelData::Instance()->CurrentLevelType)];
}

// --- From the way into the level to its end

// Those that this try has cost.
static RunState<std::vector<BoosterDataRow>> paidBoosters;

// Moves the picked boosters out of LevelData, so a second Begin can't charge for them again, and
// replaces the list of the try before. Each row costs one piece and is reported.
static void PayBoosters() {
  LevelData& level = *LevelData::Instance();
  *paidBoosters = std::exchange(level.ownBoosters, {});
  const std::string played = std::to_string(SaveManager::publicData().currentLevelPlayed);
  for (const BoosterDataRow& row : *paidBoosters) {
    Amulets().DecreaseCurrentAmuletOwned(row.Idx, "booster_activation_" + level.KindForReports());
    WrapperClass::LogEvent("Use Headstart Boosters", {{"Boosters", row.Name}, {"af_level", played}});
  }
  level.AddLevelSpendingData(LevelSpendingType::HeadStartBooster, static_cast<int>(level.usedBoosterID.size()));
}

void LevelKind::Begin() {
  const SaveManager::Together together;
  Current().pay();
  PayBoosters();
  // Raised after both payments and saved along with them; it stays in the save until End lowers
  // it.
  SaveManager::playerData().hasBegunLevel = true;
  SaveManager::SaveGame();
}

void LevelKind::End() {
  // The old value decides: if no level was begun, or End has already run, nothing is saved again.
  if (std::exchange(SaveManager::playerData().hasBegunLevel, false)) SaveManager::SaveGame();
}

void LevelKind::Undo() {
  const SaveManager::Together together;
  // The list is emptied as it is read, so a booster comes back only once, one piece for each row
  // as it was paid.
  for (const BoosterDataRow& row : std::exchange(*paidBoosters, {})) Amulets().IncreaseCurrentAmuletOwned(row.Idx, 1);
  LevelData::Instance()->usedBoosterID.clear();
  // Relies on the level type being the same as in Begin; otherwise another kind's try would be
  // returned.
  Current().giveBack();
  End();
}
