/*
 * Counts the days on which the player came and gives a gift on certain ones. CheckLoginBonus runs
 * at a visit home and raises totalLoginDays; IsDue, Page and Claim work from that count and from
 * the last day and row claimed. The count stops at the next gift's day until that gift is claimed,
 * so no gift is skipped. Past the table, the rows of its last page come again with later days.
 */
#include "events/daily/LoginBonus.h"

#include <algorithm>
#include <array>

#include "foundation/Days.h"
#include "foundation/Outside.h"
#include "foundation/RewardTexts.h"
#include "foundation/Rewards.h"
#include "foundation/SaveManager.h"
#include "services/LoyaltyFunctions.h"
#include "services/WrapperClass.h"
#include "shell/Feature.h"
#include "shell/Settings.h"

namespace {

struct Row {
  int day;
  const char* prize;
};
// The days have to rise from row to row: NextDay takes the first one after the last claimed.
constexpr std::array<Row, 21> table{{
    {1, "100 money"},       {2, "10 infinite_life"}, {3, "5 gem"},      {4, "10 infinite_life"},
    {5, "200 money"},       {6, "10 infinite_life"}, {7, "20 gem"},     {10, "150 money"},
    {15, "2 double_drill"}, {20, "10 gem"},          {25, "250 money"}, {30, "10 gem"},
    {35, "2 double_bomb"},  {40, "25 gem"},          {45, "200 money"}, {50, "3 double_drill"},
    {55, "15 gem"},         {60, "300 money"},       {65, "15 gem"},    {70, "3 double_battery"},
    {75, "30 gem"},
}};
constexpr int rows = table.size();
constexpr int lastDay = table.back().day;
constexpr int daysPastTheTable = 5;

// A damaged record may name a row behind the last one.
int LastClaimedRow() { return std::clamp(SaveManager::privateData().lastIndexLoginBonusClaimed, 0, rows - 1); }

}  // namespace

void LoginBonus::CheckLoginBonus() {
  constexpr int levelsToUnlock = 5;
  const bool isUnlocked =
      Settings::Get().cheatActivate || SaveManager::publicData().currentLevelPlayed >= levelsToUnlock;
  // Waits for the server's time, so a day is never counted before it is known. A gift that is due
  // holds the count: after day 7 it goes 8, 9, 10 and stays there until the claim.
  PrivateData& player = SaveManager::privateData();
  if (!outside->isServerTimeKnown() || !isUnlocked || !Days::IsNewSince(player.lastLoginBonusIncrease) ||
      player.totalLoginDays >= NextDay())
    return;
  ++player.totalLoginDays;
  player.lastLoginBonusIncrease = outside->now();
  SaveManager::SaveGame();
}

// After day 7 comes 10; after 75, the end of the table, come 80, 85 and so on.
int LoginBonus::NextDay() {
  const int claimed = SaveManager::privateData().lastDayLoginBonusClaimed;
  const auto* next = std::ranges::find_if(table, [claimed](const Row& row) { return row.day > claimed; });
  return next == table.end() ? claimed + daysPastTheTable : next->day;
}

bool LoginBonus::IsDue() { return SaveManager::privateData().totalLoginDays >= NextDay(); }

bool LoginBonus::ComesTomorrow() {
  PrivateData& player = SaveManager::privateData();
  // If today's visit isn't counted yet, it is added here.
  const int today = player.totalLoginDays + Days::IsNewSince(player.lastLoginBonusIncrease);
  return NextDay() == today + 1;
}

// The table's 21 rows must be a multiple of slots, as the loop reads a full page without checking
// for the end.
std::vector<LoginBonus::Gift> LoginBonus::Page(int slots) {
  const int claimedRow = LastClaimedRow(), lastPage = (rows - 1) / slots * slots;
  const bool isTableDone = table[static_cast<std::size_t>(claimedRow)].day == lastDay;
  const int next = isTableDone ? lastPage : claimedRow + 1;
  // Past the table the gift that comes next tells the days of the others.
  PrivateData& player = SaveManager::privateData();
  // With seven slots the last page starts at day 45. After day 75 the next gift is for day 80, so
  // the shift is 35 and the page shows 80 to 110. On day 75 itself there is no shift yet, and the
  // finished page stays.
  const int shift = player.totalLoginDays > lastDay ? NextDay() - table[static_cast<std::size_t>(next)].day : 0;
  std::vector<Gift> page;
  for (int row = next / slots * slots; std::ssize(page) < slots; ++row) {
    const Row& its = table[static_cast<std::size_t>(row)];
    const int day = its.day + shift;
    const Gift::State state = day <= player.lastDayLoginBonusClaimed ? Gift::State::Claimed
                              : IsDue() && day == NextDay()          ? Gift::State::Due
                                                                     : Gift::State::Later;
    page.push_back({row, day, its.prize, state});
  }
  return page;
}

// The gift and its mark are saved together.
void LoginBonus::Claim(const Gift& gift, Vector2 worldPosition) {
  const std::vector<RegularData> rewards = Utilities::ParseRegular(gift.prize);
  PrivateData& player = SaveManager::privateData();
  {
    const SaveManager::Together together;
    Utilities::AddRegular(rewards, true, worldPosition, {.freeCollectionType = "login_bonus_reward"});
    player.lastDayLoginBonusClaimed = player.totalLoginDays;
    player.lastIndexLoginBonusClaimed = gift.row;
    SaveManager::SaveGame();
  }
  WrapperClass::LogEvent("Claim Login Bonus");
  LoyaltyFunctions::TrackBonus("login_bonus", rewards);
}

static const Feature loginBonusFeature("login bonus", {.onHomeVisit = &LoginBonus::CheckLoginBonus});
