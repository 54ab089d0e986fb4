// What the season tells by itself at home.

#include "backend/cloud/BackendManager.h"
#include "engine/Templates.h"
#include "events/SeasonalManager.h"
#include "foundation/Requirements.h"
#include "foundation/SaveManager.h"
#include "shell/Core.h"
#include "vaza/home/HomePopUp.h"
#include "vaza/rooms/ClientRoomData.h"

namespace {

SeasonalManager& Season() { return *Core::Instance()->seasonalManager; }

void ShowRoom() {
  const PlayerData& player = SaveManager::playerData();
  const int room = player.publicData.currentRoom;
  const ClientRoomDataRow* row = ClientRoomData::Instance().Find(room);
  // The window keeps coming while `lastEnterSeasonDecorRoom` differs from the running season.
  // Nothing is noted here, so showing it doesn't stop it from coming again.
  if (row && ClientRoomData::Instance().isSeasonalRoom() && Season().isAnySeasonAvailable() &&
      player.privateData.lastEnterSeasonDecorRoom != static_cast<int>(Season().currentSeasonType) &&
      Utilities::CheckRequirements(room, row->Requirement))
    HomePopUp::Open("Decor/WSeasonalInfo");
}
const HomePopUp room("season's room", &ShowRoom);

void Announce() {
  // The template is looked for before any flag changes, so an announcement that can't be shown
  // isn't counted as shown.
  if (!Season().shouldShowAnnouncement() || !Templates::Find("Windows/Decor/WSeasonalAnnouncement")) return;
  bool& canTellOfEnd = SaveManager::playerData().privateData.canShowSeasonalEndedAnnouncement;
  // Writes straight into the save through the reference. It is true only for the first
  // announcement while time is left; `hasShowAnnouncement` must be read here before the next line
  // raises it, or this would never become true.
  canTellOfEnd = !Season().hasShowAnnouncement && Season().TimeLeft() > 0;
  Season().hasShowAnnouncement |= canTellOfEnd;
  SaveManager::SaveGame();
  BackendManager::UpdatePlayerData({&canTellOfEnd});
  HomePopUp::Open("Decor/WSeasonalAnnouncement");
}
const HomePopUp announcement("season", &Announce);

}  // namespace
