/*
 * Answers questions about lives and time by name. Get looks the name up in a fixed table and runs
 * its function on the current profile, and Keys lists the same table, so a new entry is known to
 * both.
 */
#include "spare/Reference.h"

#include <algorithm>
#include <cmath>

#include "spare/CurrentUser.h"

namespace {

struct Entry {
  std::string_view name;
  int (*value)(CurrentUser* user);  // the profile may be none
};
// Answers are whole numbers, with 1 and 0 for yes and no. With 7 lives and 5 slots "ExtraLifes" is
// 2, and hours are rounded up, so that 1.2 hours left read as 2 and not as 1.
constexpr Entry references[] = {
    {"ExtraLifes",
     [](CurrentUser* user) { return user ? std::max(user->Item(ItemID::life) - user->Item(ItemID::lifeslot), 0) : 0; }},
    {"HasLife", [](CurrentUser* user) { return user && user->lifeSystem->HasLife() ? 1 : 0; }},
    {"TimeIsKnown", [](CurrentUser*) { return TrueTime::IsKnown() ? 1 : 0; }},
    {"UnlimitedLifesSpan",
     [](CurrentUser* user) { return user ? static_cast<int>(std::ceil(user->lifeSystem->GetUnlimitedHours())) : 0; }},
};

}  // namespace

int Reference::Get(std::string_view name) {
  for (const Entry& reference : references)
    if (reference.name == name) return reference.value(CurrentUser::main());
  return 0;
}

std::vector<std::string_view> Reference::Keys() {
  std::vector<std::string_view> keys;
  for (const Entry& reference : references) keys.push_back(reference.name);
  return keys;
}
