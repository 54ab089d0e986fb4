#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/DateTime.h"
#include "engine/OrderedMap.h"

class Fields;

// The part of the player's record that other players may read.
struct PublicData {
  std::string playerName;
  int currentLevelPlayed = 0;  // levels won; the next one is this plus 1
  std::vector<bool> roomUnlocked;
  DateTime lastTimePlayed;
  int currentRoom = 0;
  std::string socialId;
  OrderedMap<std::string, int> tournamentParticipated;  // entries by tournament
  std::string country;
  int currentRoomFreeDecor = 0;
  bool hasUploadedFreeDecor = false;
  bool hasSubmitFreeDecorVoting = false;
  std::string teamId;
  std::string currentLeague;
  DateTime firstDayPlayed;
  std::shared_ptr<std::vector<int>> tournamentWinningCounts;  // in a new record the list of PrivateData itself
  std::string profileFaceName;

  void Describe(Fields& f);
};
