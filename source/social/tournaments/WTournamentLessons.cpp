// What players learn in the window of their first tournaments.

#include "engine/Rectangle.h"
#include "engine/SceneObject.h"
#include "engine/Tween.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WindowManager.h"
#include "social/tournaments/TournamentManager.h"
#include "social/tournaments/WTournament.h"
#include "vaza/home/HomePopUp.h"

bool WTournament::IsFirstTime() const {
  const PlayerData& player = SaveManager::playerData();
  return !player.privateData.hasSeenWTournamentTutorial && player.publicData.tournamentParticipated.empty() &&
         tournament->myTournamentData->progress < tournament->settings.progressRequiredToJoin;
}

// Levels open the race: a hand points at what is missing, then at the way out to them.
Routine<> WTournament::ShowWay() {
  hasShownWay = true;
  bool& hasSeen = SaveManager::privateData().hasSeenWTournamentTutorial;
  hasSeen = true;
  SaveManager::SaveGame();

  WindowManager* windows = &Windows();
  co_await RealSeconds(0.5f);
  windows->ShowInfo({.title = outside->translate("tournament", "Tournament"),
                     .message = outside->translate("tournament_countdown_text", "Join, race and win special prizes!")});
  HomePopUp::Read();  // counts it
  co_await While([windows] { return windows->IsWindowCurrentlyActive("WInfo"); });

  constexpr float swing = 40;
  wayIn->SetActive(true);
  TweenAnchoredX(wayIn, wayIn->Rect()->anchoredPosition.x - swing, 0.5f).Loop(true).RealTime();
  co_await TweenAlpha(wayIn, 1, 0.25f).RealTime();
  co_await RealSeconds(1);
  co_await TweenAlpha(wayIn, 0, 0.25f).RealTime();
  wayIn->SetActive(false);
  wayOut->SetActive(true);
  TweenAnchoredY(wayOut, wayOut->Rect()->anchoredPosition.y + swing, 0.5f).Loop(true).RealTime();
  TweenAlpha(wayOut, 1, 0.25f).RealTime();
}

// Who races is seen by others, and learns once where to choose a face. What else opens now goes first, and after much
// else it waits for another visit.
void WTournament::ShowProfile() {
  PlayerData& player = SaveManager::playerData();
  constexpr int levels = 28, itsWindows = 2;
  const bool hasRaced = !player.privateData.miniTournamentJoined.empty();
  WindowManager* windows = &Windows();
  if (player.privateData.doneProfileTutorial || windows->CurrentActiveWindow() ||
      (!hasRaced && player.publicData.currentLevelPlayed <= levels) || !HomePopUp::HasRoom(itsWindows))
    return;
  windows->ShowWindow("AllScene/WSettings", {}, true,
                      {windows, [windows] {
                         windows->ShowWindow(
                             "Title/WChangeProfilePicture",
                             outside->translate("rivals_see_picture", "Your rivals see it. Choose a face!"));
                         SaveManager::privateData().doneProfileTutorial = true;
                         SaveManager::SaveGame();
                       }});
  HomePopUp::Read(itsWindows);
}
