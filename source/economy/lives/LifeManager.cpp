#include "economy/lives/LifeManager.h"

#include <algorithm>
#include <memory>

#include "engine/RunState.h"
#include "foundation/Outside.h"
#include "foundation/RewardTexts.h"
#include "foundation/SaveManager.h"
#include "foundation/Stock.h"
#include "shell/Core.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WindowManager.h"

namespace {

PrivateData& Player() { return SaveManager::playerData().privateData; }

RunState<std::shared_ptr<LifeManager>> instance;

// Rewards tell the counters of lives from now on.
void TakeRewards() {
  Stock::Of(RegularType::Lives).add = [](const RegularData& reward) {
    LifeManager::Instance().AddLives(reward.amount);
  };
  Stock::Of(RegularType::InfiniteLife).add = [](const RegularData& reward) {
    LifeManager::Instance().AddInfiniteLife(reward.amount);
  };
}

}  // namespace

LifeManager& LifeManager::Instance() {
  if (!*instance) {
    *instance = std::make_shared<LifeManager>();
    TakeRewards();
  }
  return **instance;
}

int LifeManager::CurrentLives() const { return Player().lives; }

void LifeManager::Change(int lives) {
  const bool wasFull = Player().lives >= maximum;
  Player().lives = std::clamp(lives, 0, maximum);
  if (wasFull) Player().lastTimeLivesChanged = outside->now();
  SaveManager::SaveGame();
  changed();
}

void LifeManager::AddLives(int count) {
  if (Player().lives >= maximum || count <= 0) return;
  count = std::min(count, maximum);
  Player().lastTimeLivesChanged = Player().lastTimeLivesChanged.AddSeconds(secondsPerLife * count);
  Change(Player().lives + count);
}

void LifeManager::ForceChangeLife(int count) { Change(Player().lives + count); }

void LifeManager::ReducesLives(int count) {
  if (!IsInfiniteLife()) Change(Player().lives - count);
}

void LifeManager::Refill() {
  const double waited = outside->now() - Player().lastTimeLivesChanged;
  AddLives(static_cast<int>(std::min(waited / secondsPerLife, static_cast<double>(maximum))));
}

bool LifeManager::CanPlay() const {
  if (CurrentLives() > 0 || IsInfiniteLife()) return true;
  Core::Instance()->windowManager->ShowInfo(
      {.title = outside->translate("more_lives", "No lives left"),
       .message = outside->translate("wait_for_lives", "A new life comes every half an hour.")});
  return false;
}

double LifeManager::SecondsToNextLife() const {
  if (Player().lives >= maximum) return 0;
  const double waited = outside->now() - Player().lastTimeLivesChanged;
  return std::clamp<double>(secondsPerLife - waited, 0, secondsPerLife);
}

void LifeManager::AddInfiniteLife(double minutes) {
  Player().infiniteLife = std::max(Player().infiniteLife, outside->now()).AddMinutes(minutes);
  SaveManager::SaveGame();
  changed();
}

double LifeManager::GetInfiniteLiveTimeLeft() const { return Player().infiniteLife - outside->now(); }

std::string LifeManager::GetInfiniteLifeDurationText(int minutes) const { return Utilities::GetDurationText(minutes); }
