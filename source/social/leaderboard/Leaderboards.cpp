/*
 * Fetches the months' lists, keeps them in memory, and settles the prize of a month once per
 * player. Fetch fills the kept answers, from which TitleOf reads last month's first three without
 * asking the cloud. A claim goes through Claims with the month and its prizes as JSON, and Pay
 * gets that text back to note the month in the save and add the rewards. CheckIfClaimed asks the
 * save and the noted claims first, and only then the mark in the cloud.
 */
#include "social/leaderboard/Leaderboards.h"

#include <algorithm>
#include <map>

#include "backend/cloud/BackendManager.h"
#include "backend/cloud/Claims.h"
#include "backend/http/WebRequestManager.h"
#include "engine/Json.h"
#include "engine/Log.h"
#include "foundation/Outside.h"
#include "foundation/RewardTexts.h"
#include "foundation/Rewards.h"
#include "foundation/SaveManager.h"
#include "services/WrapperClass.h"
#include "shell/Feature.h"
#include "social/tournaments/TournamentManager.h"

namespace {

struct Answer {
  LeaderboardData list;
  // The number asked for and not the number received: a list of 4 players for a request of 10 is
  // complete and serves the next request of 10.
  int playerCount = 0;  // that were asked for
  DateTime day;
};
RunState<std::map<std::string, Answer>> answers;

// An answer from another day counts as none. The pointer leads into the map, so it holds only
// until the answers are cleared.
const Answer* Find(const std::string& id) {
  const auto found = answers->find(id);
  return found != answers->end() && found->second.day == outside->now().Date() ? &found->second : nullptr;
}

// They tell where the player stands.
const Feature leaderboardAnswers("leaderboard", {.onRecordReplaced = [] { answers->clear(); }});

// --- Prizes

std::string MarkOf(const std::string& id) {
  return "tournament/leaderboard/claimedPlayers/" + id + "/" + outside->userId();
}

// What a claim keeps until it's paid.
struct MonthlyPrize {
  std::string month;
  std::vector<std::string> prizes;
  void Describe(Fields& f) { f("month", month)("prizes", prizes); }
};

void Pay(const std::string& details, const std::string&) {
  MonthlyPrize prize;
  Json::Read(details, prize);
  std::vector<std::string>& claimed = SaveManager::privateData().claimedLeaderboardID;
  // Comes before the return for empty prizes, because a month without a prize has to be noted as
  // well. The search keeps a month from being listed twice.
  if (std::ranges::find(claimed, prize.month) == claimed.end()) claimed.push_back(prize.month);
  if (prize.prizes.empty()) return;
  Utilities::AddRegular(Utilities::ParseRegular(prize.prizes), true, {}, {.actionType = "leaderboard_claim"});
  WrapperClass::LogEvent("Leaderboard claim");
}
const Claims claims("month", &Pay);

// Who meets the list for the first time played no part in the month before.
void CloseFirstMonth(const std::string& id) {
  bool& isNew = SaveManager::privateData().firstTimeUnlockLeaderboard;
  // Cleared and saved before the claim, so the first-time rule closes one month only.
  isNew = false;
  SaveManager::SaveGame();
  Leaderboards::Claim(id, {}, {});
}

bool IsClaimed(const std::string& id, const Snapshot& mark, const Failure& failure) {
  // Unknown counts as claimed: better no offer on this visit than a prize offered twice.
  if (failure) {
    Log::Warning("[Leaderboards] Nobody knows whether the prize of " + id + " was taken: " + failure.messages.front());
    return true;
  }
  // An empty text or "null" means that there is no mark, and the first-time rule below decides.
  // With a mark, only "false" leaves the prize open.
  if (!mark.json.empty() && mark.json != "null") return mark.json != "false";
  if (!SaveManager::privateData().firstTimeUnlockLeaderboard) return false;
  CloseFirstMonth(id);
  return true;
}

}  // namespace

// --- Lists

std::string Leaderboards::LastMonth() { return TournamentManager::LeaderboardId(1); }

void Leaderboards::Fetch(const std::string& id, int playerCount, OnList onDone, bool anew) {
  // A kept list for 100 players serves a request for 10, but not the other way round. In this case
  // onDone runs before Fetch returns, so callers have to set up first whatever it uses.
  if (const Answer* answer = Find(id); answer && answer->playerCount >= playerCount && !anew)
    return onDone(answer->list);
  WebRequestManager::GetLeaderboardData(
      id, playerCount,
      OnResponse<LeaderboardData>{
          BackendManager::Instance(),
          [id, playerCount, onDone](std::optional<WebRequestError> error,
                                    std::optional<WebRequestResponse<LeaderboardData>> response) {
            if (error) {
              Log::Warning("[Leaderboards] " + id + ": " + error->message);
              return onDone({});
            }
            // Only an answer with a list is kept, and TitleOf relies on that when it reads the
            // list. The caller gets the answer either way and has to check.
            if (response->data.leaderboard) (*answers)[id] = {response->data, playerCount, outside->now().Date()};
            onDone(response->data);
          }});
}

int Leaderboards::TitleOf(const std::string& player) {
  // Looks into the map directly and not through Find, so a list fetched on an earlier day still
  // tells the medals.
  const auto found = answers->find(LastMonth());
  if (found == answers->end()) return -1;
  const std::vector<UserLeaderboardData>& rows = *found->second.list.leaderboard;
  // A list may have fewer than three rows; with two, the search ends after the second.
  const auto end = rows.begin() + std::min<std::ptrdiff_t>(3, std::ssize(rows));
  const auto row = std::find_if(rows.begin(), end, [&](const UserLeaderboardData& each) { return each.id == player; });
  return row == end ? -1 : static_cast<int>(row - rows.begin());
}

// --- Prizes

bool Leaderboards::IsSettled(const std::string& id) {
  return std::ranges::count(SaveManager::privateData().claimedLeaderboardID, id) > 0 || Claims::IsNoted(MarkOf(id));
}

void Leaderboards::CheckIfClaimed(const std::string& id, Callback<bool> onDone) {
  if (IsSettled(id)) return onDone(true);
  BackendManager::FetchDataFromRoot(
      MarkOf(id), {BackendManager::Instance(),
                   [id, onDone](Snapshot mark, Failure failure) { onDone(IsClaimed(id, mark, failure)); }});
}

void Leaderboards::Claim(const std::string& id, const std::vector<std::string>& prizes, Callback<Failure> onPaid) {
  // The details have to hold all that Pay needs, since it gets nothing else of the claim that it
  // uses.
  claims.Take({.mark = MarkOf(id), .details = Json::Write(MonthlyPrize{id, prizes})}, std::move(onPaid));
}

// The first row whose range has the place wins. The pointer leads into the given setting and must
// not outlive it.
const TournamentPrize* Leaderboards::PrizeOf(const LeaderboardSetting& setting, int place) {
  const auto found = std::ranges::find_if(
      setting.leaderboardPrizes, [place](const TournamentPrize& prize) { return prize.IsPrizeInRange(place); });
  return found == setting.leaderboardPrizes.end() ? nullptr : &*found;
}
