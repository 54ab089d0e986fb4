#include "vaza/rooms/ClientRoomDataRow.h"

#include "engine/Fields.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "foundation/Utilities.h"

void ClientRoomDataRow::Describe(Fields& f) {
  f("_ClientSprite", ClientSprite)("_ClientName", ClientName)("_RoomIdx", RoomIdx)("_Room", Room)("_Desc", Desc);
  f("_Requirement", Requirement)("_RequirementRoom", RequirementRoom)("_RequirementVersion", RequirementVersion);
  f("_RequirementVersionIOS", RequirementVersionIOS)("_RequirementVersionHuawei", RequirementVersionHuawei);
  f("_RoomType", RoomType);
}

std::string ClientRoomDataRow::ShownName() const {
  return outside->translate(Utilities::ToLower(Room), Utilities::ToSentenceCase(Utilities::Replace(Room, "_", " ")));
}

std::string ClientRoomDataRow::ReportName() const {
  return Utilities::ToLower(Utilities::Replace(ClientName, " ", "_") + "_" + Room);
}
