/*
 * Maps the table's columns to the fields of a room and works out what depends on more than the
 * row: its name in the player's language, its name in reports, whether its requirements are met
 * and whether the game is new enough.
 */
#include "vaza/rooms/ClientRoomDataRow.h"

#include "engine/Device.h"
#include "engine/Fields.h"
#include "engine/Log.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "foundation/Requirements.h"
#include "foundation/Utilities.h"
#include "shell/Settings.h"
#include "shell/windows/WUpdateApp.h"
#include "shell/windows/WindowManager.h"

void ClientRoomDataRow::Describe(Fields& f) {
  f("_ClientSprite", ClientSprite)("_ClientName", ClientName)("_RoomIdx", RoomIdx)("_Room", Room)("_Desc", Desc);
  f("_Requirement", Requirement)("_RequirementRoom", RequirementRoom)("_RequirementVersion", RequirementVersion);
  f("_RequirementVersionIOS", RequirementVersionIOS)("_RequirementVersionHuawei", RequirementVersionHuawei);
  f("_RoomType", RoomType);
}

std::string ClientRoomDataRow::ShownName() const {
  // "LIVING_ROOM" is looked up as "living_room"; the name with blanks for underscores is the
  // fallback for a missing translation.
  return outside->translate(Utilities::ToLower(Room), Utilities::ToSentenceCase(Utilities::Replace(Room, "_", " ")));
}

std::string ClientRoomDataRow::ReportName() const {
  return Utilities::ToLower(Utilities::Replace(ClientName, " ", "_") + "_" + Room);
}

bool ClientRoomDataRow::IsRequirementMet() const { return Utilities::CheckRequirements(RequirementRoom, Requirement); }

bool ClientRoomDataRow::CheckGameVersion() const {
  const bool isGooglePlay = Settings::Get().targetPlatform == TargetPlatform::GooglePlay;
  // Any platform but Google Play is measured by the Huawei version.
  const std::string& least = isGooglePlay ? RequirementVersion : RequirementVersionHuawei;
  if (!WUpdateApp::IsNewer(least)) return true;
  Log::Debug("Current:" + Device::Version() + ";requirementVersion:" + least);
  // A failed check opens the window by itself, so call this when the player asks for a room, not
  // just to find out.
  Windows().ShowWindow(
      "AllScene/WUpdateApp",
      WUpdateAppData{outside->translate("update_version_decor", "Please update the game to download the new decor!")});
  return false;
}
