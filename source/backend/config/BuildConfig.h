#pragma once

#include <string>

class Fields;

// What this build is, read from "Details.txt".
struct BuildConfig {
  enum class LevelType { Normal, WeeklyEvent, LevelOfTheDay };

  int levelCount = 500;
  std::string targetPlatform = "GooglePlay";
  LevelType type = LevelType::Normal;
  int tournamentLevelLimit = 300;
  std::string commitID = "000000";

  void Describe(Fields& f);
};
