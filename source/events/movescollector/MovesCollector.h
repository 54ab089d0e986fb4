#pragma once

#include <string>
#include <vector>

#include "engine/DateTime.h"
#include "engine/RunState.h"
#include "foundation/RegularData.h"

// On Fridays the moves that are left when a level is won fill a basket. It gives something at each target.
class MovesCollector {
 public:
  static constexpr int UNLOCK_LEVEL = 30;

  struct Target {
    int moves = 0;
    std::vector<RegularData> rewards;
  };

  static MovesCollector& Instance() { return OneARun<MovesCollector>(); }

  // It is Friday, for whoever has this version of the game.
  bool IsAnyEventAvailable() const;
  // The player takes part.
  bool IsOpen() const;
  static DateTime GetEndDate();

  // As they are now: coins and gems grow with the rooms that are complete, and in a season coupons come on top.
  std::vector<Target> Targets() const;
  int LastTarget() const;
  // Of this Friday.
  int currentMovesCount() const;
  bool IsComplete() const { return currentMovesCount() >= LastTarget(); }
  bool IsClaimed(std::size_t target) const;
  bool IsAllClaimed() const;

  void AddMovesCount(int moves);
  // What the last win added, until the basket has shown it.
  int movesLeft = 0;

  // A target was reached and not claimed yet.
  bool ShouldShowWindow() const;
  // The window has something to tell.
  bool CanPopUpWindow() const { return IsOpen() && !IsComplete() && !IsAllClaimed(); }
  // Once its Friday is over: whoever wasn't shown the basket has earned it all the same.
  void PayLeft();
  void Claim(std::size_t target, const std::vector<RegularData>& rewards);

  // A new Friday begins with an empty basket.
  void CheckResetCondition();

 private:
  std::vector<Target> TargetsOf(DateTime day) const;
};
