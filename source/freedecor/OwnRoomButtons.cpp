// What the home screen offers for the player's own room.

#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "freedecor/FreeDecorData.h"
#include "freedecor/FreeDecorSceneController.h"
#include "services/WrapperClass.h"
#include "vaza/home/DecorSceneController.h"
#include "vaza/home/HomeButton.h"
#include "vaza/rooms/ClientRoomData.h"

namespace {

void GoToOwnRoom() {
  WrapperClass::LogEvent("Shortcut to ZurozAviv");
  // Room 0 is the player's own. It is entered as soon as the check reports back, whatever its
  // result.
  FreeDecorData::Instance()->CheckFreeDecorClientData(0, [](bool) { FreeDecorData::EnterRoom(0); });
}

bool IsInFreeDecorRoom() { return SaveManager::privateData().isFreeDecorRoom; }

bool IsOwnRoomOpen() {
  const ClientRoomDataRow* row = ClientRoomData::Instance().FindFreeDecor(0);
  // Three things are needed: a row for room 0, at least one entry in freeDecorDownloadIdDict and a
  // met requirement. The row is tested first, as it may be null.
  return row && !SaveManager::playerData().freeDecorDownloadIdDict.empty() && row->IsRequirementMet();
}

// The button is built at static initialisation, so its text and conditions are functions that are
// asked later, when translations and save data can be read. It is wanted only outside free decor
// rooms, and the next one only inside, so they never show together.
const HomeButton myRoom({.name = "My Room",
                         .place = HomeButton::Below,
                         .order = 40,
                         .icon = "furniture",
                         .isWanted = [] { return !IsInFreeDecorRoom() && IsOwnRoomOpen(); },
                         .tap = &GoToOwnRoom,
                         .label = [] { return HomeButton::Label(outside->translate("my_room", "My room")); }});

// The room is tested first, so the scene is looked up only when the player is in such a room.
const HomeButton furniture(
    {.name = "Furniture",
     .place = HomeButton::BesidePlay,
     .order = 10,
     .icon = "furniture",
     .isWanted =
         [] { return IsInFreeDecorRoom() && DecorSceneController::Find()->freeDecorSceneController->CanEdit(); },
     .tap = [] { DecorSceneController::Find()->freeDecorSceneController->OnButtonClick("shop_inventory"); },
     .label = [] { return HomeButton::Label(outside->translate("furniture", "Furniture")); }});

}  // namespace
