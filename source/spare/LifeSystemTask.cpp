/*
 * Gives lives back as time passes, driven by the scheduler of TrueTime. Start and Update each set
 * the time of the next call: the moment when something is due, or a second later when there is
 * nothing to wait for. An empty nextLifeTime means that no life is on its way, and both the timer
 * and the hearts go by it. Unlimited lives come first: while they last, the countdown rests.
 */
#include "spare/LifeSystemTask.h"

#include <algorithm>
#include <cstdio>

#include "economy/boosters/ItemCounter.h"
#include "spare/CurrentUser.h"

RunState<int> LifeSystemTask::refillMinutes{30};

namespace {

int Lives(CurrentUser* user) { return user->Item(ItemID::life); }
int Slots(CurrentUser* user) { return user->Item(ItemID::lifeslot); }

}  // namespace

void LifeSystemTask::Start(DateTime now) {
  // Nothing announces a lost life to this task, so it looks again every second while the lives are
  // full.
  if (Lives(user) >= Slots(user)) return CallAfter(1);
  if (unlimitedLivesEnd) return CallAt(*unlimitedLivesEnd);
  if (!nextLifeTime) nextLifeTime = now.AddMinutes(*refillMinutes);
  CallAt(*nextLifeTime);
}

void LifeSystemTask::Update() {
  // A task whose profile is no longer the current one takes itself off the schedule.
  if (CurrentUser::main() != user) return TrueTime::Unschedule(this);
  const DateTime now = TrueTime::Now();
  if (unlimitedLivesEnd) {
    if (*unlimitedLivesEnd > now) return CallAt(*unlimitedLivesEnd);
    unlimitedLivesEnd.reset();
  } else if (Lives(user) >= Slots(user)) {
    nextLifeTime.reset();
  } else if (!nextLifeTime) {
    // A life is missing and no countdown runs yet, so a full one starts now.
    nextLifeTime = now.AddMinutes(*refillMinutes);
    return CallAt(*nextLifeTime);
  } else {
    GiveDueLives();
    if (nextLifeTime) return CallAt(*nextLifeTime);
  }
  CallAfter(1);
}

// Needs nextLifeTime to be set. Gives all lives that came due since the last call, which can be
// several after a long absence.
void LifeSystemTask::GiveDueLives() {
  int lives = Lives(user);
  // Each step goes on from the last due time and not from now, so time already waited isn't lost.
  // With 30 minutes per life, 2 of 5 lives, the next due at 10:00 and now 10:40, two lives come
  // and the next is due at 11:00.
  for (; *nextLifeTime < TrueTime::Now() && lives < Slots(user); ++lives)
    nextLifeTime = nextLifeTime->AddMinutes(*refillMinutes);
  user->SetItem(ItemID::life, lives);
  if (lives >= Slots(user)) nextLifeTime.reset();
  ItemCounter::RefreshAll();
}

bool LifeSystemTask::HasLife() const { return GetUnlimitedHours() > 0 || Lives(user) > 0; }

double LifeSystemTask::GetUnlimitedHours() const {
  return TrueTime::IsKnown() && unlimitedLivesEnd ? (*unlimitedLivesEnd - TrueTime::Now()) / 3600 : 0;
}

float LifeSystemTask::GetLifeProgression() const {
  if (!TrueTime::IsKnown()) return 0;
  if (!nextLifeTime || Lives(user) >= Slots(user)) return 1;
  const double left = *nextLifeTime - TrueTime::Now();
  // With 10 of 30 minutes left this is 1 - 600 / 1800, about 0.67.
  return left <= 0 ? 1 : static_cast<float>(1 - left / (*refillMinutes * 60));
}

std::string LifeSystemTask::GetTimer() const {
  double left;
  if (GetUnlimitedHours() > 0)
    left = *unlimitedLivesEnd - TrueTime::Now();
  else if (!TrueTime::IsKnown() || !nextLifeTime || Lives(user) >= Slots(user))
    return "...";
  else
    left = *nextLifeTime - TrueTime::Now();
  if (left < 0) left = *refillMinutes * 60;

  const auto seconds = static_cast<long long>(left);
  char text[40];
  std::snprintf(text, sizeof text, "%02lld:%02lld:%02lld", seconds / 3600, seconds / 60 % 60, seconds % 60);
  return text;
}

void LifeSystemTask::SetUnlimitedLives(int hours) {
  // The new end counts from now and replaces an earlier one.
  unlimitedLivesEnd = TrueTime::Now().AddHours(hours);
  Refuel();
}

void LifeSystemTask::Refuel() {
  // Lives beyond the slots are kept: 7 lives with 5 slots stay 7.
  user->SetItem(ItemID::life, std::max(Lives(user), Slots(user)));
  nextLifeTime.reset();
  // Called directly, so that the next call is set by the new state and not by the old countdown.
  Update();
}

void LifeSystemTask::BurnLife() {
  // While unlimited lives run, a lost level costs nothing.
  if (TrueTime::IsKnown() && unlimitedLivesEnd) return;
  if (Lives(user) >= 1) user->SetItem(ItemID::life, Lives(user) - 1);
}
