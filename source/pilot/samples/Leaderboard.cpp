// The month's list and its prizes, as they stand in the cloud.

#include <algorithm>

#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "pilot/Sample.h"
#include "shell/windows/WindowManager.h"
#include "social/leaderboard/WLeaderboard.h"
#include "social/leaderboard/WLeaderboardClaim.h"
#include "social/tournaments/TournamentManager.h"

namespace {

void OpenMonth(DateTime time) {
  const auto& months = Tournaments().leaderboardSettingDict;
  const auto month = std::find_if(months.begin(), months.end(), [time](const auto& each) {
    return each.second.startDate <= time && time <= each.second.endDate;
  });
  Windows().ShowWindow("Decor/WLeaderboard",
                       WLeaderboardData{month == months.end() ? std::optional<LeaderboardSetting>() : month->second});
}

void OpenPrize(int rank, std::vector<std::string> prizes) {
  Windows().ShowWindow("Decor/WLeaderboardClaim",
                       WLeaderboardClaimData{TournamentManager::LeaderboardId(1), rank, std::move(prizes)});
}

const Sample leaderboard("leaderboard", [] { OpenMonth(outside->now()); });
const Sample next("next leaderboard", [] { OpenMonth(outside->now().AddMonths(1)); });
const Sample podium("podium prize", [] { OpenPrize(2, {"1500 money", "40 gem", "240 infinite_life"}); });
const Sample prize("leaderboard prize", [] { OpenPrize(57, {"300 money", "10 gem"}); });

// A journey may put the player further on without any level; the cloud hears of these wins here.
const Sample wins("won levels", [] { SaveManager::SaveGame(); });

}  // namespace
