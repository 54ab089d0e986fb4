#pragma once

#include "engine/DateTime.h"

class Fields;

// Names a cooldown. None has a name of its own, so every id is a plain number.
enum class CooldownID : int {};

// A waiting period of the player.
struct CooldownData {
  CooldownID id{};
  DateTime startDate;
  float duration = 0;  // minutes, or one of CooldownManager's calendar lengths

  void Describe(Fields& f);
};
