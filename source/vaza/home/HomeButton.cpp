/*
 * Collects the buttons that features announce and answers what the home needs to know of them.
 * Constructors add to one sorted list, and HomeButtons reads it when it is created, so
 * announcements have to come before that.
 */
#include "vaza/home/HomeButton.h"

#include <algorithm>
#include <tuple>

#include "engine/World.h"
#include "foundation/CooldownManager.h"
#include "foundation/SaveManager.h"
#include "vaza/home/HomeButtons.h"

namespace {

std::vector<HomeButton::Looks>& Announced() {
  // Created at first use, so static buttons in other files can register in whatever order those
  // files are initialised.
  static std::vector<HomeButton::Looks> all;
  return all;
}

int LevelsWon() { return SaveManager::publicData().currentLevelPlayed; }

}  // namespace

HomeButton::HomeButton(const Looks& looks) {
  const auto place = [](const Looks& button) { return std::tuple(button.place, button.order, button.name); };
  std::vector<Looks>& all = Announced();
  // Inserting at the upper bound keeps the list sorted by place, order and name, however the
  // constructors happen to run.
  all.insert(std::ranges::upper_bound(all, place(looks), {}, place), looks);
}

const std::vector<HomeButton::Looks>& HomeButton::All() { return Announced(); }

const HomeButton::Looks* HomeButton::Find(std::string_view pressedAs) {
  const auto found = std::ranges::find(All(), pressedAs, &Press);
  return found == All().end() ? nullptr : &*found;
}

bool HomeButton::IsLocked(const Looks& button) { return LevelsWon() < button.opensAt; }

bool HomeButton::IsShown(const Looks& button) {
  constexpr int levelsAhead = 10;
  // With opensAt 30 the button is hidden at 19 levels, shown but locked from 20 to 29, and open at
  // 30.
  return LevelsWon() >= button.opensAt - levelsAhead && (!button.isWanted || button.isWanted());
}

HomeButton::Label HomeButton::TimeLeft(double seconds) {
  constexpr double day = 24 * 60 * 60;
  // Exactly 24 hours left is still plain; anything less is urgent.
  return {CooldownManager::GetCooldownTextFromTimeLeft(seconds), seconds < day ? Tone::Urgent : Tone::Plain};
}

void HomeButton::RefreshAll() {
  if (auto* buttons = World::Find<HomeButtons>()) buttons->Refresh();
}
