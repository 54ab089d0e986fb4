#pragma once

#include <string>
#include <utility>
#include <vector>

#include "board/Status.h"

// What players do for prizes, without its windows.
struct Winner {
  // The next level of this run, with what was counted in it.
  static void Play(const std::vector<std::pair<Status, int>>& counts);
  // A level in which races counted five hundred of everything.
  static void Win();
  // Gives the cloud's answer: 200, or why not.
  static int Join(const std::string& race);
  // For the contest that is shown: cosy enough for all of its prizes.
  static void HandInDesign();
};
