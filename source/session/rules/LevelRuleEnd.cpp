#include "board/GameStatus.h"
#include "board/Project.h"
#include "board/SessionInfo.h"
#include "board/levels/LevelData.h"
#include "developer/TestingManager.h"
#include "economy/currencies/CoinsManager.h"
#include "economy/currencies/GemsManager.h"
#include "engine/Text.h"
#include "engine/World.h"
#include "foundation/SaveManager.h"
#include "services/WrapperClass.h"
#include "session/FieldAssistant.h"
#include "session/FieldEvents.h"
#include "session/LevelKind.h"
#include "session/SessionAssistant.h"
#include "session/levelend/AttemptReport.h"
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
#include "vaza/home/DecorSceneController.h"

using LevelType = BuildConfig::LevelType;

// --- The goals are reached

// The first time it is celebrated. The bonus brings the level back here until it has settled.
Routine<> LevelRule::CompleteLevel() {
  if (std::exchange(targetIsReached, true)) co_yield PlayingMode::Bonus;
  EarnWin();  // whoever closes the game during the bonus has won all the same
  // Furniture that was won shows in a window of its own. The cheers come after it, not behind it.
  const Ref<WindowManager> windows = Core::Instance()->windowManager;
  co_await While([windows] { return windows && windows->CurrentActiveWindow(); });
  co_await LevelEndScreen::ShowComplete(givesCoins ? defaultBonusCoins : 0);
  co_yield PlayingMode::Bonus;
}

// Whoever puts the game away before the board has come to rest may not come back to it.
void LevelRule::OnPause(bool isPausing) {
  if (isPausing && SessionInfo::current && SessionInfo::current->isPlaying && SessionInfo::current->IsCompleteTarget())
    EarnWin();
}

// Bots have nothing to win, and testers go on in their own way.
void LevelRule::EarnWin() {
  if (isWinCounted) return;
  SessionInfo& session = *SessionInfo::current;
  session.moveLeftBeforeBonus = session.GetMovesCount();
  GameStatus::Instance().Set(Status::earn_moves, 0);  // a tournament may have counted them on the way
  GameStatus::Instance().Add(Status::earn_moves, session.moveLeftBeforeBonus);
  if (Core::Instance()->coinsManager && !TestingManager::TESTING_BUILD()) CountWin();
}

// --- The win counts

namespace {

std::string ActionType() { return "level_complete_" + std::string(EnumName(LevelType::Normal)); }

void WinChallengeLevel(PlayerData& player) {
  const Ref<GemsManager> gems = Core::Instance()->gemsManager;
  gems->SetPanelToNull(true);
  gems->Add(LevelRule::defaultBonusGem, false, {}, {}, ActionType());
  ++player.privateData.currentChallengingLevel;
  AttemptReport::ChallengeWon();
}

void WinNormalLevel(PlayerData& player) {
  SessionInfo& session = *SessionInfo::current;
  const Ref<CoinsManager> coins = Core::Instance()->coinsManager;
  session.bonusCoins = session.moveLeftBeforeBonus + LevelRule::defaultBonusCoins;
  coins->Add(session.bonusCoins, false, {}, {}, ActionType());
  coins->KeepBack(session.bonusCoins);
  ++player.publicData.currentLevelPlayed;
  AttemptReport::LevelWon();
  LevelData::Instance()->ResetLevelSpendingData();
}

}  // namespace

void LevelRule::CountWin() {
  if (std::exchange(isWinCounted, true)) return;
  SessionInfo::current->settings.allowsToSave = false;  // the bonus is no level that somebody left
  SessionInfo::RemoveSavedSession();
  const SaveManager::Together together;
  LevelKind::End();
  GameStatus::Instance().Add(Status::complete_level, 1);  // tournaments count it, so it comes before them
  Feature::Tell(&Feature::Moments::onLevelWon);
  if (LevelData::Instance()->IsNormal()) CountNormalWin();
}

// What a feature gives for the win is stored together with it.
void LevelRule::CountNormalWin() const {
  const SaveManager::Together together;
  PlayerData& player = SaveManager::playerData();
  Feature::Tell(&Feature::Moments::beforeWinCounts);
  givesCoins ? WinNormalLevel(player) : WinChallengeLevel(player);
  player.consecutiveFailCount = 0;
  LevelData::Instance()->currentLevelFailCount = 0;
  Feature::Tell(&Feature::Moments::afterWinCounts);
  SaveManager::SaveGame();
  ++*DecorSceneController::LEVEL_COMPLETED_THIS_SESSION;
}

// --- The level is won

Routine<> LevelRule::YouWin() {
  CountWin();  // for developers, who leave out the rest
  LevelEndScreen::HideLevel();
  if (FieldEvents* events = FieldAssistant::main->events; events && events->StartAnimateIAPChest())
    co_await Seconds(0.05f);
  const LevelType levelType = LevelData::Instance()->CurrentLevelType;
  LevelEndScreen::ShowResult(levelType == LevelType::LevelOfTheDay);
  Project::onLevelComplete();
  Project::onLevelEnd();
  Project::ClearDelegates();
  LevelEndScreen::ShowEarned({}, 0);
  if (levelType == LevelType::Normal) co_await ShowNormalWin();
  LevelEndScreen::InviteToGoOn();
}

// Features show theirs one after the other. An error in one doesn't keep the player here.
Routine<> LevelRule::ShowNormalWin() {
  constexpr int levelsWithoutAd = 20;
  if (givesCoins)
    LevelEndScreen::ShowEarned(Constants::MONEY, SessionInfo::current->bonusCoins);
  else
    LevelEndScreen::ShowEarned(Constants::GEM, defaultBonusGem);
  if (givesCoins && SaveManager::publicData().currentLevelPlayed > levelsWithoutAd &&
      WrapperClass::IsAdReady(AdsID::Neutral, AdsTarget::LevelCompleteBonus))
    LevelEndScreen::OfferDoubling();
  for (const auto show : Feature::WinShows()) co_await RunApart(show());
}

// --- The moves are out

// The player may get more moves before giving up; only then the level goes on.
Routine<> LevelRule::YouLose() {
  const int movesBefore = SessionInfo::current->GetMovesCount();
  LevelEndScreen::PlayOverMusic("level_failed");
  co_await NextFrame();
  co_await Until(&CPanel::AtRest);
  if (const Ref<SessionAssistant> screen = SessionAssistant::main.Get()) {
    co_await LevelEndScreen::ShowMissing();
    if (!TestingManager::TESTING_BUILD()) CheckProgressLoseInfo();
    co_await NextFrame();
    co_await While([screen] { return screen->ProgressLoseWindow && screen->ProgressLoseWindow->IsShowing; });
    co_await Until(&CPanel::AtRest);
    screen->Lose();
    co_await While([screen] { return screen->windowFailed && screen->windowFailed->isShowing; });
    // Also while a film covers it.
    co_await While([] { return World::Find<WFreeMoves>() != nullptr; });
  }
  if (SessionInfo::current->GetMovesCount() > movesBefore) co_yield PlayingMode::Gravity;

  Feature::Tell(&Feature::Moments::onLevelLost);
  Project::onLevelFailed();
  Project::onLevelEnd();
  Project::ClearDelegates();
  SessionInfo::RemoveSavedSession();
  if (TestingManager::TESTING_BUILD()) TestingManager::NoteAttempt(false);
}

// Warns players who lose what they did for an event.
void LevelRule::CheckProgressLoseInfo() {
  if (LevelData::Instance()->IsNormal() && Feature::Any(&Feature::Moments::isLostWithLevel))
    SessionAssistant::main->ShowTournamentOnLoseInfo();
}

std::string LevelRule::GetGoalLeft() const {
  std::string left;
  if (const FieldAssistant* field = FieldAssistant::main; field && field->uiTargetPanel)
    for (const TargetCounter* counter : field->uiTargetPanel->counters)
      left += (counter->complete || !counter->counter ? "0" : counter->counter->text) + "|";
  return left;
}
