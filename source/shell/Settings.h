#pragma once

#include <string>

#include "engine/RunState.h"

// Switches of this run, read all over the game: what the build is, and what testers turn on. What the person at the
// machine sets is in Setup, what the player chooses in PlayerData.
struct Settings {
  std::string targetPlatform = "GooglePlay";
  bool enableFreeDecor = true;
  bool cheatActivate = false;
  bool unlockAllFeatures = false;
  bool showTutorials = true;
  bool forceSpender = false;
  bool enableAnalytics = false;  // custom reports, which testers switch by hand
  bool testIapAndAds = false;
  bool extensionFontLoaded = false;
  bool forceClearFreeDecorDownloadList = false;

  static Settings& Get() { return *settings; }
  // Somebody develops: the setting "developer".
  static bool isDebugBuild();
  // Somebody develops or tests: what they do isn't counted among players, and they see what is still tried out.
  static bool IsForTesting() { return isDebugBuild() || Get().cheatActivate; }

 private:
  static RunState<Settings> settings;
};

struct TargetPlatform {
  static constexpr const char* GooglePlay = "GooglePlay";
  static constexpr const char* Amazon = "Amazon";
};
