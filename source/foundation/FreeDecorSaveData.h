#pragma once

#include <string>

#include "engine/DateTime.h"

class Fields;

// A piece of free decoration that the player owns.
struct FreeDecorSaveData {
  std::string uniqueId;
  int categoryIdx = 0;
  int variantIdx = 0;
  std::string position = "0,0";
  int sortingOder = 0;  // higher stands in front
  std::string scale = "1,1";
  bool flip = false;
  int freeDecorRoom = 0;   // 0 is the player's own, others belong to contests
  bool hasPlaced = false;  // else it waits in the store room
  DateTime dateBought;

  void Describe(Fields& f);
};
