// What the core knows of the kind of player.

#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "shell/Core.h"
#include "shell/Settings.h"
#include "vaza/ClientRoomDataRow.h"

bool Core::IsSpenderBaseOnStatus() const {
  const PlayerData& player = SaveManager::playerData();
  if (Settings::Get().cheatActivate) return Settings::Get().forceSpender;
  if (player.privateData.moneySpent > 0) return true;
  if (organicPlayer) return outside->now() < player.publicData.firstDayPlayed.AddDays(14);
  return player.publicData.roomUnlocked.size() < 2 || !player.publicData.roomUnlocked[1];
}
