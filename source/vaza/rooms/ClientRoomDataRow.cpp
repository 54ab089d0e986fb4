#include "vaza/rooms/ClientRoomDataRow.h"

#include "engine/Fields.h"

void ClientRoomDataRow::Describe(Fields& f) {
  f("_ClientSprite", ClientSprite)("_ClientName", ClientName)("_RoomIdx", RoomIdx)("_Room", Room)("_Desc", Desc);
  f("_Requirement", Requirement)("_RequirementRoom", RequirementRoom)("_RequirementVersion", RequirementVersion);
  f("_RequirementVersionIOS", RequirementVersionIOS)("_RequirementVersionHuawei", RequirementVersionHuawei);
  f("_RoomType", RoomType);
}
