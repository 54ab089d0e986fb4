#include "social/teams/WTeamIntro.h"

#include "engine/Classes.h"
#include "foundation/SaveManager.h"

static const Registered<WTeamIntro> registered;

void WTeamIntro::OnWindowClosed() {
  bool& isNew = SaveManager::playerData().privateData.firstTimeUnlockTeam;
  if (!std::exchange(isNew, false)) return;
  SaveManager::SaveGame();
}
