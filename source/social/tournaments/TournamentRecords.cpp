/*
 * Maps the cloud's JSON to the tournament records and reads the short texts some of them hold:
 * conditions, ranks, point targets and rewards. Each Describe ties keys to members, while the
 * reading methods parse the stored text anew at every call and keep no result. Text that can't be
 * read doesn't throw here; it ends as an empty optional, false or 0, which callers have to expect.
 */
#include "social/tournaments/TournamentRecords.h"

#include <map>
#include <sstream>

#include "engine/EnumNames.h"
#include "engine/Fields.h"
#include "engine/Json.h"
#include "foundation/RewardTexts.h"

namespace {

// False for what is no whole number.
bool Read(std::string_view text, int& number) {
  std::int64_t wide = 0;
  // The number is read with 64 bits and must survive the cast to int. "3000000000" is a whole
  // number but doesn't fit, so it's refused, and the caller's variable stays as it was.
  if (!types::ReadNumber(text, wide) || wide != static_cast<int>(wide)) return false;
  number = static_cast<int>(wide);
  return true;
}

// "0" stands for nothing.
std::vector<RegularData> ReadRewards(const std::vector<std::string>& rewards) {
  // Only the first entry is tested for "0"; a list that starts with it counts as empty, whatever
  // follows.
  if (rewards.empty() || rewards.front() == "0") return {};
  return Utilities::ParseRegular(rewards);
}

}  // namespace

// --- Conditions

void TournamentGameCondition::Describe(Fields& f) { f("target", target)("consecutive", consecutive); }

// Splits at blanks: "destroy_tile_red >= 40" gives the status name, the comparison and 40. Without
// the blanks it would be a single word and give none. The comparison is passed on unchecked.
// Status() calls value() on this result, so it throws where this gives none.
std::optional<TournamentGameCondition::Test> TournamentGameCondition::Read() const {
  std::istringstream words(target);
  std::string name, number;
  Test test{};
  words >> name >> test.comparison >> number;
  // The "::" is needed, as the plain name would find this member instead of the helper above.
  if (!::Read(number, test.value)) return {};
  // The name has to match a member of the enum exactly. The default target "0" therefore never
  // yields a test.
  for (const auto& [value, known] : EnumMembers<::Status>())
    if (known == name) {
      test.status = static_cast<::Status>(value);
      return test;
    }
  return {};
}

std::string TournamentGameCondition::GetTargetSprite() const {
  static const std::map<::Status, std::string> sprites{{::Status::generate_drill, "drill"},
                                                       {::Status::generate_bomb, "bomb"},
                                                       {::Status::generate_battery, "battery"},
                                                       {::Status::destroy_tile_red, "red_tile"},
                                                       {::Status::destroy_tile_green, "green_tile"},
                                                       {::Status::destroy_tile_blue, "blue_tile"},
                                                       {::Status::destroy_tile_yellow, "yellow_tile"},
                                                       {::Status::destroy_tile_purple, "purple_tile"},
                                                       {::Status::destroy_tile_cyan, "cyan_tile"},
                                                       {::Status::earn_points, "gold_trophy"},
                                                       {::Status::destroy_tile_any, "next_checkpoint"},
                                                       {::Status::generate_keys, "key_icon"},
                                                       {::Status::earn_moves, "moves_icon"}};
  const auto test = Read();
  // An unreadable condition and a status without a picture end alike, with an empty name.
  const auto found = test ? sprites.find(test->status) : sprites.end();
  return found == sprites.end() ? "" : found->second;
}

void TournamentTarget::Describe(Fields& f) { f("conditions", conditions)("progressGain", progressGain); }

void TournamentRequirements::Describe(Fields& f) {
  f("tournamentTargetRequirements", tournamentTargetRequirements);
  f("tournamentCostRequirements", tournamentCostRequirements);
}

// --- Prizes

std::vector<RegularData> TournamentRequirements::CostData() const { return ReadRewards(tournamentCostRequirements); }

// Both ends count: "4-10" splits into 4 and 10 and takes places 4 to 10. If a part that is needed
// can't be read, no place matches.
bool TournamentPrize::IsPrizeInRange(int place) const {
  const std::size_t dash = rank.find('-');
  int first = 0, last = 0;
  if (!Read(rank.substr(0, dash), first)) return false;
  // Without a dash, substr has taken the whole text, so "3" matches only place 3. Returning here
  // also keeps npos + 1, which wraps to 0, out of the next line.
  if (dash == rank.npos) return place == first;
  return Read(rank.substr(dash + 1), last) && first <= place && place <= last;
}
void TournamentPrize::Describe(Fields& f) { f("rank", rank)("prizes", prizes); }

// An unreadable target becomes 0, which the progress bar counts as reached from the start.
int TournamentProgressPrize::GetProgressTarget() const {
  int points = 0;
  return Read(target, points) ? points : 0;
}
std::vector<RegularData> TournamentProgressPrize::PrizesData() const { return ReadRewards(prizes); }
void TournamentProgressPrize::Describe(Fields& f) { f("target", target)("prizes", prizes); }

// --- Tournaments

void TournamentSetting::Describe(Fields& f) {
  // The dates are converted with Json::milliseconds, the other members go as they are. The id is
  // left out because it's the node's name, not part of the record.
  f("countdownStartDate", countdownStartDate, Json::milliseconds)("startDate", startDate, Json::milliseconds);
  f("closeDate", closeDate, Json::milliseconds)("endDate", endDate, Json::milliseconds);
  f("androidVersion", androidVersion)("iosVersion", iosVersion)("targets", targets);
  f("tournamentRequirements", tournamentRequirements)("progressRequiredToJoin", progressRequiredToJoin);
  f("maxParticipant", maxParticipant)("type", type)("tournamentProgressPrizes", tournamentProgressPrizes);
  f("tournamentPrizes", tournamentPrizes)("rewardReduceRate", rewardReduceRate)("name", name)("badgeUrl", badgeUrl);
  f("saveToPlayerData", saveToPlayerData)("requiredFBLogin", requiredFBLogin);
}

void UserTournamentData::Describe(Fields& f) {
  f("rank", rank)("userId", userId)("room", room)("progress", progress)("facebookId", facebookId);
  f("playerName", playerName)("hasClaimed", hasClaimed)("hasJoined", hasJoined)("hasFreeDecor", hasFreeDecor);
  // progressClaimed is the count that TournamentProgressPoints uses as the index of the next prize
  // to pay.
  f("currentLeague", currentLeague)("progressClaimed", progressClaimed)("profileFaceName", profileFaceName);
}

// --- The month's list

void LeaderboardSetting::Describe(Fields& f) {
  f("startDate", startDate, Json::milliseconds)("endDate", endDate, Json::milliseconds);
  f("androidVersion", androidVersion)("iosVersion", iosVersion)("name", name)("internalTesting", internalTesting);
  f("leaderboardPrizes", leaderboardPrizes);
}

void UserLeaderboardData::Describe(Fields& f) {
  // "_id" is the one key in these records that differs from its member's name.
  f("rank", rank)("_id", id)("progress", progress)("facebookId", facebookId)("name", name);
  f("hasFreeDecor", hasFreeDecor)("prevRank", prevRank)("profileFaceName", profileFaceName);
}

void LeaderboardData::Describe(Fields& f) {
  // The list and the player's own entry are optional, so a missing list can be told from an empty
  // one.
  f("previous", previous)("leaderboard", leaderboard)("currentPlayerData", currentPlayerData);
  f("currentPlayerRank", currentPlayerRank);
}
