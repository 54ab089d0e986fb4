#pragma once

#include <optional>
#include <string>

#include "engine/RunState.h"
#include "spare/TrueTime.h"

class CurrentUser;

// Gives the lives of the kit's profile back with time, as long as that profile is the current one.
class LifeSystemTask final : public ScheduledTask {
 public:
  // How long one life takes.
  static RunState<int> refillMinutes;

  explicit LifeSystemTask(CurrentUser* user) : user(user) {}
  void Start(DateTime now) override;
  void Update() override;

  bool IsFull() const { return !nextLifeTime; }
  bool HasLife() const;
  // May be below zero.
  double GetUnlimitedHours() const;
  // How much of the next life is there, 0 to 1.
  float GetLifeProgression() const;
  // "01:30:00" until the next life, or until the end of unlimited lives; "..." when there is none.
  std::string GetTimer() const;

  void SetUnlimitedLives(int hours);
  void Refuel();
  void BurnLife();

  std::optional<DateTime> nextLifeTime;  // none when nothing is to come
  std::optional<DateTime> unlimitedLivesEnd;

 private:
  void GiveDueLives();

  CurrentUser* user;
};
