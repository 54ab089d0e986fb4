/*
 * Keeps what the cloud tells of tournaments and of the month's list, and answers which of them
 * concern the player. Init starts the listeners once; their news goes through OnTournament and
 * OnLeaderboard, which read the JSON and fill the two dictionaries. The other methods filter these
 * by time, by the player's level and by what is saved. A changed setting goes into the tournament
 * that is already there, so windows that share it see the change.
 */
#include "social/tournaments/TournamentManager.h"

#include <algorithm>

#include "backend/cloud/BackendDbManager.h"
#include "backend/cloud/BackendManager.h"
#include "engine/Classes.h"
#include "engine/Log.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "shell/Core.h"
#include "shell/Settings.h"
#include "shell/TimeManager.h"

template struct Registered<TournamentManager>;

TournamentManager& Tournaments() { return *Core::Instance()->tournamentManager; }

namespace {

// Once for each player of older games: what those left out is sent to the cloud.
template <class Value>
void Repair(const char* name, const Value& value) {
  auto& done = SaveManager::privateData().fixDataToggleList;
  // An empty list skips the repair, and so does one that has this name.
  if (done.empty() || std::ranges::find(done, name) != done.end()) return;
  BackendManager::UpdatePlayerData(
      {&value}, {Core::Instance(), [name](Failure failure) {
                   if (failure)
                     return Log::Warning("[TournamentManager] " + std::string(name) + ": " + failure.messages.front());
                   // The name is noted only once the cloud has taken the value. After a failure it
                   // stays out of the list, so a later run tries again.
                   SaveManager::privateData().fixDataToggleList.push_back(name);
                   SaveManager::SaveGame();
                 }});
}

}  // namespace

// --- The start

void TournamentManager::Init(Callback<bool> onComplete) {
  // Without a cloud nothing is marked, and a later call can still start the listeners. The flag
  // goes up before listening, so that another call doesn't listen twice.
  if (*BackendManager::IsInitialized && !IsInitialized) {
    Log::Debug("Init TournamentManager");
    IsInitialized = true;
    FixPlayerData();
    Listen(false);
    if (Settings::Get().cheatActivate) Listen(true);
  }
  // The answer is true even when nothing could be started.
  onComplete(true);
}

void TournamentManager::FixPlayerData() {
  Repair("FIX_CURRENT_LEAGUE_DATA", SaveManager::publicData().currentLeague);
  Repair("FIX_TOURNAMENT_WINNING_COUNT_DATA", SaveManager::publicData().tournamentWinningCounts);
}

void TournamentManager::Listen(bool forTesters) {
  // The value is a bare JSON boolean, not text in quotes. The query lets through settings of one
  // kind only, so testers need a second call for theirs.
  const std::string query = std::string(R"("orderBy":"internalTesting","equalTo":)") + (forTesters ? "true" : "false");
  BackendDbManager& database = *BackendManager::Instance()->DB;
  using Change = BackendDbManager::Change;
  const auto listen = [&](const char* path,
                          void (TournamentManager::*onSetting)(const std::string&, const std::string&)) {
    return database.ListenToChildren(path,
                                     {this,
                                      [this, onSetting](Change change, std::string id, Snapshot setting) {
                                        // A setting that is removed in the cloud leaves its entry
                                        // here untouched. Tournaments go through
                                        // RemoveTournamentData instead, once their result is paid.
                                        if (change != Change::Removed && setting) (this->*onSetting)(id, setting.json);
                                      }},
                                     query);
  };
  listen("tournament/settings", &TournamentManager::OnTournament);
  monthsListener = listen("tournament/leaderboard", &TournamentManager::OnLeaderboard);
}

// --- Tournaments

void TournamentManager::OnTournament(const std::string& id, const std::string& json) {
  TournamentSetting setting;
  // Settings that can't be read are dropped whole, and those that were known before stay in force.
  if (const std::string error = Json::Read(json, setting); !error.empty())
    return Log::Error("[TournamentManager] " + id + ": " + error);
  // The key in the cloud is the id. It is set after reading, so nothing in the JSON can replace
  // it.
  setting.id = id;
  // Has to be asked before the next line, which puts an empty entry in the dictionary when the id
  // is new.
  const bool isNew = !tournamentDataDict.contains(id);
  Shared& tournament = tournamentDataDict[id];
  Log::Debug("[Tournament] Tournament " + id + (isNew ? " fetched" : " changed"));
  if (isNew)
    tournament = std::make_shared<TournamentData>(*this, std::move(setting));
  else
    tournament->settings = std::move(setting);

  // The start may have been moved, so the timer for the old time has to go. Otherwise the event
  // would come at the wrong moment or twice.
  starts[id].Kill();
  const double wait = tournament->CountdownTournamentTimeLeft();
  if (wait > 0)
    starts[id] = Later(this, static_cast<float>(wait), [this, id] {
      // Looked up by id again, as the tournament may have been removed during the wait.
      if (const Shared begun = GetTournamentData(id)) NewTournamentCountdownStarted(*begun);
    });
  // Comes last, so that listeners find the tournament in the dictionary with its timer set.
  // Changes to a known one don't raise this event.
  if (isNew) NewTournamentAdded(*tournament);
}

TournamentManager::Shared TournamentManager::GetTournamentData(const std::string& id) const {
  const auto found = tournamentDataDict.find(id);
  return found == tournamentDataDict.end() ? nullptr : found->second;
}

// A small one that runs is for beginners alone: who is in it sees no other.
std::vector<TournamentManager::Shared> TournamentManager::GetAllTournamentData() const {
  const std::string& joined = SaveManager::privateData().miniTournamentJoined;
  // Having joined one small tournament ends being a beginner, whatever the level. So at level 12 a
  // running small one is offered, but after joining only the joined one can still match.
  const bool isBeginner = SaveManager::publicData().currentLevelPlayed < 30 && joined.empty();
  std::vector<Shared> shown;
  for (const auto& [id, tournament] : tournamentDataDict) {
    const bool isMine = id == joined;
    // A small tournament that is over is listed only for the player who joined it, while regular
    // ones are listed at any time.
    if (!tournament->settings.IsMini() || (isMine && tournament->IsTournamentEnded())) shown.push_back(tournament);
    if (tournament->settings.IsMini() && tournament->IsTournamentOnGoing() && (isMine || isBeginner))
      return {tournament};
  }
  return shown;
}

bool TournamentManager::HasUnlocked(const TournamentSetting& tournament) {
  return SaveManager::publicData().currentLevelPlayed >=
         (tournament.IsMini() ? LEVEL_TO_UNLOCK_MINI_TOURNAMENT : LEVEL_TO_UNLOCK_REG_TOURNAMENT);
}

std::vector<TournamentManager::Shared> TournamentManager::GetEarning() const {
  std::vector<Shared> earning = GetAllTournamentData();
  // The list is a copy, so erasing here leaves the dictionary alone. A locked tournament may earn
  // points, but it isn't told of here.
  std::erase_if(earning, [](const Shared& one) { return !one->EarnsPoints() || !HasUnlocked(one->settings); });
  return earning;
}

bool TournamentManager::IsAnyTournamentActive() const {
  const std::vector<Shared> all = GetAllTournamentData();
  const auto first = std::ranges::find_if(all, &TournamentData::IsTournamentOnGoing);
  return first != all.end() && (*first)->myTournamentData;
}

std::vector<TournamentManager::Shared> TournamentManager::Entered() const {
  std::vector<Shared> entered;
  for (const auto& [id, tournament] : tournamentDataDict)
    if (tournament->myTournamentData) entered.push_back(tournament);
  return entered;
}

// Ids and scores both walk Entered in the same order, so they match by position: "a,b" here goes
// with "120,40" from GetAllTournamentScore.
std::string TournamentManager::GetAllTournamentID() const {
  std::string ids;
  for (const Shared& tournament : Entered()) ids += (ids.empty() ? "" : ",") + tournament->settings.id;
  return ids;
}

std::string TournamentManager::GetAllTournamentScore() const {
  std::string points;
  for (const Shared& tournament : Entered())
    points += (points.empty() ? "" : ",") + std::to_string(tournament->myTournamentData->progress);
  return points;
}

int TournamentManager::GetOneTournamentScore() const {
  const std::vector<Shared> entered = Entered();
  // Zero is a real score, so having no entry is told by -1.
  return entered.empty() ? -1 : entered.front()->myTournamentData->progress;
}

// --- The month's list

void TournamentManager::OnLeaderboard(const std::string& id, const std::string& json) {
  LeaderboardSetting setting;
  if (const std::string error = Json::Read(json, setting); !error.empty())
    return Log::Error("[TournamentManager] " + id + ": " + error);
  setting.id = id;
  leaderboardSettingDict[id] = std::move(setting);
}

bool TournamentManager::AreMonthsAwaited() const { return BackendManager::IsAwaited(monthsListener); }

std::string TournamentManager::LeaderboardId(int monthsBack) {
  // The argument counts months backwards, so it is negated: 0 asks for this month and 1 for the
  // one before. Keys of the dictionary have to be in lower case to be found.
  return Utilities::ToLower(ServerClock().GetPreviousMonthAndYear(-monthsBack));
}

const LeaderboardSetting* TournamentManager::GetCurrentLeaderboardSetting() const {
  // Which month it is can't be told before the server's time is known.
  if (!outside->isServerTimeKnown()) return nullptr;
  const auto find = [this](int monthsBack) {
    const auto found = leaderboardSettingDict.find(LeaderboardId(monthsBack));
    return found == leaderboardSettingDict.end() ? nullptr : &found->second;
  };
  const LeaderboardSetting *present = find(0), *last = find(1);
  const DateTime now = outside->now();
  // Both ends count as within the month. Outside them last month's list is preferred until its
  // prize is claimed.
  if (present && present->startDate <= now && now <= present->endDate) return present;
  const auto& claimed = SaveManager::privateData().claimedLeaderboardID;
  const bool isLastClaimed = last && std::ranges::find(claimed, last->id) != claimed.end();
  // Once last month is claimed, this month's setting is given even before its start, provided that
  // it is known.
  return isLastClaimed && present ? present : last;
}

std::vector<LeaderboardSetting> TournamentManager::GetAllLeaderboardSettings() const {
  std::vector<LeaderboardSetting> all;
  for (const auto& [id, month] : leaderboardSettingDict) all.push_back(month);
  return all;
}

std::vector<LeaderboardSetting> TournamentManager::GetAvailableLeaderboardSettings() const {
  std::vector<LeaderboardSetting> running = GetAllLeaderboardSettings();
  std::erase_if(running, [now = outside->now()](const LeaderboardSetting& month) {
    return now < month.startDate || month.endDate < now;
  });
  return running;
}
