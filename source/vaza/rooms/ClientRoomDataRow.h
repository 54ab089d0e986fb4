#pragma once

#include <string>
#include <vector>

#include "engine/Event.h"

class Fields;

// What kinds of rooms there are.
struct RoomType {
  static constexpr const char* REGULAR = "Regular";
  static constexpr const char* SEASONAL = "Seasonal";
  static constexpr const char* FREE_DECOR = "FreeDecor";
  static constexpr const char* VOTING = "Voting";
};

// One room, and the client who lives in it.
struct ClientRoomDataRow {
  std::string ClientSprite;
  std::string ClientName;
  int RoomIdx = 0;   // -1 for one that is only announced
  std::string Room;  // "LIVING_ROOM"; also the key of its shown name
  std::string Desc;
  std::vector<std::string> Requirement;
  int RequirementRoom = 0;
  // The least version of the game, by store; empty for any.
  std::string RequirementVersion;
  std::string RequirementVersionIOS;
  std::string RequirementVersionHuawei;
  std::string RoomType = ::RoomType::REGULAR;

  // The download of the room's pictures: the room and how much is there, 0 to 1.
  Event<int, float> DecorDataBundleDownload;
  bool IsDownloadingDecorAsset = false;

  void ShowTooltipDownloadComplete() const;
  void ShowDownloadFailed() const;
  bool IsAnnounced() const { return RoomIdx == -1; }
  bool IsRequirementMet() const;
  // False when this game is too old for the room. Then the player was asked to update it.
  bool CheckGameVersion() const;

  // The name as players read it, and as reports have it: "odette_living_room".
  std::string ShownName() const;
  std::string ReportName() const;

  void Describe(Fields& f);
};
