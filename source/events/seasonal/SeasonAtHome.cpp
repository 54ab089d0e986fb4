// What home shows of the season: the counter of its coupons, and what comes up by itself.

#include "economy/currencies/GlobalPanelController.h"
#include "economy/currencies/SeasonalCurrencyManager.h"
#include "engine/SceneObject.h"
#include "engine/Templates.h"
#include "events/seasonal/SeasonalManager.h"
#include "events/seasonal/WSeasonalAnnouncement.h"
#include "foundation/Requirements.h"
#include "foundation/SaveManager.h"
#include "shell/Feature.h"
#include "vaza/home/DecorSceneController.h"
#include "vaza/home/HomePopUp.h"
#include "vaza/rooms/ClientRoomData.h"

namespace {

// --- Coupons

// The season may have come since the last visit, or comes late.
Routine<> ShowCoupons() {
  co_await Until([] { return Season().isActive(); });
  GlobalPanelController* panel = DecorSceneController::Find()->seasonalCurrencyPanel;
  panel->object->SetActive(true);
  Coupons().SetPanel(panel, true, true);
}

void OnHomeVisit() {
  Season().FetchIfChanged();
  if (DecorSceneController* home = DecorSceneController::Find()) home->StartRoutine(ShowCoupons());
}
const Feature seasonFeature("season",
                            {.onHomeVisit = &OnHomeVisit, .onRecordReplaced = [] { Season().OnRecordReplaced(); }});

// --- What comes up by itself

void ShowRoom() {
  const PlayerData& player = SaveManager::playerData();
  const int room = player.publicData.currentRoom;
  const ClientRoomDataRow* row = ClientRoomData::Instance().Find(room);
  if (row && ClientRoomData::Instance().isSeasonalRoom() &&
      player.privateData.lastEnterSeasonDecorRoom != static_cast<int>(Season().currentSeasonType) &&
      Utilities::CheckRequirements(room, row->Requirement))
    HomePopUp::Open("Decor/WSeasonalInfo");
}
const HomePopUp room("season's room", &ShowRoom, [] { return Season().isAnySeasonAvailable(); });

void Announce() {
  const PlayerData& player = SaveManager::playerData();
  if (player.privateData.isFreeDecorRoom && player.publicData.currentRoomFreeDecor > 0) return;  // a contest's room
  if (Templates::Find("Windows/Decor/WSeasonalAnnouncement")) WSeasonalAnnouncement::Show();
}
const HomePopUp announcement("season", &Announce, [] { return Season().shouldShowAnnouncement(); });

}  // namespace
