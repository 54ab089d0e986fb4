// How the home follows the player's tournaments: a button for each, and its window when there is news.

#include <utility>

#include "backend/cloud/BackendManager.h"
#include "engine/SceneObject.h"
#include "engine/Setup.h"
#include "engine/Templates.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "foundation/Utilities.h"
#include "shell/Core.h"
#include "shell/PanelController.h"
#include "shell/Settings.h"
#include "shell/windows/WindowManager.h"
#include "social/TournamentManager.h"
#include "vaza/dialogues/DialogueManager.h"
#include "vaza/home/DecorSceneController.h"

// Ids whose queued window has already opened in this run. Erasing an id lets its window come once
// more, which CheckTournament does for a result and ShowNewPlace after points were earned.
RunState<std::set<std::string>> DecorSceneController::alreadyShowTournamentsWindow;

namespace {

using Home = DecorSceneController;

int LevelsWon() { return SaveManager::playerData().publicData.currentLevelPlayed; }

// Small ones are for beginners, too.
bool IsShown(const TournamentSetting& tournament) {
  return LevelsWon() >= (tournament.IsMini() ? TournamentManager::LEVEL_TO_SHOW_MINI_TOURNAMENT
                                             : TournamentManager::LEVEL_TO_SHOW_REG_TOURNAMENT);
}

// A full tournament can't be joined, and neither can one that is neither counting down nor
// running.
bool CanJoin(const TournamentData& tournament) {
  return !tournament.IsMaxParticipantExceeded() &&
         (tournament.IsTournamentInCountdown() || tournament.IsTournamentOnGoing());
}

void Open(const char* window, const std::string& id) {
  // Without the window's template nothing opens and nothing is reported, so callers needn't check
  // for it.
  if (Templates::Find(std::string("Windows/") + window)) Core::Instance()->windowManager->ShowWindow(window, id);
}

// When its turn comes; once in a run.
void QueueWindow(const TournamentSetting& tournament) {
  // The version is checked when queueing, but the id is looked up when the entry's turn comes. Two
  // entries for one tournament therefore open a single window.
  if (!Utilities::IsCurrentVersionEnough(tournament.androidVersion)) return;
  // The entry keeps its own copy of the id, since it may run long after the caller's reference has
  // gone.
  Home::popUpActionList->emplace_back(Core::Instance(), [id = tournament.id] {
    if (Home::alreadyShowTournamentsWindow->insert(id).second) Open("Decor/WTournament", id);
  });
}

void QueueLeagueHelp(const TournamentSetting& tournament) {
  Home::popUpActionList->emplace_back(Core::Instance(), [id = tournament.id] {
    // This refers to the field in the player's data itself, as its address is handed to
    // UpdatePlayerData below. It is cleared when the help's turn comes, not when it is queued, so
    // help that never got its turn is queued again on a later check.
    bool& isNew = SaveManager::playerData().privateData.firstTimeUnlockTournament;
    isNew = false;
    SaveManager::SaveGame();
    BackendManager::UpdatePlayerData({&isNew});
    Open("Decor/WLeagueHelp", id);
  });
}

}  // namespace

void DecorSceneController::FollowTournaments() {
  // Returning here also skips the subscriptions below, so none of the handlers is connected by
  // this call.
  if (Settings::Get().targetPlatform == TargetPlatform::Amazon || !outside->isServerTimeKnown() ||
      !*BackendManager::IsInitialized || outside->userId().empty())
    return;
  TournamentManager& tournaments = *Core::Instance()->tournamentManager;
  tournaments.NewTournamentCountdownStarted.Add(this, &DecorSceneController::CheckIfNeedToShowTournamentButton);
  tournaments.TournamentUserDataFetched.Add(this, &DecorSceneController::CheckIfNeedToShowTournamentButton);
  tournaments.MyTournamentDataChanged.Add(this, &DecorSceneController::OnMyTournamentDataChanged);
  const bool hasAccount = !SaveManager::playerData().publicData.socialId.empty();
  for (const auto& tournament : tournaments.GetAllTournamentData()) {
    if (!IsShown(tournament->settings)) continue;
    // With an account, or where login is required, the player's progress is loaded first and
    // CheckTournament decides in the callback. Otherwise there is no progress to ask for, and a
    // regular tournament that can be joined gets its button directly; a mini one gets nothing.
    if (hasAccount || !tournament->settings.requiredFBLogin)
      tournament->LoadMyProgressInThisTournament(true, {this, [this, tournament] { CheckTournament(*tournament); }});
    else if (CanJoin(*tournament) && !tournament->settings.IsMini())
      UpdateTournamentButton(*tournament);
  }
}

// What there is to tell when the player comes home.
void DecorSceneController::CheckTournament(const TournamentData& tournament) {
  // In calm mode the invitation to join and a mere change of place queue no window. Results, the
  // league help and news after earned points still do.
  const bool isCalm = Setup::Number("home.popups") == 1;
  const TournamentSetting& settings = tournament.settings;
  // Three cases follow: the player has no room in it yet, a result waits to be claimed, or it
  // still runs without a final rank. One already claimed falls through all of them.
  if (!tournament.HasRoom()) {
    if (!CanJoin(tournament)) return;
    UpdateTournamentButton(tournament);
    if (settings.IsMini()) return;
    // The help is queued before the tournament's own window, so it is also shown before it.
    if (SaveManager::playerData().privateData.firstTimeUnlockTournament &&
        LevelsWon() >= TournamentManager::LEVEL_TO_UNLOCK_REG_TOURNAMENT)
      QueueLeagueHelp(settings);
    if (!isCalm) QueueWindow(settings);
  } else if (!tournament.HasClaimed() && tournament.Rank() != -1) {
    // The window may have opened earlier in this run while the tournament was going on. Forgetting
    // that lets the result through.
    alreadyShowTournamentsWindow->erase(settings.id);
    QueueWindow(settings);
  } else if (!tournament.HasClaimed()) {
    UpdateTournamentButton(tournament);
    ShowNewPlace(tournament, isCalm);
  }
}

// The window itself shows how the player's row moves there, from the place that was seen last. After points were earned
// it comes in any case.
void DecorSceneController::ShowNewPlace(const TournamentData& tournament, bool isCalm) {
  TournamentManager& tournaments = *Core::Instance()->tournamentManager;
  const std::string& id = tournament.settings.id;
  const int before = tournaments.PrevRank(id);
  // -1 means that no place has been remembered. The present one becomes the starting point, and
  // there is no news to tell yet.
  if (before == -1) return tournaments.SetPrevRank(id, tournament.Place());
  // Returning here leaves the id in gonnaShowTournamentId, so the earned points still count at a
  // later check.
  if (before == tournament.Place() || !SaveManager::playerData().privateData.showTournamentPopUp) return;
  // std::erase returns how many entries it removed, so this both asks for the id and uses it up.
  // Going from place 12 to 9 with points queues the window even in calm mode; without points it
  // does so only outside that mode.
  const bool hasPoints = std::erase(tournaments.gonnaShowTournamentId, id) > 0;
  if (hasPoints) alreadyShowTournamentsWindow->erase(id);
  if (hasPoints || !isCalm) QueueWindow(tournament.settings);
}

void DecorSceneController::CheckIfNeedToShowTournamentButton(const TournamentData& tournament) {
  const bool isPlaying = tournament.HasRoom() && !tournament.HasClaimed();
  // For somebody who takes part, the button waits until there is a ranking to show or the
  // tournament has ended. For others it depends on whether they can still join.
  if (isPlaying ? tournament.IsTournamentEnded() || !tournament.ranking.empty() : CanJoin(tournament))
    UpdateTournamentButton(tournament);
}

// One for each. Without its template there are none yet.
void DecorSceneController::UpdateTournamentButton(const TournamentData& tournament) {
  // The button's object is named after the tournament, and that name is how a second call finds
  // the existing one and adds no other.
  const std::string& id = tournament.settings.id;
  if (!Templates::Find("DecorScene/Tournament Button") || rightPanel->object->Find(id)) return;
  Templates::Make("DecorScene/Tournament Button", rightPanel->object)->name = id;
}

// The result is there.
void DecorSceneController::OnMyTournamentDataChanged(const TournamentData& tournament) {
  // The button is brought up to date even when there is no result yet.
  CheckIfNeedToShowTournamentButton(tournament);
  if (tournament.Rank() == -1 || tournament.HasClaimed()) return;
  // The id is inserted last, after the version check, so a version that is too old doesn't use up
  // the one showing.
  if (Utilities::IsCurrentVersionEnough(tournament.settings.androidVersion) &&
      alreadyShowTournamentComplete.insert(tournament.settings.id).second)
    tournamentWindowCor = StartRoutine(ShowTournamentWindow(tournament.settings.id));
}

// As soon as nothing else shows.
Routine<> DecorSceneController::ShowTournamentWindow(std::string id) {
  // The id comes by value because the routine outlives the event that started it.
  const Core& core = *Core::Instance();
  co_await While([&core] { return core.dialogueManager->IsShowing(); });
  co_await While([&core] { return core.windowManager->CurrentActiveWindow() != nullptr; });
  // This goes straight to Open and doesn't wait its turn in popUpActionList.
  Open("Decor/WTournament", id);
}
