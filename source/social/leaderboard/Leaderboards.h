#pragma once

#include <optional>
#include <string>
#include <vector>

#include "backend/cloud/Failure.h"
#include "engine/Callback.h"
#include "social/tournaments/TournamentRecords.h"

// The month's lists as the cloud tells them, and their prizes.
namespace Leaderboards {

// The list of a month such as "january_2027", with the first so many players. Answers are kept for the day, and a
// longer one serves also who wants less; `anew` asks all the same. None when it can't be had.
using OnList = Callback<std::optional<LeaderboardData>>;
void Fetch(const std::string& id, int playerCount, OnList onDone, bool anew = false);
// 0 to 2 for the first three of last month, -1 for all others and until that list was fetched.
int TitleOf(const std::string& player);
std::string LastMonth();

// As far as this game knows: the player took that month's prize, has none to take, or the claim is on its way.
bool IsSettled(const std::string& id);
// The same, also as the cloud knows it. Whatever goes wrong counts as a yes.
void CheckIfClaimed(const std::string& id, Callback<bool> onDone);
// Pays it together with the month's mark in the cloud, whether a window waits for it or not. Without prizes
// the month is closed.
void Claim(const std::string& id, const std::vector<std::string>& prizes, Callback<Failure> onPaid);
// The row of the prizes that has the place in it; none when there is nothing to win there.
const TournamentPrize* PrizeOf(const LeaderboardSetting& setting, int place);

}  // namespace Leaderboards
