#pragma once

#include <string>

#include "engine/OrderedMap.h"

struct PlayerData;
struct PlayerParts;

// Where a record's player has joined in. Races and contests lie in the cloud, which pays for them whichever device's
// game goes on: that one has to know of them.
class Entries {
 public:
  static Entries Of(const PlayerData& player);
  static Entries Of(const PlayerParts& copy);
  void AddTo(PlayerData& player) const;

 private:
  std::string smallRace;
  OrderedMap<std::string, int> races;
  std::string contest;  // in which there is a design, or none
};
