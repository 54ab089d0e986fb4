/*
 * Keeps lives as a count and a time in the player's record, and works out from the clock what has
 * grown back since. The count is written only in Change, which saves and then tells listeners.
 * Unlimited lives are a separate end time that leaves the count alone.
 */
#include "economy/LifeManager.h"

#include <algorithm>
#include <memory>
#include <utility>

#include "engine/RunState.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"

namespace {

PrivateData& Player() { return SaveManager::playerData().privateData; }

RunState<std::shared_ptr<LifeManager>> instance;

}  // namespace

LifeManager& LifeManager::Instance() {
  if (!*instance) *instance = std::make_shared<LifeManager>();
  return **instance;
}

int LifeManager::CurrentLives() const { return Player().lives; }

void LifeManager::Change(int lives) {
  const bool wasFull = Player().lives >= maximum;
  Player().lives = std::clamp(lives, 0, maximum);
  // While lives are full the stored time is stale, so the first loss starts the wait from now.
  if (wasFull) Player().lastTimeLivesChanged = outside->now();
  SaveManager::SaveGame();
  changed();
}

void LifeManager::AddLives(int count) {
  if (Player().lives >= maximum || count <= 0) return;
  // Moves on by whole periods, so a part already waited isn't lost: after 2.5 periods Refill adds
  // 2 lives and half a period still counts.
  Player().lastTimeLivesChanged = Player().lastTimeLivesChanged.AddSeconds(secondsPerLife * count);
  Change(Player().lives + count);
}

void LifeManager::ForceChangeLife(int count) { Change(Player().lives + count); }

void LifeManager::ReducesLives(int count) {
  if (!IsInfiniteLife()) Change(Player().lives - count);
}

void LifeManager::Refill() {
  const double waited = outside->now() - Player().lastTimeLivesChanged;
  // The cap comes before the cast, so a very long absence can't overflow int. A clock set back
  // gives zero or less, which AddLives ignores.
  AddLives(static_cast<int>(std::min(waited / secondsPerLife, static_cast<double>(maximum))));
}

double LifeManager::SecondsToNextLife() const {
  if (Player().lives >= maximum) return 0;
  const double waited = outside->now() - Player().lastTimeLivesChanged;
  return std::clamp<double>(secondsPerLife - waited, 0, secondsPerLife);
}

void LifeManager::AddInfiniteLife(double minutes) {
  // Extends time that is still running: 30 minutes left and 60 more give 90. Time that has run out
  // counts from now.
  Player().infiniteLife = std::max(Player().infiniteLife, outside->now()).AddMinutes(minutes);
  SaveManager::SaveGame();
  changed();
}

double LifeManager::GetInfiniteLiveTimeLeft() const { return Player().infiniteLife - outside->now(); }

std::string LifeManager::GetInfiniteLifeDurationText(int minutes) const {
  // Whole units only, rounded down: 90 minutes give 1 hour.
  const auto [key, number] = minutes >= 1440 ? std::pair("cooldown_d", minutes / 1440)
                             : minutes >= 60 ? std::pair("cooldown_h", minutes / 60)
                                             : std::pair("cooldown_m", minutes);
  std::string text = outside->translate(key, "(x)");
  if (const std::size_t place = text.find("(x)"); place != std::string::npos) text.replace(place, 3, std::to_string(number));
  return text;
}
