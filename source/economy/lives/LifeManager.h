#pragma once

#include <string>

#include "engine/Event.h"

// Lives: a level costs one, lost ones come back with time, and for some periods they are endless.
class LifeManager {
 public:
  static constexpr int maximum = 5;
  static constexpr int secondsPerLife = 30 * 60;

  static LifeManager& Instance();

  int CurrentLives() const;
  // Up to the maximum; the clock of the next life goes on from where it stands.
  void AddLives(int count);
  void ForceChangeLife(int count);
  // Nothing while lives are endless.
  void ReducesLives(int count);
  // False when no life is left for a level; the player is told so.
  bool CanPlay() const;
  // Seconds until the next life; 0 when all are there.
  double SecondsToNextLife() const;
  // Gives the lives whose time has come.
  void Refill();

  void AddInfiniteLife(double minutes);
  bool IsInfiniteLife() const { return GetInfiniteLiveTimeLeft() > 0; }
  double GetInfiniteLiveTimeLeft() const;
  std::string GetInfiniteLifeDurationText(int minutes) const;

  Event<> changed;

 private:
  void Change(int lives);
};
