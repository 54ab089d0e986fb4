#include "backend/cloud/BackendManager.h"
#include "board/Project.h"
#include "board/levels/LevelData.h"
#include "economy/currencies/CoinsManager.h"
#include "economy/currencies/GemsManager.h"
#include "economy/lives/LifeManager.h"
#include "economy/offers/IAPChest.h"
#include "engine/Json.h"
#include "engine/Text.h"
#include "engine/World.h"
#include "events/LevelOfTheDay.h"
#include "events/QuestManagerV2.h"
#include "events/SeasonalManager.h"
#include "events/WeeklyEvent.h"
#include "foundation/EventBus.h"
#include "foundation/EventBusData.h"
#include "foundation/EventBusType.h"
#include "foundation/SaveManager.h"
#include "foundation/kit/Collections.h"
#include "services/LoyaltyFunctions.h"
#include "services/WrapperClass.h"
#include "services/developer/TestingManager.h"
#include "session/FieldAssistant.h"
#include "session/FieldEvents.h"
#include "session/GameStatus.h"
#include "session/SessionAssistant.h"
#include "session/SessionInfo.h"
#include "session/levelend/LevelEndScreen.h"
#include "session/levelend/WFreeMoves.h"
#include "session/levelend/WLevelFailed.h"
#include "session/levelend/WProgressLoseInfo.h"
#include "session/rules/LevelRule.h"
#include "session/view/TargetCounter.h"
#include "session/view/TargetPanel.h"
#include "shell/CPanel.h"
#include "shell/Constants.h"
#include "shell/Core.h"
#include "shell/Feature.h"
#include "shell/windows/WindowManager.h"
#include "social/TournamentManager.h"
#include "social/teams/TeamManager.h"
#include "vaza/home/DecorSceneController.h"
#include "vaza/home/LevelStar.h"

using LevelType = BuildConfig::LevelType;
using QuestType = QuestManagerV2::QuestType;

bool LevelRule::GivesCoins() {
  const LevelData* levels = LevelData::Instance();
  return levels->CurrentLevelType == LevelType::Normal && !levels->HasPassedNormalLeveling();
}

// --- The goals are reached

// The first time it is celebrated. The bonus brings the level back here until it has settled.
Routine<> LevelRule::CompleteLevel() {
  if (std::exchange(targetIsReached, true)) co_yield PlayingMode::Bonus;
  SessionInfo& session = *SessionInfo::current;
  session.bonusCoins = defaultBonusCoins;
  session.moveLeftBeforeBonus = session.GetMovesCount();
  GameStatus::Instance().Set(Status::earn_moves, 0);  // a tournament may have counted them on the way
  GameStatus::Instance().Add(Status::earn_moves, session.moveLeftBeforeBonus);
  co_await LevelEndScreen::ShowComplete(GivesCoins() ? session.bonusCoins : 0);
  co_yield PlayingMode::Bonus;
}

// --- The level is won

Routine<> LevelRule::YouWin() {
  LevelEndScreen::HideLevel();
  if (IAPChest& chest = IAPChest::Instance(); chest.HasActiveOffer()) {
    const bool wasFull = chest.IsFull();
    const int progress = chest.CurrentOfferProgress();
    if (!wasFull) chest.TriggerProgress(10);
    if (FieldAssistant::main->events) FieldAssistant::main->events->StartAnimateIAPChest(wasFull, progress);
    co_await Seconds(0.05f);
  }
  const LevelType levelType = LevelData::Instance()->CurrentLevelType;
  LevelEndScreen::ShowResult(levelType == LevelType::LevelOfTheDay);
  Project::onLevelComplete();
  Project::onLevelEnd();
  Project::ClearDelegates();
  SessionInfo::RemoveSavedSession();

  // Tournaments count it, so it comes before them.
  GameStatus::Instance().Add(Status::complete_level, 1);
  LevelEndScreen::ShowEarned({}, 0);
  if (levelType == LevelType::Normal)
    co_await WinNormalLevel();
  else if (levelType == LevelType::WeeklyEvent)
    WeeklyEvent::Instance().CompleteLevel(SessionInfo::current->moveLeftBeforeBonus);
  else
    LevelOfTheDay::Instance().CompleteLevel();
  LevelEndScreen::InviteToGoOn();
}

namespace {

const std::string afLevel = "af_level";

void WinChallengeLevel(PlayerData& player, const Core& core, const std::string& actionType) {
  LevelEndScreen::ShowEarned(Constants::GEM, LevelRule::defaultBonusGem);
  core.gemsManager->SetPanelToNull(true);
  core.gemsManager->Add(LevelRule::defaultBonusGem, false, {}, {}, actionType);
  const std::string level = std::to_string(++player.privateData.currentChallengingLevel);
  WrapperClass::LogEvent("Challenge Level Complete",
                         {{afLevel, level},
                          {"fail_count", std::to_string(player.consecutiveFailCount)},
                          {"move_left", std::to_string(SessionInfo::current->moveLeftBeforeBonus)}});
  LoyaltyFunctions::TrackKVP("CHALLENGING_COMPLETED_LEVEL", level);
}

// What the level cost the player, for the game's makers.
void ReportWin(const PlayerData& player) {
  LevelData& levels = *LevelData::Instance();
  const SessionInfo& session = *SessionInfo::current;
  const auto spent = [&levels](LevelSpendingType type) { return levels.GetLevelSpendingData(type); };
  const std::string level = std::to_string(player.publicData.currentLevelPlayed);

  std::map<std::string, std::string> report{{afLevel, level},
                                            {"fail_count", std::to_string(player.consecutiveFailCount)},
                                            {"move_left", std::to_string(session.moveLeftBeforeBonus)}};
  static const std::map<std::string, LevelSpendingType> counters{
      {"gem_spent", LevelSpendingType::Gem},
      {"hsbooster_used", LevelSpendingType::HeadStartBooster},
      {"booster_used", LevelSpendingType::Booster},
      {"add_move_ads", LevelSpendingType::AddMoveAds},
      {"hammer_ads", LevelSpendingType::HammerAds},
      {"hsbooster_ads", LevelSpendingType::HeadstartBoosterAds},
      {"interstitial_ads", LevelSpendingType::InterstitialAds},
  };
  for (const auto& [name, type] : counters) report[name] = std::to_string(spent(type));
  WrapperClass::LogEvent("Level Complete", report);

  const int moveAds = spent(LevelSpendingType::AddMoveAds);
  LoyaltyFunctions::TrackAction("LEVEL_COMPLETED",
                                {{"level", level},
                                 {"gems", std::to_string(-spent(LevelSpendingType::Gem))},
                                 {"coins", std::to_string(session.bonusCoins)},
                                 {"ad", moveAds + spent(LevelSpendingType::HammerAds) > 0 ? "1" : "0"},
                                 {"boostersEnabled", Json::Write(levels.GetUsedHeadStartBooster())},
                                 {"boostersReceived", Json::Write(levels.GetBonusBooster())},
                                 {"boostersCreated", Json::Write(levels.GetGeneratedBooster())},
                                 {"revivals", std::to_string(session.playOnCount + moveAds)},
                                 {"result", "1"}});
  LoyaltyFunctions::TrackKVP("COMPLETED_LEVEL", level);
}

void UploadProgress(const PlayerData& player) {
  BackendManager::UpdatePlayerDataRaw({&player.publicData.currentLevelPlayed,
                                       &player.privateData.currentNormalLvlSpending,
                                       &player.privateData.currentChallengingLevel});
}

// Bombs that went off bring the running season's coupons.
void EarnCoupons(const SeasonalManager& season) {
  if (!season.isAnySeasonAvailable()) return;
  SessionInfo& session = *SessionInfo::current;
  session.totalCouponEarned += GameStatus::Instance().CurrentSessionStatus()[Status::generate_keys];
  LevelEndScreen::ShowCoupons(season.seasonalData->spriteName, session.totalCouponEarned);
}

}  // namespace

// Features show theirs one after the other. An error in one doesn't keep the player here.
Routine<> LevelRule::WinNormalLevel() {
  CountWin();
  EarnCoupons(*Core::Instance()->seasonalManager);
  for (const auto show : Feature::WinShows()) co_await RunApart(show());
}

// What a feature gives for the win is stored together with it.
void LevelRule::CountWin() {
  const SaveManager::Together together;
  PlayerData& player = SaveManager::playerData();
  SessionInfo& session = *SessionInfo::current;
  const Core& core = *Core::Instance();
  session.bonusCoins = session.moveLeftBeforeBonus + defaultBonusCoins;
  Feature::Tell(&Feature::Moments::beforeWinCounts);
  core.tournamentManager->AddProgressIfConditionMet(core.tournamentManager->GetCurrentBonusPointPercentage() > 0);
  core.seasonalManager->AddVoucherFromDestroyedBooster();
  LifeManager::Instance().ForceChangeLife(1);

  const std::string actionType = "level_complete_" + std::string(EnumName(LevelType::Normal));
  if (!GivesCoins()) {
    WinChallengeLevel(player, core, actionType);
  } else {
    LevelEndScreen::ShowEarned(Constants::MONEY, session.bonusCoins);
    core.coinsManager->Add(session.bonusCoins, false, {}, {}, actionType);
    core.coinsManager->KeepBack(session.bonusCoins);
    constexpr int firstLevelWithAd = 20;
    if (player.publicData.currentLevelPlayed >= firstLevelWithAd &&
        WrapperClass::IsAdReady(AdsID::Neutral, AdsTarget::LevelCompleteBonus))
      LevelEndScreen::OfferDoubling();
    ++player.publicData.currentLevelPlayed;
    ReportWin(player);
    LevelData::Instance()->ResetLevelSpendingData();
  }
  LevelStar::Instance().IncreaseCounter(1);
  player.consecutiveFailCount = 0;
  LevelData::Instance()->currentLevelFailCount = 0;
  Feature::Tell(&Feature::Moments::afterWinCounts);
  SaveManager::SaveGame();
  UploadProgress(player);
  core.teamManager->UpdateActivePoint();
  ++*DecorSceneController::LEVEL_COMPLETED_THIS_SESSION;
}

// --- The moves are out

// The player may get more moves before giving up; only then the level goes on.
Routine<> LevelRule::YouLose() {
  const int movesBefore = SessionInfo::current->GetMovesCount();
  LevelEndScreen::PlayOverMusic("level_failed");
  co_await NextFrame();
  co_await Until([] { return *CPanel::uiAnimation <= 0; });
  if (const Ref<SessionAssistant> screen = SessionAssistant::main.Get()) {
    co_await LevelEndScreen::ShowMissing();
    if (!TestingManager::TESTING_BUILD()) CheckProgressLoseInfo();
    co_await NextFrame();
    co_await While([screen] { return screen->ProgressLoseWindow && screen->ProgressLoseWindow->IsShowing; });
    co_await Until([] { return *CPanel::uiAnimation <= 0; });
    screen->Lose();
    co_await While([screen] { return screen->windowFailed && screen->windowFailed->isShowing; });
    // Also while a film covers it.
    co_await While([] { return World::Find<WFreeMoves>() != nullptr; });
  }
  if (SessionInfo::current->GetMovesCount() > movesBefore) co_yield PlayingMode::Gravity;

  LevelStar::Instance().shouldEarnBonusStar = false;
  Project::onLevelFailed();
  Project::onLevelEnd();
  Project::ClearDelegates();
  SessionInfo::RemoveSavedSession();
  if (TestingManager::TESTING_BUILD()) TestingManager::NoteAttempt(false);
}

// Warns players who lose what they did for an event.
void LevelRule::CheckProgressLoseInfo() {
  if (LevelData::Instance()->CurrentLevelType != LevelType::Normal) return;
  const QuestManagerV2& quests = QuestManagerV2::Instance();
  if (quests.CurrentStep(QuestType::DivevidUzaziruvu) >= 1 || quests.CurrentStep(QuestType::VivuzuDedidu) >= 1)
    return SessionAssistant::main->ShowTournamentOnLoseInfo();

  const GameStatus::Counts& counts = GameStatus::Instance().CurrentSessionStatus();
  for (const auto& tournament : Core::Instance()->tournamentManager->GetAllTournamentData()) {
    const TournamentGameCondition* condition = tournament->FirstCondition();
    if (!tournament->IsTournamentOnGoing() || !tournament->myTournamentData || !condition) continue;
    const Status counted = condition->Status();
    if (counts[counted] < 1) continue;
    // Points are lost anyway after some losses in a row, and moves count only when a level is won.
    const bool knowsIt = counted == Status::earn_points && SaveManager::playerData().consecutiveFailCount > 2;
    if (!knowsIt && counted != Status::earn_moves) SessionAssistant::main->ShowTournamentOnLoseInfo();
    return;
  }
}

std::string LevelRule::GetGoalLeft() const {
  std::string left;
  if (const FieldAssistant* field = FieldAssistant::main; field && field->uiTargetPanel)
    for (const TargetCounter* counter : field->uiTargetPanel->counters)
      left += (counter->complete || !counter->counter ? "0" : counter->counter->text) + "|";
  return left;
}
