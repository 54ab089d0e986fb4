#pragma once

#include <vector>

#include "engine/RunState.h"

// How long the lists of the player's record have to be. A feature that loads a table tells here what
// stands in it; the next repair of the record then makes room.
struct RecordShape {
  struct Room {
    // For each category of furniture, whether it comes with a first variant.
    std::vector<bool> hasFirstVariant;
    int prestigeRewards = 0;
  };

  std::vector<Room> rooms;
  std::vector<int> freeItemCategories;
  int dialogues = 0;
  int calendarDays = 0;
};

inline RunState<RecordShape> recordShape;
