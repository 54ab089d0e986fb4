/*
 * Clears the first-time flag when the intro closes, and saves only if it was set.
 */
#include "social/teams/WTeamIntro.h"

#include "engine/Classes.h"
#include "foundation/SaveManager.h"

template struct Registered<WTeamIntro>;

void WTeamIntro::OnWindowClosed() {
  bool& isNew = SaveManager::privateData().firstTimeUnlockTeam;
  if (!std::exchange(isNew, false)) return;
  SaveManager::SaveGame();
}
