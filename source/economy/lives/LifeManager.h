#pragma once

#include <string>

#include "engine/Component.h"
#include "engine/Event.h"

// Lives: a level costs one, lost ones come back with time, and for some periods they are endless. Their
// only count is the one in the player's record. The wait for the next life counts from the record's
// clock, which only a refill moves on.
class LifeManager final : public Component {
 public:
  static constexpr int MaxLives = 5;
  static constexpr int LifeCooldown = 30 * 60;  // seconds until a life is back

  static LifeManager& Instance();
  void OnCreate() override;
  // The home screen is there: lives come back from now on. A clock that is far ahead of the time was turned
  // by hand: who has an account of a provider goes to the title once in a run, which asks for the cloud's copy.
  void Init();

  int CurrentLives() const;
  bool IsFull() const { return CurrentLives() >= MaxLives; }
  // Up to the maximum.
  void AddLives(int count);
  // For a level that begins. Free while lives are endless.
  void ReducesLives(int count);
  // Whether the last level cost a life, also when endless lives have come or gone since.
  bool HasLevelCostLife() const { return hasLevelCostLife; }
  // Gives a life back, or takes one, also while lives are endless.
  void ForceChangeLife(int count);
  // False when no life is left for a level; the window that sells lives opens then.
  bool CanPlay() const;

  // Seconds until the next life is back, and until all are; -1 when they are all there.
  double GetNextLiveTimeLeft() const;
  double GetFullLiveTimeLeft() const;

  // Minutes; they lengthen a period that runs.
  void AddInfiniteLife(int minutes);
  bool IsInfiniteLife() const { return GetInfiniteLiveTimeLeft() > 0; }
  // Seconds, below 0 once it is over.
  double GetInfiniteLiveTimeLeft() const;
  // In the greatest unit: "2 h".
  static std::string GetInfiniteLifeDurationText(double minutes);

  // The lives now, and how many came or went.
  Event<int, int> LivesAdded;
  Event<int, int> LivesReduced;
  // Each second, with the seconds until the next life.
  Event<double> TimeUpdated;

 private:
  void UpdateView();
  void Refill();
  void LeaveOutInfiniteLife();
  // By how many it changed.
  int Change(int by);
  double Waited() const;

  bool HasInit = false;
  bool hasLevelCostLife = true;
};
