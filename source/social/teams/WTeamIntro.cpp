#include "social/teams/WTeamIntro.h"

#include "backend/cloud/BackendManager.h"
#include "engine/Classes.h"
#include "foundation/SaveManager.h"

template struct Registered<WTeamIntro>;

void WTeamIntro::OnWindowClosed() {
  bool& isNew = SaveManager::playerData().privateData.firstTimeUnlockTeam;
  if (!std::exchange(isNew, false)) return;
  SaveManager::SaveGame();
  BackendManager::UpdatePlayerData({&isNew});
}
