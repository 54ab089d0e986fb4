/*
 * Collects figures about the current level and sends them to the event log and, for normal and
 * challenge wins and normal losses, to the loyalty service. The methods read shared state that
 * must still be in place: the session, the level data with its spending counters and the save.
 * Common and AddLevelName fill the reports about extra moves, TrackEnd the loyalty record of a
 * normal level. The level's kind decides which number and which event name are used.
 */
#include "session/levelend/AttemptReport.h"

#include "board/SessionInfo.h"
#include "board/levels/LevelData.h"
#include "engine/EnumNames.h"
#include "engine/Json.h"
#include "engine/Text.h"
#include "events/leveloftheday/LevelOfTheDay.h"
#include "events/weekend/WeeklyEvent.h"
#include "foundation/DataTexts.h"
#include "foundation/SaveManager.h"
#include "services/LoyaltyFunctions.h"
#include "services/WrapperClass.h"
#include "session/FieldAssistant.h"
#include "shell/TimeManager.h"

namespace {

using Kind = BuildConfig::LevelType;

// How long the player has been here, in days, levels and tries.
std::map<std::string, std::string> Common() {
  return {{"Days Played", std::to_string(ServerClock().GetTotalDaysPlayed())},
          {"PlayOn Count", std::to_string(SessionInfo::current->playOnCount)},
          {"Sessions Today", std::to_string(SaveManager::playerData().todayTotalSession)}};
}

void AddLevelName(std::map<std::string, std::string>& report) {
  // The name is taken from the label on the screen, so the field must still be there.
  report["Level"] = FieldAssistant::main->levelText->text;
  report["Level Type"] = Utilities::ToLower(EnumName(LevelData::Instance()->CurrentLevelType));
}

int Spent(LevelSpendingType type) { return LevelData::Instance()->GetLevelSpendingData(type); }

// Of a normal level, which counts from 1 here.
void TrackEnd(const SessionInfo& session, int level, bool isWon, bool hasSeenFilm) {
  const LevelData& levels = *LevelData::Instance();
  // Gems go out negated, so a stored 30 becomes -30, and coins count just for a win. Revivals are
  // playOnCount plus the AddMoveAds count: 1 and 2 give 3.
  LoyaltyFunctions::TrackAction(
      "LEVEL_COMPLETED", {{"level", std::to_string(level)},
                          {"gems", std::to_string(-Spent(LevelSpendingType::Gem))},
                          {"coins", std::to_string(isWon ? session.bonusCoins : 0)},
                          {"ad", hasSeenFilm ? "1" : "0"},
                          {"boostersEnabled", Json::Write(levels.GetUsedHeadStartBooster())},
                          {"boostersReceived", Json::Write(levels.GetBonusBooster())},
                          {"boostersCreated", Json::Write(levels.GetGeneratedBooster())},
                          {"revivals", std::to_string(session.playOnCount + Spent(LevelSpendingType::AddMoveAds))},
                          {"result", isWon ? "1" : "0"}});
}

}  // namespace

int AttemptReport::Level() {
  const PlayerData& player = SaveManager::playerData();
  switch (LevelData::Instance()->CurrentLevelType) {
    case Kind::LevelOfTheDay: return LevelOfTheDay::Instance().currentLevelElement;
    case Kind::WeeklyEvent:
      // No progress saved yet gives level 0 instead of a null access.
      return player.privateData.weeklyEventProgress ? player.privateData.weeklyEventProgress->currentLevel : 0;
    case Kind::Normal: break;
  }
  // Normal levels get here: once the player is past them, the challenge levels have a number of
  // their own.
  return LevelData::Instance()->HasPassedNormalLeveling() ? player.privateData.currentChallengingLevel
                                                          : player.publicData.currentLevelPlayed;
}

void AttemptReport::MovesBought() {
  const Kind kind = LevelData::Instance()->CurrentLevelType;
  // Weekly event levels send nothing when moves are bought.
  if (kind == Kind::WeeklyEvent) return;
  const PrivateData& player = SaveManager::privateData();
  std::map<std::string, std::string> report = Common();
  report["Gems Left"] = std::to_string(player.totalGems);
  report["Purchases Made"] = std::to_string(player.moneySpent);
  // The level of the day goes by its number and an event of its own, a normal level by its label
  // and type.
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

// --- The end

void AttemptReport::LevelWon() {
  using enum LevelSpendingType;
  const PlayerData& player = SaveManager::playerData();
  const SessionInfo& session = *SessionInfo::current;
  const int level = player.publicData.currentLevelPlayed;
  // The count of moves comes from before the bonus, since a bonus can burn moves, as
  // AirstrikeBonus does with each hit.
  WrapperClass::LogEvent("Level Complete", {{"af_level", std::to_string(level)},
                                            {"fail_count", std::to_string(player.consecutiveFailCount)},
                                            {"move_left", std::to_string(session.moveLeftBeforeBonus)},
                                            {"gem_spent", std::to_string(Spent(Gem))},
                                            {"hsbooster_used", std::to_string(Spent(HeadStartBooster))},
                                            {"booster_used", std::to_string(Spent(Booster))},
                                            {"add_move_ads", std::to_string(Spent(AddMoveAds))},
                                            {"hammer_ads", std::to_string(Spent(HammerAds))},
                                            {"hsbooster_ads", std::to_string(Spent(HeadstartBoosterAds))},
                                            {"interstitial_ads", std::to_string(Spent(InterstitialAds))}});
  // One film for moves or a hammer is enough to set the ad mark.
  TrackEnd(session, level, true, Spent(AddMoveAds) + Spent(HammerAds) > 0);
  LoyaltyFunctions::TrackKVP("COMPLETED_LEVEL", std::to_string(level));
}

// Sends no spending and no TrackEnd record, as that one is for normal levels.
void AttemptReport::ChallengeWon() {
  const PlayerData& player = SaveManager::playerData();
  const std::string level = std::to_string(player.privateData.currentChallengingLevel);
  WrapperClass::LogEvent("Challenge Level Complete",
                         {{"af_level", level},
                          {"fail_count", std::to_string(player.consecutiveFailCount)},
                          {"move_left", std::to_string(SessionInfo::current->moveLeftBeforeBonus)}});
  LoyaltyFunctions::TrackKVP("CHALLENGING_COMPLETED_LEVEL", level);
}

void AttemptReport::Lost(const SessionInfo& session) {
  const LevelData& levels = *LevelData::Instance();
  const PlayerData& player = SaveManager::playerData();
  // Shared by the endings below: one event with the level as its one field.
  const auto report = [](const std::string& event, int level) {
    WrapperClass::LogEvent(event, {{"af_level", std::to_string(level)}});
  };
  // The checks of the kind come first, as in Level; what remains is a normal level or a challenge,
  // told apart by HasPassedNormalLeveling. Each early return skips TrackEnd.
  if (levels.CurrentLevelType == Kind::WeeklyEvent)
    return report("WeeklyEvent Level Failed", WeeklyEvent::Progress().currentLevel);
  if (levels.CurrentLevelType == Kind::LevelOfTheDay)
    return report("LevelOfTheDay Level Failed", session.design.number);
  if (levels.HasPassedNormalLeveling())
    return report("Challenge Level Failed", player.privateData.currentChallengingLevel);

  using enum LevelSpendingType;
  const int level = player.publicData.currentLevelPlayed;
  report("Level Failed", level);
  // With currentLevelPlayed at 41 the loyalty record says 42, while the event above says 41.
  TrackEnd(session, level + 1, false, Spent(AddMoveAds) + Spent(HammerAds) + Spent(HeadstartBoosterAds) > 0);
}
