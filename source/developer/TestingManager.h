#pragma once

#include <string>

#include "engine/RunState.h"

class Fields;

// Designers play levels one after another, without a home between them: each attempt is noted in a file. Only a
// tester with the name in the setting "tester.levels" plays so.
class TestingManager {
 public:
  static bool TESTING_BUILD();
  // The pause button opened the window before a level.
  static inline RunState<bool> pausing;

  struct LevelTestingData {
    int moveLeft = 0;
    std::string goalLeft;  // "0|12|"
    int boosterCreated = 0;
    bool complete = false;

    void Describe(Fields& f);
  };
  static void UpdateTestingData(int level, const LevelTestingData& attempt);
  // The running level has ended.
  static void NoteAttempt(bool isWon);
  // With neither bonus nor reward: the next level can be chosen at once.
  static void WinLevel();
  // Writes all attempts as a table into the player's folder.
  static void SaveTestingData();
};
