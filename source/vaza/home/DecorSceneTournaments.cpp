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

RunState<std::set<std::string>> DecorSceneController::alreadyShowTournamentsWindow;

namespace {

using Home = DecorSceneController;

int LevelsWon() { return SaveManager::playerData().publicData.currentLevelPlayed; }
bool IsMini(const TournamentData& tournament) { return tournament.id.find("mini_tournament") != std::string::npos; }

// Small ones are for beginners, too.
bool IsUnlocked(const TournamentData& tournament) { return LevelsWon() >= (IsMini(tournament) ? 2 : 19); }

bool CanJoin(const TournamentData& tournament) {
  return !tournament.IsMaxParticipantExceeded && (tournament.IsTournamentInCountdown || tournament.IsTournamentOnGoing);
}

void Open(const char* window, const std::string& id) {
  if (Templates::Find(std::string("Windows/") + window)) Core::Instance()->windowManager->ShowWindow(window, id);
}

// When its turn comes; once in a run.
void QueueWindow(const TournamentData& tournament) {
  if (!Utilities::IsCurrentVersionEnough(tournament.androidVersion)) return;
  Home::popUpActionList->emplace_back(Core::Instance(), [id = tournament.id] {
    if (Home::alreadyShowTournamentsWindow->insert(id).second) Open("Decor/WTournament", id);
  });
}

void QueueLeagueHelp(const TournamentData& tournament) {
  Home::popUpActionList->emplace_back(Core::Instance(), [id = tournament.id] {
    bool& isNew = SaveManager::playerData().privateData.firstTimeUnlockTournament;
    isNew = false;
    SaveManager::SaveGame();
    BackendManager::UpdatePlayerData({&isNew});
    Open("Decor/WLeagueHelp", id);
  });
}

}  // namespace

void DecorSceneController::FollowTournaments() {
  if (Settings::Get().targetPlatform == TargetPlatform::Amazon || !outside->isServerTimeKnown() ||
      !*BackendManager::IsInitialized || outside->userId().empty())
    return;
  TournamentManager& tournaments = *Core::Instance()->tournamentManager;
  tournaments.NewTournamentCountdownStarted.Add(this, &DecorSceneController::CheckIfNeedToShowTournamentButton);
  tournaments.TournamentUserDataFetched.Add(this, &DecorSceneController::CheckIfNeedToShowTournamentButton);
  tournaments.MyTournamentDataChanged.Add(this, &DecorSceneController::OnMyTournamentDataChanged);
  const bool hasAccount = !SaveManager::playerData().publicData.socialId.empty();
  for (const TournamentData& tournament : tournaments.GetAllTournamentData()) {
    if (!IsUnlocked(tournament)) continue;
    if (hasAccount || !tournament.requiredFBLogin)
      tournaments.LoadMyProgress(tournament.id, {this, &DecorSceneController::CheckTournament});
    else if (CanJoin(tournament) && !IsMini(tournament))
      UpdateTournamentButton(tournament);
  }
}

// What there is to tell when the player comes home.
void DecorSceneController::CheckTournament(const TournamentData& tournament) {
  TournamentManager& tournaments = *Core::Instance()->tournamentManager;
  const bool isCalm = Setup::Number("home.popups") == 1;
  if (!tournament.hasRoom) {
    if (!CanJoin(tournament)) return;
    UpdateTournamentButton(tournament);
    if (IsMini(tournament)) return;
    if (SaveManager::playerData().privateData.firstTimeUnlockTournament && LevelsWon() >= 29)
      QueueLeagueHelp(tournament);
    if (!isCalm) QueueWindow(tournament);
  } else if (!tournament.hasClaimed && tournament.rank != -1) {
    alreadyShowTournamentsWindow->erase(tournament.id);
    QueueWindow(tournament);
  } else if (!tournament.hasClaimed) {
    UpdateTournamentButton(tournament);
    const int before = std::exchange(tournaments.prevRank, tournament.place);
    const bool hasMoved = before != -1 && before != tournament.place;
    if (hasMoved && !isCalm && SaveManager::playerData().privateData.showTournamentPopUp) QueueWindow(tournament);
  }
}

void DecorSceneController::CheckIfNeedToShowTournamentButton(const TournamentData& tournament) {
  const bool isPlaying = tournament.hasRoom && !tournament.hasClaimed;
  if (isPlaying ? tournament.IsTournamentEnded || tournament.numOfRoomParticipants > 0 : CanJoin(tournament))
    UpdateTournamentButton(tournament);
}

// One for each. Without its template there are none yet.
void DecorSceneController::UpdateTournamentButton(const TournamentData& tournament) {
  if (!Templates::Find("DecorScene/Tournament Button") || rightPanel->object->Find(tournament.id)) return;
  Templates::Make("DecorScene/Tournament Button", rightPanel->object)->name = tournament.id;
}

// The result is there.
void DecorSceneController::OnMyTournamentDataChanged(const TournamentData& tournament) {
  CheckIfNeedToShowTournamentButton(tournament);
  if (tournament.rank == -1 || tournament.hasClaimed) return;
  if (alreadyShowTournamentComplete.insert(tournament.id).second)
    tournamentWindowCor = StartRoutine(ShowTournamentWindow(tournament));
}

// As soon as nothing else shows.
Routine<> DecorSceneController::ShowTournamentWindow(TournamentData tournament) {
  const Core& core = *Core::Instance();
  co_await While([&core] { return core.dialogueManager->IsShowing(); });
  co_await While([&core] { return core.windowManager->CurrentActiveWindow() != nullptr; });
  if (Utilities::IsCurrentVersionEnough(tournament.androidVersion)) Open("Decor/WTournament", tournament.id);
}
