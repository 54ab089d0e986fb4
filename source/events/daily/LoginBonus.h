#pragma once

#include <string>
#include <vector>

#include "engine/Vector2.h"

// The bonus for coming back. Each day on which the player enters the home counts one, up to the next day that
// brings something: there the count waits until that was claimed. Past the last day of the table its last page
// goes round, a gift every five days.
namespace LoginBonus {

struct Gift {
  int row = 0;  // in the table
  int day = 0;  // on which it falls due
  std::string prize;
  enum class State { Claimed, Due, Later } state = State::Later;
};

// Home was entered.
void CheckLoginBonus();
// On which the next gift falls due.
int NextDay();
bool IsDue();
// And not today: where an old gift waited, the day counts only with the next visit home.
bool ComesTomorrow();
// The gifts around the present day, as many as a page shows.
std::vector<Gift> Page(int slots);
// Shows what it brings at a point of the world.
void Claim(const Gift& gift, Vector2 worldPosition = {});

}  // namespace LoginBonus
