#include "session/levelend/AttemptReport.h"

#include "board/levels/LevelData.h"
#include "engine/EnumNames.h"
#include "engine/Text.h"
#include "events/leveloftheday/LevelOfTheDay.h"
#include "foundation/DataTexts.h"
#include "foundation/SaveManager.h"
#include "services/WrapperClass.h"
#include "session/FieldAssistant.h"
#include "session/SessionInfo.h"
#include "shell/Core.h"
#include "shell/TimeManager.h"

namespace {

using Kind = BuildConfig::LevelType;

// How long the player has been here, in days, levels and tries.
std::map<std::string, std::string> Common() {
  return {{"Days Played", std::to_string(Core::Instance()->timeManager->GetTotalDaysPlayed())},
          {"PlayOn Count", std::to_string(SessionInfo::current->playOnCount)},
          {"Sessions Today", std::to_string(SaveManager::playerData().todayTotalSession)}};
}

void AddLevelName(std::map<std::string, std::string>& report) {
  report["Level"] = FieldAssistant::main->levelText->text;
  report["Level Type"] = Utilities::ToLower(EnumName(LevelData::Instance()->CurrentLevelType));
}

}  // namespace

int AttemptReport::Level() {
  const PlayerData& player = SaveManager::playerData();
  switch (LevelData::Instance()->CurrentLevelType) {
    case Kind::LevelOfTheDay: return LevelOfTheDay::Instance().currentLevelElement;
    case Kind::WeeklyEvent:
      return player.privateData.weeklyEventProgress ? player.privateData.weeklyEventProgress->currentLevel : 0;
    case Kind::Normal: break;
  }
  return LevelData::Instance()->HasPassedNormalLeveling() ? player.privateData.currentChallengingLevel
                                                          : player.publicData.currentLevelPlayed;
}

void AttemptReport::MovesBought() {
  const Kind kind = LevelData::Instance()->CurrentLevelType;
  if (kind == Kind::WeeklyEvent) return;
  const PrivateData& player = SaveManager::playerData().privateData;
  std::map<std::string, std::string> report = Common();
  report["Gems Left"] = std::to_string(player.totalGems);
  report["Purchases Made"] = std::to_string(player.moneySpent);
  if (kind == Kind::LevelOfTheDay)
    report["Level"] = std::to_string(Level());
  else
    AddLevelName(report);
  WrapperClass::LogEvent(kind == Kind::LevelOfTheDay ? "Buy Moves LOTD" : "Buy Moves", report);
}

void AttemptReport::FilmWatched() {
  std::map<std::string, std::string> report = Common();
  AddLevelName(report);
  WrapperClass::LogEvent("Watch Ad Moves", report);
}
