/*
 * Keeps the player's lives: it refills them with time, takes and returns them for levels, and
 * pauses the wait while lives are endless. A timer started by Init runs UpdateView each second,
 * which refills what is due and tells listeners the remaining time. The wait is not a running
 * countdown but is worked out from lastTimeLivesChanged in the save data, so time away from the
 * game counts too. Changes of the count go through Change, which keeps the limits, restarts the
 * clock and saves.
 */
#include "economy/lives/LifeManager.h"

#include <algorithm>
#include <cmath>

#include "backend/auth/BackendUser.h"
#include "backend/cloud/BackendManager.h"
#include "economy/offers/SpecialOfferManager.h"
#include "engine/Classes.h"
#include "engine/RunState.h"
#include "engine/SceneObject.h"
#include "engine/Tween.h"
#include "foundation/Outside.h"
#include "foundation/Periods.h"
#include "foundation/RewardTexts.h"
#include "foundation/SaveManager.h"
#include "foundation/Stock.h"
#include "shell/Core.h"
#include "shell/Feature.h"
#include "shell/windows/WindowManager.h"

template struct Registered<LifeManager>;

namespace {

RunState<Ref<LifeManager>> instance;
RunState<bool> hasReturnedToTitle;

}  // namespace

LifeManager& LifeManager::Instance() {
  if (!*instance) {
    SceneObject* object = SceneObject::Make("LifeManager");
    object->MakePersistent();
    *instance = object->Add<LifeManager>();
  }
  return **instance;
}

// Rewards of lives come here from now on.
void LifeManager::OnCreate() {
  Stock::Of(RegularType::Lives).add = [](const RegularData& reward) { Instance().AddLives(reward.amount); };
  Stock::Of(RegularType::InfiniteLife).add = [](const RegularData& reward) {
    Instance().AddInfiniteLife(reward.amount);
  };
}

void LifeManager::Init() {
  DateTime& clock = SaveManager::privateData().lastTimeLivesChanged;
  // Measured before the clock is put right below, because the check for the title needs the old
  // difference.
  const double ahead = clock - outside->now();
  if (clock.IsUnset() || ahead > 0) {
    clock = outside->now();
    SaveManager::SaveGame();
  }
  // The server's clock and the device's may differ a little.
  const BackendUser* user = BackendManager::User();
  // The flag is tested last, so the one return per run is used up only when the other conditions
  // hold.
  if (ahead > LifeCooldown && user && !user->IsAnonymous() && !std::exchange(*hasReturnedToTitle, true)) {
    *SaveManager::forceLoadServerData = true;
    Core::Instance()->ReturnToTitle();
  }
  // Init may be called again by each new counter of lives, but the timer must run only once.
  if (!std::exchange(HasInit, true)) Repeat(this, 0, 1, [this] { UpdateView(); }).RealTime().Id("global");
}

// --- The wait for the next life

void LifeManager::UpdateView() {
  // Clears the mark while a period runs, so that its length is left out of the wait once it ends.
  if (IsInfiniteLife())
    SaveManager::privateData().hasLeftOutInfiniteLife = false;
  else
    Refill();
  TimeUpdated(IsFull() || IsInfiniteLife() ? 0 : GetNextLiveTimeLeft());
}

void LifeManager::Refill() {
  PrivateData& player = SaveManager::privateData();
  // A clock that was ahead and has been put right counts as now.
  player.lastTimeLivesChanged = std::min(player.lastTimeLivesChanged, outside->now());
  LeaveOutInfiniteLife();
  // Whole lives only: 65 minutes give 2. The limit is applied before the cast, so a very long
  // absence gives 5 and can't overflow.
  const int due = static_cast<int>(std::min<double>(Waited() / LifeCooldown, MaxLives));
  if (IsFull() || due < 1) return;
  // Moves on by the lives granted, not to the present, so the 5 minutes left of 65 count towards
  // the next life. AddLives then saves both.
  player.lastTimeLivesChanged = player.lastTimeLivesChanged.AddSeconds(LifeCooldown * due);
  AddLives(due);
}

// A period that is over didn't count as waiting: the clock moves on by its length, once.
void LifeManager::LeaveOutInfiniteLife() {
  PrivateData& player = SaveManager::privateData();
  if (player.infiniteLifeStart.IsUnset() || player.hasLeftOutInfiniteLife) return;
  // Only the part after the clock counts. Waiting since 12:00 with endless lives from 12:10 to
  // 13:10 gives 60 minutes; the clock moves to 13:00, and the ten minutes waited before are kept.
  const double length = player.infiniteLife - std::max(player.infiniteLifeStart, player.lastTimeLivesChanged);
  if (length <= 0) return;
  player.lastTimeLivesChanged = player.lastTimeLivesChanged.AddSeconds(length);
  player.hasLeftOutInfiniteLife = true;
  SaveManager::SaveGame();
}

// Endless lives hold the wait up.
double LifeManager::Waited() const {
  PrivateData& player = SaveManager::privateData();
  const DateTime until = IsInfiniteLife() ? player.infiniteLifeStart : outside->now();
  return std::max(until - player.lastTimeLivesChanged, 0.);
}

double LifeManager::GetNextLiveTimeLeft() const {
  if (IsFull()) return -1;
  // After 40 minutes of waiting, 10 belong to the next life and 20 are left; what remains of an
  // endless period comes on top, as the wait stands still during it.
  return LifeCooldown - std::fmod(Waited(), LifeCooldown) + std::max(GetInfiniteLiveTimeLeft(), 0.);
}

double LifeManager::GetFullLiveTimeLeft() const {
  // With 2 of 5 lives this is the wait for the third plus two full cooldowns.
  return IsFull() ? -1 : GetNextLiveTimeLeft() + LifeCooldown * (MaxLives - CurrentLives() - 1);
}

// --- The count

int LifeManager::CurrentLives() const { return SaveManager::privateData().lives; }

bool LifeManager::CanPlay() const {
  if (CurrentLives() > 0 || IsInfiniteLife()) return true;
  Windows().ShowWindow("Decor/WMoreLives");
  return false;
}

void LifeManager::AddLives(int count) {
  if (count > 0 && Change(count) > 0) LivesAdded(CurrentLives(), count);
}

void LifeManager::ReducesLives(int count) {
  // Stays false when the level was free or no life was left to take.
  hasLevelCostLife = !IsInfiniteLife() && count > 0 && Change(-count) != 0;
  if (!hasLevelCostLife) return;
  if (CurrentLives() == 0 && !SpecialOffers().IsAnyOfferActiveForButtonID("starter_pack")) {
    ++SaveManager::privateData().energyDepletedCount;
    SaveManager::SaveGame();
  }
  LivesReduced(CurrentLives(), count);
}

// What the level has cost comes back.
static const Feature livesOfWins("lives", {.beforeWinCounts = [] { LifeManager::Instance().ForceChangeLife(1); }});

void LifeManager::ForceChangeLife(int count) {
  if (Change(count) > 0)
    LivesAdded(CurrentLives(), count);
  else
    LivesReduced(CurrentLives(), count);
}

// The wait begins with the first life that is missing.
int LifeManager::Change(int by) {
  PrivateData& player = SaveManager::privateData();
  const int before = player.lives;
  // Lives above the maximum are kept but not added to: 7 and one more stays 7, 7 less one is 6, 4
  // and three more is 5. The inner clamp keeps the sum from overflowing.
  const int after = std::clamp(before + std::clamp(by, -MaxLives, MaxLives), 0, std::max(before, MaxLives));
  if (after == before) return 0;
  // While lives were full the clock stood at some old time; counted from there, the lost life
  // would come back at once.
  if (before >= MaxLives) player.lastTimeLivesChanged = outside->now();
  player.lives = after;
  SaveManager::SaveGame();
  return after - before;
}

// --- Endless lives

void LifeManager::AddInfiniteLife(int minutes) {
  // The old period's dates are needed here, so it is left out of the wait before Prolong changes
  // them.
  if (!IsInfiniteLife()) LeaveOutInfiniteLife();
  Periods::Prolong(&PrivateData::infiniteLife, minutes);
  UpdateView();
}

double LifeManager::GetInfiniteLiveTimeLeft() const { return SaveManager::privateData().infiniteLife - outside->now(); }

std::string LifeManager::GetInfiniteLifeDurationText(double minutes) { return Utilities::GetDurationText(minutes); }
