#include "session/levelend/GivingUp.h"

#include "board/levels/LevelData.h"
#include "developer/TestingManager.h"
#include "economy/lives/LifeManager.h"
#include "events/leveloftheday/LevelOfTheDay.h"
#include "events/weekend/EventBypass.h"
#include "events/weekend/WeeklyEvent.h"
#include "foundation/RecordMirror.h"
#include "foundation/SaveManager.h"
#include "shell/Core.h"
#include "shell/SceneID.h"
#include "shell/windows/WindowManager.h"

namespace {

using Kind = BuildConfig::LevelType;

void Open(std::string_view window, std::any data = {}) {
  Core::Instance()->windowManager->ShowWindow(window, std::move(data));
}

void CountFailure(bool declinedMoves) {
  PlayerData& player = SaveManager::playerData();
  ++LevelData::Instance()->currentLevelFailCount;
  ++player.consecutiveFailCount;
  if (!declinedMoves) player.privateData.oneShotFailed = true;
  SaveManager::SaveGame();
}

}  // namespace

bool GivingUp::GoHomeWithoutAnother() {
  Callback<> tellWhy;
  switch (LevelData::Instance()->CurrentLevelType) {
    case Kind::Normal:
      if (LifeManager::Instance().CurrentLives() > 0 || LifeManager::Instance().IsInfiniteLife()) return false;
      tellWhy = [] { Open("Decor/WMoreLives"); };
      break;
    case Kind::WeeklyEvent:
      if (EventBypass::Instance().CurrentBypass() > 0) return false;
      tellWhy = [] { Open("AllScene/WWeeklyEvent"); };
      break;
    case Kind::LevelOfTheDay:
      if (!LevelOfTheDay::Instance().IsFail()) return false;
      tellWhy = [] { Open("Decor/WLevelOfTheDay"); };
      break;
  }
  Core::Instance()->LoadScene(SceneID::DecorScene, {.then = tellWhy});
  return true;
}

void GivingUp::Confirm(bool declinedMoves) {
  const Kind kind = LevelData::Instance()->CurrentLevelType;
  const bool isTesting = TestingManager::TESTING_BUILD();
  if (kind == Kind::Normal) CountFailure(declinedMoves);
  if (kind == Kind::WeeklyEvent) WeeklyEvent::Instance().FailLevel();
  if (kind == Kind::LevelOfTheDay) LevelOfTheDay::Instance().FailLevel();
  RecordMirror::NoteDeed();  // a lost level counts for the day's tasks, too
  SaveManager::SaveGame();
  if (kind == Kind::Normal && isTesting && declinedMoves) return Open("Decor/WHeadStartBooster");
  if (GoHomeWithoutAnother()) return;
  if (const BoosterDataRow* offered = LevelData::Instance()->CheckUseBoosterOffer())
    return Open("Game/WUseBoosterOffer", *offered);
  Open(isTesting && !declinedMoves ? "Decor/WHeadStartBooster" : "Game/WRetryLevel");
}
