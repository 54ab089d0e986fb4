#include "session/LevelKind.h"

#include <array>
#include <utility>

#include "board/levels/LevelData.h"
#include "economy/lives/LifeManager.h"
#include "events/leveloftheday/LevelOfTheDay.h"
#include "events/weekend/EventBypass.h"
#include "events/weekend/WeeklyEvent.h"
#include "foundation/SaveManager.h"

namespace {

LifeManager& Lives() { return LifeManager::Instance(); }

// In the order of BuildConfig::LevelType.
const std::array<LevelKind, 3> kinds{{
    {.hasTry = [] { return Lives().CurrentLives() > 0 || Lives().IsInfiniteLife(); },
     .pay = [] { Lives().ReducesLives(1); },
     .giveBack = [] { Lives().ForceChangeLife(1); },
     .countLoss =
         [] {
           ++LevelData::Instance()->currentLevelFailCount;
           ++SaveManager::playerData().consecutiveFailCount;
         },
     .loss =
         [] {
           if (Lives().HasLevelCostLife())
             return LevelKind::Loss{"broken_heart", "give_up_desc", "You will lose a heart"};
           return LevelKind::Loss{"infinite_life", "give_up_free_desc",
                                  "This level began with endless hearts: you lose none.", true};
         },
     .window = "Decor/WMoreLives",
     .leadsBack = [] { return false; }},

    {.hasTry = [] { return WeeklyEvent::Instance().ShouldShowWindow() && EventBypass::Instance().CurrentBypass() > 0; },
     .pay = [] { EventBypass::Instance().ReduceBypass(1, true); },
     .giveBack = [] { EventBypass::Instance().RechargeBypass(1); },
     .countLoss = &WeeklyEvent::FailLevel,
     .loss =
         [] {
           const WeeklyEvent::Event* trail = WeeklyEvent::Instance().currentActiveEvent();
           const bool fallsBack = trail && EventBypass::Instance().CurrentBypass() == 0 &&
                                  trail->CurrentLevel() > trail->CurrentCheckPoint();
           return fallsBack ? LevelKind::Loss{"broken_bypass", "giveup_last_ticket_desc",
                                              "You will lose your last ticket, and return to the pin behind you."}
                            : LevelKind::Loss{"broken_bypass", "giveup_event_desc", "You will lose a ticket"};
         },
     .window = "AllScene/WWeeklyEvent",
     .leadsBack = [] { return true; }},

    {.hasTry = [] { return !LevelOfTheDay::Instance().IsFail(); },
     .pay = [] { LevelOfTheDay::Instance().PlayLevel(); },
     .giveBack = [] {},  // it couldn't be played again today either
     .countLoss = [] { LevelOfTheDay::Instance().FailLevel(); },
     .loss = [] { return LevelKind::Loss{"lose_icon", "giveup_leveloftheday_desc", "You will lose one chance"}; },
     .window = "Decor/WLevelOfTheDay",
     .leadsBack = [] { return LevelOfTheDay::Instance().IsWaiting(); }},
}};

}  // namespace

const LevelKind& LevelKind::Current() {
  return kinds[static_cast<std::size_t>(LevelData::Instance()->CurrentLevelType)];
}

void LevelKind::Begin() {
  const SaveManager::Together together;
  Current().pay();
  SaveManager::playerData().hasBegunLevel = true;
  SaveManager::SaveGame();
}

void LevelKind::End() {
  if (std::exchange(SaveManager::playerData().hasBegunLevel, false)) SaveManager::SaveGame();
}
