/*
 * Keeps one tournament in step with the cloud: its times, the player's entry, the room with the
 * rivals and the points. Loading goes from the player's entry to the room, and from there to the
 * ranking; without a room it ends with the number of participants. Points are added here first,
 * recorded in the save and then sent as a total, so a later read can restore what didn't arrive.
 * The methods that build room paths, rank or send need myTournamentData, which the first
 * successful read of the entry creates.
 */
#include "social/tournaments/TournamentData.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "backend/cloud/BackendManager.h"
#include "engine/JsonRecords.h"
#include "engine/Log.h"
#include "engine/Tween.h"
#include "foundation/Outside.h"
#include "foundation/RewardTexts.h"
#include "foundation/Rewards.h"
#include "foundation/SaveManager.h"
#include "services/LocalNotificationManager.h"
#include "services/WrapperClass.h"
#include "shell/Constants.h"
#include "shell/language/LocalizationTable.h"
#include "social/tournaments/TournamentManager.h"

namespace {

// Serves as a measure of how far the player has moved on since the room was last read.
int LevelsWon() { return SaveManager::publicData().currentLevelPlayed; }

}  // namespace

// The manager is kept by reference, so it must outlive the tournament.
TournamentData::TournamentData(TournamentManager& manager, TournamentSetting settings)
    : settings(std::move(settings)), manager(manager) {}

// --- Where it stands

bool TournamentData::IsTournamentInCountdown() const {
  const DateTime now = outside->now();
  return settings.countdownStartDate <= now && now <= settings.startDate;
}
// Both ends belong to it: at startDate itself the countdown holds as well, and at endDate the race
// still goes on.
bool TournamentData::IsTournamentOnGoing() const {
  const DateTime now = outside->now();
  return settings.startDate <= now && now <= settings.endDate;
}
bool TournamentData::IsTournamentEnded() const { return settings.endDate < outside->now(); }
bool TournamentData::IsTournamentClosed() const {
  return IsTournamentHasClosedRegistration() && settings.closeDate < outside->now();
}
// A maximum of -1 means no limit.
bool TournamentData::IsMaxParticipantExceeded() const {
  return settings.maxParticipant != -1 && numOfTournamentParticipants >= settings.maxParticipant;
}
// In seconds, and below zero once the start has passed.
double TournamentData::CountdownTournamentTimeLeft() const { return settings.startDate - outside->now(); }
double TournamentData::TournamentTimeLeft() const { return settings.endDate - outside->now(); }

// --- Where the player stands

int TournamentData::Place() const {
  const auto mine = std::ranges::find(ranking, outside->userId(), &UserTournamentData::userId);
  return mine == ranking.end() ? -1 : static_cast<int>(mine - ranking.begin()) + 1;
}

// Equal points share a rank, and each higher score counts once: with 90, 90, 70 and 50, a progress
// of 70 has rank 2, not 3. A progress that nobody in the ranking has gives -1.
int TournamentData::GetRank(int progress) const {
  if (progress <= 0) return static_cast<int>(ranking.size());  // who hasn't played is last
  std::set<int> higher;
  bool isThere = false;
  for (const UserTournamentData& player : ranking) {
    if (player.progress > progress) higher.insert(player.progress);
    isThere |= player.progress == progress;
  }
  return isThere ? static_cast<int>(higher.size()) + 1 : -1;
}

// Until the race has started and the player has a room, the targets are those of the entry
// requirements.
const std::vector<TournamentTarget>& TournamentData::CurrentTargets() const {
  return IsTournamentInCountdown() || !HasRoom() ? settings.tournamentRequirements.tournamentTargetRequirements
                                                 : settings.targets;
}

// Null if there is no target, no condition or one that can't be read, so callers must check.
// Otherwise it points into settings and is valid only as long as they stay unchanged.
const TournamentGameCondition* TournamentData::FirstCondition() const {
  const std::vector<TournamentTarget>& targets = CurrentTargets();
  if (targets.empty() || targets.front().conditions.empty()) return nullptr;
  const TournamentGameCondition& condition = targets.front().conditions.front();
  return condition.Read() ? &condition : nullptr;
}

// --- Reading

std::string TournamentData::MyPath() const { return "tournament/" + settings.id + "/players/" + outside->userId(); }

// Needs an entry with a room; RowPath asks HasRoom first.
std::string TournamentData::RoomPath() const {
  const UserTournamentData& mine = *myTournamentData;
  return "tournament/" + settings.id + "/rooms/" + mine.RoomType() + "/roomIds/" + mine.room + "/players";
}

std::string TournamentData::RowPath() const {
  return HasRoom() ? RoomPath() + "/" + myTournamentData->userId : MyPath();
}

// The save holds the points of a single row. If its path isn't the present one, as with another
// race, they count as 0.
int TournamentData::PointsOfRecord() const {
  const auto& won = SaveManager::privateData().racePoints;
  return won && won->row == RowPath() ? won->points : 0;
}

// Also after the clock was put right.
bool TournamentData::HasJustRead() const {
  constexpr double tenMinutes = 600;
  // The distance counts in both directions, so a lastRead that lies an hour ahead is as stale as
  // one an hour ago.
  return std::abs(outside->now() - lastRead) < tenMinutes;
}

// An ended tournament gets its result at any moment, and rivals move all the time.
bool TournamentData::IsCacheGood() const {
  // A room read at level 40 serves up to level 42. A refresh of -1 rules the cache out whatever
  // else holds.
  return myTournamentData && !ranking.empty() && participantProgresslastRefresh != -1 &&
         LevelsWon() - participantProgresslastRefresh <= 2 && HasJustRead() && !(IsTournamentEnded() && Rank() == -1);
}

// With a good cache onComplete runs at once, within this call.
void TournamentData::LoadMyProgressInThisTournament(bool canUseCache, Callback<> onComplete) {
  if (canUseCache && IsCacheGood()) return onComplete();
  const auto onRead = [this, onComplete](Snapshot entry, const Failure& failure) {
    if (!failure) return OnEntryRead(entry.json, onComplete);
    Log::Warning("Failed to get Room participants Reference");
    // With an entry at hand, a failed read leaves it as it is. Without one nothing can go on, so
    // the read is repeated every ten seconds until it succeeds.
    if (myTournamentData) return;
    constexpr float aMoment = 10;
    // Reading and sending share this one timer, so starting either wait ends the other.
    nextTry.Kill();
    nextTry = Later(this, aMoment, [this, onComplete] { LoadMyProgressInThisTournament(false, onComplete); });
  };
  BackendManager::FetchDataFromRoot(MyPath(), {this, onRead});
}

// Takes in the player's entry and decides how loading goes on. An empty answer means there is no
// entry: for an ended race that is the end, for others a blank one is made so that the player can
// begin.
void TournamentData::OnEntryRead(const std::string& json, const Callback<>& onComplete) {
  if (json.empty() && IsTournamentEnded()) return onComplete();
  UserTournamentData entry;
  if (const std::string error = json.empty() ? "" : Json::Read(json, entry); !error.empty())
    return Log::Error("[TournamentData] " + settings.id + ": " + error);
  const bool isFirst = !myTournamentData;
  entry.userId = outside->userId();
  // A room that is already known survives an answer without one.
  if (entry.room.empty() && myTournamentData) entry.room = myTournamentData->room;
  if (entry.playerName.empty()) entry.playerName = SaveManager::publicData().playerName;
  myTournamentData = std::move(entry);
  // Levels may have been won while the cloud couldn't be reached, also on another device.
  if (PointsOfRecord() > myTournamentData->progress && !HasClaimed()) {
    myTournamentData->progress = PointsOfRecord();
    SendPoints();
  }
  // This must stay before SettleJoining, which would make the condition true for newcomers too. As
  // it is, earlier levels are counted for those who had joined before.
  if (isFirst && HasRoom() && IsJoiningSettled()) manager.CountEarlierLevels(*this);
  if (!json.empty()) manager.MyTournamentDataChanged(*this);
  // onComplete goes with the last step: without a room that is the count, with one it is the room,
  // and the count is then fetched without it.
  if (!HasRoom()) return FetchParticipantsCount(onComplete);
  SettleJoining();
  FetchParticipantsCount();
  LoadRoom(onComplete);
}

namespace {

// Who passes whom in a room is told in the player's language.
void HearOfRoom(std::string room) {
  // A room "a|b*" becomes "ab", then a dash and the language follow, so players of one room hear
  // it by language.
  std::erase_if(room, [](char letter) { return letter == '|' || letter == '*'; });
  Notifications().SubscribeTopic(Constants::PUSH_TOURNAMENT_RANK,
                                 room + "-" + LocalizationTable::Instance()->CurrentLanguage());
}

}  // namespace

// For mini tournaments the save remembers just the latest id, for the others every one that was
// joined.
bool TournamentData::IsJoiningSettled() const {
  return settings.IsMini() ? SaveManager::privateData().miniTournamentJoined == settings.id
                           : SaveManager::publicData().tournamentParticipated.contains(settings.id);
}

// Once for each race, as soon as its room is known: the answer to joining may have been lost.
void TournamentData::SettleJoining() {
  if (IsJoiningSettled()) return;
  PlayerData& player = SaveManager::playerData();
  std::string& mini = player.privateData.miniTournamentJoined;
  OrderedMap<std::string, int>& others = player.publicData.tournamentParticipated;
  const SaveManager::Together together;
  // The mark is what IsJoiningSettled looks for, so a later read of the entry neither takes the
  // price nor gives the reward again.
  if (settings.IsMini())
    mini = settings.id;
  else
    others[settings.id] = 1;
  // A price that is no longer covered is left out, and joining goes on: with 50 owned and a price
  // of 60 nothing is taken.
  for (const RegularData& price : settings.tournamentRequirements.CostData())
    if (Utilities::GetRegularOwned(price) >= price.amount) Utilities::SubtractRegular(price, "join_tournament");
  Utilities::AddRegular(Utilities::ParseRegular("30 infinite_life"), true, {},
                        {.freeCollectionType = "join_tournament"});
  BackendManager::UpdatePlayerData({&mini, &others}, {}, true);
  WrapperClass::LogEvent(settings.IsMini() ? "Join Mini Tour" : "Join Tournament", {}, true);
  HearOfRoom(myTournamentData->room);
}

// The count is an extra: after a failure the old number stays, and onComplete runs all the same.
void TournamentData::FetchParticipantsCount(Callback<> onComplete) {
  BackendManager::FetchDataFromRoot("tournament/" + settings.id + "/participantsCount",
                                    {this, [this, onComplete](Snapshot count, Failure failure) {
                                       std::int64_t number = 0;
                                       types::ReadNumber(count.json, number);
                                       if (!failure) numOfTournamentParticipants = static_cast<int>(number);
                                       if (!failure) manager.TournamentUserDataFetched(*this);
                                       onComplete();
                                     }});
}

// One who has just joined may be missing for a moment.
void TournamentData::LoadRoom(Callback<> onComplete, int triesLeft) {
  BackendManager::FetchDataFromRoot(
      RoomPath(),
      {this, [this, onComplete, triesLeft](Snapshot room, Failure failure) {
         OrderedMap<std::string, UserTournamentData> rows;
         const std::string error = room ? Json::ReadEach(room.json, rows) : "";
         if (failure || !error.empty()) return Log::Warning("Failed to get Room participants Reference");
         // With 3 tries left and the player missing, it reads up to three times, a second apart.
         // The last answer is taken even without the player, whom Rank then adds.
         if (!rows.contains(outside->userId()) && triesLeft > 1)
           return void(Later(this, 1, [this, onComplete, triesLeft] { LoadRoom(onComplete, triesLeft - 1); }));
         std::vector<UserTournamentData> players;
         for (auto& [id, player] : rows) {
           // The row's key is the user id, and Rank finds the player by it.
           player.userId = id;
           players.push_back(std::move(player));
         }
         // The ranking and the marks of freshness are set before anyone is told, so that listeners
         // see the new state.
         Rank(std::move(players));
         participantProgresslastRefresh = LevelsWon();
         lastRead = outside->now();
         manager.TournamentUserDataFetched(*this);
         onComplete();
       }});
}

// The player always stands among them and, until the places are final, with all points.
void TournamentData::Rank(std::vector<UserTournamentData> players) {
  // Inserts the player's own entry if it is missing, so mine points to a row in either case.
  auto mine = std::ranges::find(players, myTournamentData->userId, &UserTournamentData::userId);
  if (mine == players.end()) mine = players.insert(mine, *myTournamentData);
  // A room may lag behind: with 120 in its row and 150 here, the player is ranked with 150.
  if (Rank() == -1) mine->progress = std::max(mine->progress, myTournamentData->progress);
  // Stable, so players with equal points keep the order they came in.
  std::ranges::stable_sort(players, std::greater(), &UserTournamentData::progress);
  ranking = std::move(players);
}

// --- Writing

void TournamentData::UpdateMyTournamentPlayerData(const std::string& member, const std::string& json,
                                                  Callback<Failure> onComplete) {
  BackendManager::UpdateData({{MyPath() + "/" + member, json}}, std::move(onComplete));
}

// For the rivals the room has a copy. Before there is a room, the cloud hears who it is.
CloudValues TournamentData::Entry() const {
  const PublicData& player = SaveManager::publicData();
  CloudValues values;
  // Three values go to each path. With a room this runs twice, for the player's entry and for the
  // row in the room; without one RowPath would be MyPath again, so once is enough.
  const auto add = [&](const std::string& path) {
    values.emplace_back(path + "/progress", Json::Write(myTournamentData->progress));
    values.emplace_back(path + "/hasFreeDecor", Json::Write(player.hasUploadedFreeDecor));
    values.emplace_back(path + "/profileFaceName", Json::Write(player.profileFaceName));
  };
  add(MyPath());
  if (HasRoom()) return add(RowPath()), values;
  values.emplace_back(MyPath() + "/playerName", Json::Write(player.playerName));
  values.emplace_back(MyPath() + "/facebookId", Json::Write(player.socialId));
  values.emplace_back(MyPath() + "/currentLeague", Json::Write(player.currentLeague));
  return values;
}

// The total, so that nothing counts twice when an answer was lost. A refusal tells that another device has won more.
void TournamentData::SendPoints() {
  nextTry.Kill();
  BackendManager::UpdateData(Entry(), {this, [this](const Failure& failure) {
                                         constexpr float halfMinute = 30;
                                         if (!failure) return;
                                         // After any failure the ranking here may be wrong, so the
                                         // next load has to ask the cloud. A final refusal stops
                                         // there, other failures are tried again after half a
                                         // minute with the points of that moment, since Entry is
                                         // built anew.
                                         Outdate();
                                         if (failure.isFinal) return;
                                         nextTry = Later(this, halfMinute, [this] { SendPoints(); });
                                       }});
}

// Near the top the rivals are read anew: there each point counts.
void TournamentData::UpdateMyTournamentDataProgress(int amount) {
  int& points = myTournamentData->progress;
  points = std::max(points, PointsOfRecord()) + amount;
  // An index from 0, so 2 is the third row. If that player has 140, a total of 150 outdates the
  // cache, and so does a ranking of at most two.
  constexpr std::size_t third = 2;
  if (ranking.size() <= third || points >= ranking[third].progress) Outdate();
  // points refers to the entry itself, so the ranking already uses the new total, and the player
  // moves up before any answer.
  if (!ranking.empty()) Rank(std::move(ranking));
  // Recorded before sending: if the cloud can't be reached, OnEntryRead finds the higher total
  // here and sends it again.
  SaveManager::privateData().racePoints = {.row = RowPath(), .points = points};
  SendPoints();
}
