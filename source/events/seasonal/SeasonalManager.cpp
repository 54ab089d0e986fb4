/*
 * Keeps the current season: it fetches the data from the cloud, decides whether the season runs
 * and whether the player takes part, and hands out its coupons. Data goes through OnFetched and
 * AssignSeasonData to Join, which gives the player a progress entry, and then to BeginRoom, which
 * renews the room's gifts. Available means that the season runs and can be shown; active also
 * needs the unlock level and the progress entry. Coupons from bombs that can't be paid yet because
 * the answer is awaited are kept until it comes.
 */
#include "events/seasonal/SeasonalManager.h"

#include <algorithm>
#include <exception>
#include <utility>

#include "backend/cloud/BackendManager.h"
#include "board/GameStatus.h"
#include "economy/currencies/SeasonalCurrencyManager.h"
#include "engine/Classes.h"
#include "engine/EnumNames.h"
#include "engine/Files.h"
#include "engine/Json.h"
#include "engine/Log.h"
#include "foundation/CooldownManager.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "foundation/Requirements.h"
#include "foundation/RewardTexts.h"
#include "foundation/SaveManager.h"
#include "foundation/Utilities.h"
#include "services/WrapperClass.h"
#include "shell/Core.h"
#include "shell/Settings.h"
#include "vaza/rooms/ClientRoomData.h"
#include "vaza/rooms/RoomUtilities.h"

template struct Registered<SeasonalManager>;

// Needs a running Core with its seasonal manager, as both pointers are used unchecked.
SeasonalManager& Season() { return *Core::Instance()->seasonalManager; }

// The name of the sprite isn't among the fields: AssignSeasonData sets it after reading.
void SeasonalData::Describe(Fields& f) {
  f("seasonType", seasonType)("startDate", startDate)("endDate", endDate)("minVersionAmazon", minVersion.Amazon);
  f("minVersionGooglePlay", minVersion.GooglePlay)("minVersionHuawei", minVersion.Huawei);
}

namespace {

constexpr const char* coupon = "seasonal_coupon";

RegularData CouponReward(int amount) {
  return Utilities::ParseRegular(std::to_string(amount) + " seasonal_currency").front();
}

// A quest of the week that gives coupons once a day.
struct Quest {
  std::string_view name;
  int coupons;
  const char* source;
  const char* report;
  // These point into the progress of one season, so each season keeps its own claims for both
  // quests.
  DateTime SeasonalProgress::* resetDate;
  bool SeasonalProgress::* isClaimed;
};

constexpr Quest quests[]{
    {"monday", SeasonalManager::MONDAY_FUNDAY_REWARD, "booster_jars", "earn_coupon_BJ",
     &SeasonalProgress::vivuzuDediduSeasonalResetDate, &SeasonalProgress::vivuzuDediduSeasonalClaimed},
    {"whoopee", SeasonalManager::WHOOPEE_WEDNESDAY_REWARD, "cookie_rush", "earn_coupon_CR",
     &SeasonalProgress::divevidUzaziruvuSeasonalResetDate, &SeasonalProgress::divevidUzaziruvuSeasonalClaimed},
};

// A new day gives the quest's coupons again.
void CheckResetCondition(const Quest& quest, SeasonalProgress& progress) {
  const DateTime now = outside->now();
  // The date is the next midnight after the last reset. Set on Monday at 15:00 it is Tuesday at
  // 0:00, and the first check from then on frees the claim again.
  if (progress.*quest.resetDate > now) return;
  progress.*quest.resetDate = now.Date().AddDays(1);
  progress.*quest.isClaimed = false;
  SaveManager::SaveGame();
}

}  // namespace

RegularData SeasonalManager::LOTDRewardData() { return CouponReward(LOTD_REWARD); }
RegularData SeasonalManager::movesCollectorRewardData() { return CouponReward(MOVES_COLLECTOR_REWARD); }

// --- The season

bool SeasonalManager::isAnySeasonAvailable() const { return WasAvailable(outside->now()); }

bool SeasonalManager::WasAvailable(DateTime moment) const {
  // The start belongs to the season, the end doesn't. The season also stays unavailable while the
  // app is too old or the icon of the coupons can't be found.
  return seasonalData && moment >= seasonalData->startDate && moment < seasonalData->endDate && IsNewEnough() &&
         Core::Instance()->IconSprite(seasonalData->spriteName);
}

bool SeasonalManager::isActive() const { return WasActive(outside->now()); }

bool SeasonalManager::WasActive(DateTime moment) const {
  // Join creates the entry, so a player who has not joined isn't active even in a running season.
  return WasAvailable(moment) && hasUnlocked() &&
         SaveManager::privateData().seasonalProgress.contains(currentSeasonType);
}

bool SeasonalManager::hasUnlocked() const { return SaveManager::publicData().currentLevelPlayed >= LEVEL_TO_UNLOCK; }

bool SeasonalManager::isLastThreeDays() const {
  constexpr double threeDays = 3 * 86400;
  // Also true once the season is over, since the time left is negative then.
  return seasonalData && TimeLeft() <= threeDays;
}

double SeasonalManager::CountdownTime() const { return seasonalData ? seasonalData->startDate - outside->now() : 0; }
double SeasonalManager::TimeLeft() const { return seasonalData ? seasonalData->endDate - outside->now() : 0; }

std::string SeasonalManager::CountdownText() const {
  const bool isComing = CountdownTime() > 0;
  const std::string text = isComing ? outside->translate("seasonal_decor_announcement_2", "Starting in {0}")
                                    : outside->translate("seasonal_decor_announcement_3", "Ends in {0}");
  const double seconds = isComing ? CountdownTime() : TimeLeft();
  return Utilities::Replace(text, "{0}", CooldownManager::GetCooldownTextFromTimeLeft(seconds));
}

bool SeasonalManager::IsNewEnough() const {
  return seasonalData && Utilities::IsCurrentVersionEnough(seasonalData->minVersion.ForThisStore());
}

const ClientRoomDataRow* SeasonalManager::currentSeasonDataRow() const { return ClientRoomData::Instance().Find(ROOM); }

bool SeasonalManager::shouldShowAnnouncement() const {
  const ClientRoomDataRow* row = currentSeasonDataRow();
  if (!hasUnlocked() || !seasonalData || !row) return false;
  const ClientRoomData& rooms = ClientRoomData::Instance();
  const std::string room = std::to_string(ROOM);
  // The announcement waits until all three pictures of the room are there.
  for (const std::string& picture : {"client_bg_" + room, row->ClientSprite, "client_title_bar_" + room})
    if (!rooms.ClientSprite(picture)) return false;
  if (!IsNewEnough()) return false;
  // Until the season ends, hasShowAnnouncement decides. After that it is the saved flag that Join
  // sets, so only players who joined a season are told of its end.
  return TimeLeft() > 0 ? !hasShowAnnouncement : SaveManager::privateData().canShowSeasonalEndedAnnouncement;
}

// --- After it

namespace {

bool CanBeEntered(int room) {
  const ClientRoomDataRow* row = ClientRoomData::Instance().Find(room);
  // The room indexes the unlocked list directly, so it must lie within that list; LeaveRoom starts
  // at its last entry and counts down to 0.
  return row && row->RoomType == RoomType::REGULAR && SaveManager::publicData().roomUnlocked[room] &&
         Utilities::IsDecorDownloaded(room) && Utilities::CheckRequirements(row->RequirementRoom, row->Requirement);
}

}  // namespace

// Moves the player to the highest room that can be entered. Returns false and changes nothing if
// the player is elsewhere, has completed the season's room, or no other room can be entered.
bool SeasonalManager::LeaveRoom() {
  PublicData& player = SaveManager::publicData();
  if (player.currentRoom != ROOM || Utilities::CheckDecorCategoryComplete(ROOM)) return false;
  int room = static_cast<int>(player.roomUnlocked.size()) - 1;
  while (room >= 0 && !CanBeEntered(room)) --room;
  if (room < 0) return false;
  player.currentRoom = room;
  SaveManager::SaveGame();
  return true;
}

void SeasonalManager::LeaveRoomWhenOver() const {
  // As long as the news of the season's end is still to be shown, the player stays in the room.
  const bool isTold = TimeLeft() > 0 || !SaveManager::privateData().canShowSeasonalEndedAnnouncement;
  if (seasonalData && !isAnySeasonAvailable() && isTold) LeaveRoom();
}

// --- Coupons of the quests

bool SeasonalManager::IsActiveAndCanClaim(std::string_view name) { return isActive() && CanClaim(name); }

bool SeasonalManager::CanClaim(std::string_view name) const {
  const Quest* quest = std::ranges::find(quests, name, &Quest::name);
  if (quest == std::end(quests)) return false;
  // The index creates an entry if there is none, and WasActive takes an entry as a sign of having
  // joined. IsActiveAndCanClaim therefore asks isActive first.
  SeasonalProgress& progress = SaveManager::privateData().seasonalProgress[currentSeasonType];
  // Must come before the flag is read, or yesterday's claim would still block today's. It can save
  // the game, so even asking may write.
  CheckResetCondition(*quest, progress);
  return !(progress.*quest->isClaimed);
}

bool SeasonalManager::TryClaimReward(std::string_view name, bool useAnim) {
  // hasLevelBegun lets a level that began during the season still bring its coupons after the end.
  if (!(isActive() || hasLevelBegun) || !CanClaim(name)) return false;
  // The name is known to exist here, because CanClaim returns false for unknown ones.
  const Quest& quest = *std::ranges::find(quests, name, &Quest::name);
  // Keeps the coupons and the mark that they were claimed together, as one without the other would
  // allow a second claim or lose the coupons.
  const SaveManager::Together together;
  Coupons().Add(quest.coupons, useAnim, {}, {}, quest.source);
  SaveManager::privateData().seasonalProgress[currentSeasonType].*quest.isClaimed = true;
  SaveManager::SaveGame();
  WrapperClass::LogEvent(quest.report);
  return true;
}

// --- Coupons of levels

// Outside a season they would pile up and pay the next one's room at once.
int SeasonalManager::AddVoucherFromDestroyedBooster() {
  const int coupons = GameStatus::Instance().CurrentSessionStatus()[Status::generate_keys];
  // These are only set aside and the level reports 0 for them; OnFetched settles them when the
  // answer comes.
  if (!PaysLevel() && IsAwaited()) keptCoupons += coupons;
  if (!PaysLevel()) return 0;
  Coupons().Add(coupons);
  return coupons;
}

// --- Start

void SeasonalManager::Init(Callback<bool> onComplete) {
  // The callback gets true in every case, also when nothing was fetched or the fetch failed. It
  // tells that the start may go on, not that there is a season.
  if (initialized || !*BackendManager::IsInitialized) return onComplete(true);
  BackendManager::FetchSeasonalData({this, [this, onComplete](Snapshot snapshot, Failure failure) {
                                       OnFetched(snapshot, failure);
                                       onComplete(true);
                                     }});
}

void SeasonalManager::FetchIfChanged() {
  if (!hasUnlocked() || Settings::Get().targetPlatform == TargetPlatform::Amazon ||
      BackendManager::CheckIfCanUpdatedata())
    return;
  BackendManager::FetchSeasonalVersion({this, [this](Snapshot snapshot, Failure failure) {
                                          int current = 0;
                                          // An unchanged version is enough only if the last fetch
                                          // was answered. After a failure the same version is
                                          // fetched again.
                                          if (failure || !snapshot || !Json::Read(snapshot.json, current).empty() ||
                                              (current == version && hasAnswer))
                                            return;
                                          version = current;
                                          // Init returns at once while `initialized` is set, so it
                                          // must be cleared before the call.
                                          isFirstTimeFetchVersion = initialized = hasAnswer = false;
                                          Init({});
                                        }});
}

// What is known already stays when the cloud doesn't answer, and the next visit home asks again.
void SeasonalManager::OnFetched(const Snapshot& snapshot, const Failure& failure) {
  // A cloud that has no season has answered, too; only a failure leaves the question open.
  hasAnswer = !failure;
  if (failure || !snapshot)
    return Log::Warning("[SeasonalManager] No season: " + (failure ? failure.messages.front() : "the cloud has none"));
  AssignSeasonData(snapshot.json);
  if (seasonalData) BeginRoom();
  // This comes after AssignSeasonData, because Join may empty the purse and would take these
  // coupons with it. The exchange clears them in any case: if no season is available now, they
  // lapse.
  if (const int coupons = std::exchange(keptCoupons, 0); isAnySeasonAvailable()) Coupons().Add(coupons);
}

void SeasonalManager::InitDataFromLocal(Callback<bool> onComplete) {
  if (const auto text = Files::Read(Files::Assets() + "/SeasonalTesting.txt")) AssignSeasonData(*text);
  hasAnswer = true;
  onComplete(true);
}

// Data that can't be read or asks for no real version counts as no season.
void SeasonalManager::AssignSeasonData(const std::string& json) {
  // The old season goes first, so each early return below leaves none.
  seasonalData.reset();
  SeasonalData season;
  std::string error = Json::Read(json, season);
  try {
    // The result doesn't matter here. The call is a test whether the version can be read at all,
    // since it throws if not.
    if (error.empty()) Utilities::IsCurrentVersionEnough(season.minVersion.ForThisStore());
  } catch (const std::exception& wrong) {
    error = wrong.what();
  }
  if (season.startDate.IsUnset()) return;  // none is planned
  if (!error.empty()) return Log::Error("Seasonal Error : " + error);
  // Join uses the type as the key of the progress, so it must be set before that call.
  currentSeasonType = season.seasonType;
  season.spriteName = coupon;
  seasonalData = std::move(season);
  Join();
}

// Each season's room gives its gifts anew. One over New Year belongs to the year in which it began.
void SeasonalManager::BeginRoom() {
  PlayerData& player = SaveManager::playerData();
  PrivateData& data = player.privateData;
  const std::string id = std::string(EnumName(currentSeasonType)) + std::to_string(seasonalData->startDate.Year());
  // The exchange stores the new id and returns the old one. If they are equal, this season's room
  // has begun before and the gifts stay claimed.
  if (std::exchange(data.currentActiveSeasonalId, id) == id) return;
  // A list that doesn't reach the room has nothing to clear.
  if (data.prestigeRewardClaimed.size() > ROOM) data.prestigeRewardClaimed[ROOM].clear();
  if (data.allDecorPrestigeClaimed.size() > ROOM) data.allDecorPrestigeClaimed[ROOM] = false;
  SaveManager::ModifyLoadedVariables(player);
  SaveManager::SaveGame();
}

// The first season of its kind begins with an empty purse. It is emptied as soon as the season is announced: coupons
// are won and sold from its first second on, also in a level that began before.
void SeasonalManager::Join() {
  if (!seasonalData || TimeLeft() <= 0 || !IsNewEnough()) return;
  // Stays false for a season that is only announced, so that a later Init asks the cloud again.
  initialized = isAnySeasonAvailable();
  PrivateData& data = SaveManager::privateData();
  // Progress is kept by type, so a season of the same type that returns finds its entry and leaves
  // the purse alone.
  if (data.seasonalProgress.contains(currentSeasonType)) return;
  const SaveManager::Together together;
  data.seasonalProgress[currentSeasonType] = {};
  data.canShowSeasonalEndedAnnouncement = true;
  SeasonalCurrencyManager& coupons = Coupons();
  coupons.Subtract(coupons.GetValue());
  SaveManager::SaveGame();
}

// The player's record is a different one now, while the season's data still holds. Coupons set
// aside for the old record are dropped, and the new one goes through BeginRoom and Join, which
// change it only if it hasn't met this season yet.
void SeasonalManager::OnRecordReplaced() {
  initialized = false;
  hasShowAnnouncement = false;
  keptCoupons = 0;
  if (!seasonalData) return;
  BeginRoom();
  Join();
}
