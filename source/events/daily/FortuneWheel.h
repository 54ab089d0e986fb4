#pragma once

#include <string>
#include <utility>
#include <vector>

#include "engine/Vector2.h"
#include "foundation/RegularData.h"

// The wheel with the day's eight prizes. A film buys a spin, after which the wheel rests; each spin also
// fills a box, which holds a few gems. FortuneWheelController shows all that.
class FortuneWheel {
 public:
  static constexpr int levelToUnlock = 15;
  static constexpr int SPIN_COOLDOWN = 10;  // minutes
  static constexpr int BOX_TARGET = 5;      // spins

  static FortuneWheel& Instance();

  // --- The prizes, in the order of the slots
  const std::vector<std::string>& Rewards() const { return currentRewards; }
  // For a new day, and for another player's record.
  void GenerateNewRewards();
  // Draws the slot that wins.
  static int RandomSpinReward();
  // With the day's set as it is saved.
  void OnLanguageChanged(std::vector<std::string> rewards) { currentRewards = std::move(rewards); }

  // --- Spins. The wheel rests by the device's clock.
  // The prize is noted before the wheel turns: who leaves meanwhile gets it at the next visit home.
  static void NotePrize(const std::string& reward);
  // Gives it, and the spin is over.
  void OnSpinComplete(Vector2 place = {});
  double GetNextSpinTime() const;  // in seconds
  bool WheelCooldownIsOver() const { return GetNextSpinTime() <= 0; }
  bool WheelIsReady() const { return hasWatchedAds && WheelCooldownIsOver(); }
  // From the film until its spin has ended. Not saved.
  bool hasWatchedAds = false;

  // --- The box
  bool BoxCanClaim() const { return CurrentClaimCount() >= BOX_TARGET; }
  int CurrentClaimCount() const;
  static std::vector<RegularData> RandomBoxReward();
  void ClaimWheelBox();

  // Opens its window.
  void ShowSpinWheel();

 private:
  void TakeTodaysRewards();

  std::vector<std::string> currentRewards;
};
