/*
 * Holds the one live player record and moves it between the disk, the cloud's texts and the game.
 * At the start LoadGame reads the stored JSON; Init then fills in defaults, lengthens lists and
 * keeps a copy for RevertSaveGame before it marks the record as loaded. A save request may wait
 * for a delay or for the end of a Together; then the record becomes JSON text, which SaveFile
 * writes on its own thread, and the answer comes back to the waiting callbacks. PopulateSaveData
 * lays the cloud's parts over the live record, working on a copy of each.
 */
#include "foundation/SaveManager.h"

#include <algorithm>
#include <functional>
#include <map>
#include <stdexcept>
#include <utility>
#include <vector>

#include "engine/Clock.h"
#include "engine/Copier.h"
#include "engine/Fields.h"
#include "engine/Json.h"
#include "engine/JsonText.h"
#include "engine/Log.h"
#include "engine/Preferences.h"
#include "engine/Tween.h"
#include "engine/Vault.h"
#include "foundation/BalanceCheck.h"
#include "foundation/BoosterNames.h"
#include "foundation/GlobalPanelType.h"
#include "foundation/Outside.h"
#include "foundation/RecordMirror.h"
#include "foundation/RecordShape.h"
#include "foundation/SaveFile.h"

namespace {

constexpr const char* localSaveTimeKey = "local_save_time";

struct State {
  PlayerData live;
  PlayerData first;  // as it was when it became the live one
  bool isLoaded = false;
  Tween delayedSave;
  int together = 0;  // how many ask saves to wait
  bool isSaveWaiting = false;
  std::vector<Callback<bool>> onTried;  // who waits for the next save
  std::size_t awaited = 0;              // of this save and those before
};
RunState<State> state;
Object delayedSaveOwner;

void WriteSaveGameToDisk() {
  // Raised so that a save requested inside beforeSave() only sets isSaveWaiting instead of
  // entering this function again. The flag and the delayed save are dropped right after, since
  // this write includes those changes.
  ++state->together;
  outside->beforeSave();
  --state->together;
  state->isSaveWaiting = false;
  state->delayedSave.Kill();
  std::function<void(bool)> onTried;
  if (!state->onTried.empty())
    onTried = [waiting = std::exchange(state->onTried, {})](bool isWritten) {
      // Lowered before anyone is told, so a callback that asks IsAwaited() no longer finds its own
      // group counted. The min keeps the unsigned count from wrapping below zero.
      state->awaited -= std::min(state->awaited, waiting.size());
      for (const Callback<bool>& tell : waiting) tell(isWritten);
    };
  // The text is made here, on the calling thread, so the writer's thread never touches the live
  // record while the game changes it.
  SaveFile::Write(Json::Write(state->live), std::move(onTried));
  Preferences::SetText(localSaveTimeKey, Clock::LocalNow().Iso());
}

void WriteOnceAllowed() {
  if (state->together > 0)
    state->isSaveWaiting = true;
  else
    WriteSaveGameToDisk();
}

// --- Repairs

constexpr int mostCounted = 1'000'000'000;  // more comes from damage only, and couldn't be added to

// As many as AdsTarget and LevelSpendingType have members.
constexpr std::size_t adPlacements = 13, spendingTypes = 16;

// Lengthens a list, never shortens it. True when it had to.
template <class List, class Value>
bool Grow(List& list, std::size_t count, const Value& value) {
  if (list.size() >= count) return false;
  list.resize(count, value);
  return true;
}

// The same with a value for each place: one for those that come with a first variant, one for others.
bool Grow(std::vector<int>& list, const std::vector<bool>& hasFirstVariant, int with, int without) {
  if (list.size() >= hasFirstVariant.size()) return false;
  // Begins behind the stored values, which stay as they are: with {true, false, true}, 1 and 0, a
  // list {4} becomes {4, 0, 1}.
  for (std::size_t i = list.size(); i < hasFirstVariant.size(); ++i)
    list.push_back(hasFirstVariant[i] ? with : without);
  return true;
}

bool GrowRooms(PlayerData& player) {
  PrivateData& data = player.privateData;
  const std::vector<RecordShape::Room>& rooms = recordShape->rooms;
  const std::size_t count = rooms.size();

  bool changed = Grow(player.publicData.roomUnlocked, count, false);
  // `|=` and not `||`, which would skip the remaining lists after the first one that grew. These
  // outer lists must have their full length before the loop below indexes them by room.
  changed |= Grow(data.prestigePoint, count, 0);
  changed |= Grow(data.decorBoughtOrder, count, std::vector{-1});
  changed |= Grow(data.prestigeRewardClaimed, count, std::vector<bool>());
  changed |= Grow(data.allDecorPrestigeClaimed, count, false);
  changed |= Grow(data.decorItemBought, count, std::vector<int>());
  changed |= Grow(data.decorItemUnlocked, count, std::vector<int>());
  changed |= Grow(data.decorItemLevel, count, std::vector<int>());
  changed |= Grow(data.decorCategoryUnlocked, count, std::vector<bool>());
  for (std::size_t i = 0; i < count; ++i) {
    const std::vector<bool>& hasFirstVariant = rooms[i].hasFirstVariant;
    Grow(data.prestigeRewardClaimed[i], static_cast<std::size_t>(rooms[i].prestigeRewards), false);
    // A piece with a first variant starts as bought and unlocked at level 0. The others start at
    // 0, 0 and -1, so their level differs from that of a piece already there.
    changed |= Grow(data.decorItemBought[i], hasFirstVariant, 1, 0);
    changed |= Grow(data.decorItemUnlocked[i], hasFirstVariant, 1, 0);
    changed |= Grow(data.decorItemLevel[i], hasFirstVariant, 0, -1);
    changed |= Grow(data.decorCategoryUnlocked[i], hasFirstVariant.size(), false);
  }
  return changed;
}

// Until the first dialogue was shown the game hasn't really begun, unless money was spent or a present taken.
void ResetUnstartedGame(PlayerData& player) {
  PrivateData& data = player.privateData;
  // The empty check guards the look at [0]. A level played also counts as begun; otherwise the
  // balances below would be set back at each start.
  if (data.dialogueShowed.empty() || data.dialogueShowed[0] || player.publicData.currentLevelPlayed ||
      !data.purchasedIAPs.empty() || !data.paidClaims.empty())
    return;
  data.totalCoins = SaveManager::INITIAL_COINS;
  data.totalGems = 0;
  data.lives = 5;
  BalanceCheck::Forget();
}

bool SetFirstDay(PlayerData& player) {
  if (!player.publicData.firstDayPlayed.IsUnset()) return false;
  // Only a record with neither day is a new player's. When just the public day is missing, it is
  // taken from the private part, and the analytics flag stays as it was.
  const bool isNew = player.privateData.firstDayPlayed.IsUnset();
  player.publicData.firstDayPlayed = isNew ? Clock::UtcNow() : player.privateData.firstDayPlayed;
  if (isNew) player.privateData.shouldReportCustomAnalytics = true;
  return true;
}

// --- The cloud's copy

// The records inside a part, by their keys, also those that may be absent.
struct RecordFinder final : Fields {
  void Field(const char* name, const Type& type, void* member) override {
    // Keeps addresses inside the described part, so that part must neither move nor end while
    // `found` is in use.
    if (type.kind == Type::Kind::Record || type.kind == Type::Kind::Optional) found[name] = {&type, member};
  }
  std::map<std::string, std::pair<const Type*, void*>> found;
};

// Records that the text brings are replaced whole, like lists: what it leaves out of them is unset. One that may be
// absent is absent if the text lacks it, since the cloud has no node for it then.
template <class Part>
void UnsetRecordsIn(std::string_view json, Part& part) {
  std::map<std::string, JsonText> sent;
  // A text that can't be read changes nothing here; ReadPart reads it again and reports the error.
  if (!Json::Read(json, sent).empty()) return;
  Part unset;
  RecordFinder records, unsetRecords;
  part.Describe(records);
  unset.Describe(unsetRecords);
  for (const auto& [name, record] : records.found)
    if (record.first->kind == Type::Kind::Optional || (sent.contains(name) && sent[name] != JsonText())) {
      const auto& [type, member] = unsetRecords.found[name];
      // Only a type description and an address are known here, so a plain assignment isn't
      // possible. The unset value is written as JSON and read over the record instead.
      Json::Read(Json::Write(*type, member), *type, record.second);
    }
}

template <class Part>
bool ReadPart(std::string_view json, Part& part, const std::string& failure, const std::string& event) {
  if (json.empty()) return true;
  Part copy = part;
  // Both steps work on the copy, so a text that fails halfway leaves the real part untouched.
  // Unsetting must come first, or it would wipe what the text brought.
  UnsetRecordsIn(json, copy);
  const std::string error = Json::Read(json, copy);
  if (error.empty()) {
    part = std::move(copy);
    return true;
  }
  Log::Error(failure + error);
  outside->report(event);
  return false;
}

}  // namespace

RunState<bool> SaveManager::playerDataFetched;
RunState<bool> SaveManager::forceLoadServerData;
RunState<bool> SaveManager::shouldSyncData;

PlayerData& SaveManager::playerData() {
  if (!state->isLoaded) Init(LoadGame());
  return state->live;
}

bool SaveManager::IsLoaded() { return state->isLoaded; }

std::optional<PlayerData> SaveManager::LoadGame() {
  PlayerData player;
  const bool isRead = SaveFile::Load([&](std::string_view json) {
    // SaveFile::Load may call this twice, for the newest save and the one before. What a failed
    // first try filled in must not remain in the second.
    player = {};
    const std::string error = Json::Read(json, player);
    // SaveFile::Load catches std::runtime_error and goes on to the save before; an exception
    // outside that family would end the loading.
    if (!error.empty()) throw std::runtime_error(error);
  });
  return isRead ? std::optional(std::move(player)) : std::nullopt;
}

void SaveManager::Init(std::optional<PlayerData> loaded, Callback<bool> onDone) {
  if (!loaded) {
    loaded.emplace();
    Preferences::DeleteAll();
    Preferences::Flush();
  }
  RecordMirror::Begin(*loaded);
  // Defaults must come before the lengthening. An empty currentAmulet gets its 4s and 3s here, and
  // the first room is unlocked; if Grow came first, it would fill them with 0 and false, and they
  // would no longer be empty.
  SetDefaultPlayerDataValue(*loaded);
  *shouldSyncData = ModifyLoadedVariables(*loaded);
  // Taken after the repairs, so a revert keeps them, and before the move below empties the source.
  // A plain assignment would leave both records pointing to the same tournamentWinningCounts list.
  state->first = CopyRecord(*loaded);
  state->live = std::move(*loaded);
  // Until now playerData() would start loading again, which is why the steps above get the record
  // as a parameter. From here on SaveGame accepts requests.
  state->isLoaded = true;
  BalanceCheck::Forget();
  onDone(true);
}

void SaveManager::SetDefaultPlayerDataValue(PlayerData& player) {
  PrivateData& data = player.privateData;
  PublicData& shown = player.publicData;

  if (player.device.empty()) player.device = Vault::RandomId();
  if (data.currentAmulet.empty()) data.currentAmulet = {4, 4, 4, 4, 3, 3, 3};
  if (shown.roomUnlocked.empty()) shown.roomUnlocked = {true};
  // 25 is for a record without a size. With 27 pieces stored, the next step raises it to 27.
  if (data.totalAvailableFreeDecorInventory <= 0) data.totalAvailableFreeDecorInventory = 25;
  // Prizes come to a full inventory, too: it grows with them, so that who sells one piece can buy another.
  data.totalAvailableFreeDecorInventory =
      std::max(data.totalAvailableFreeDecorInventory, static_cast<int>(data.freeDecorSaveDatas.size()));
  // Two numbers at the upper bound add up to 2,000,000,000, which still fits a 32-bit int. A
  // negative one, such as -3, becomes 0.
  for (int* number : {&shown.currentRoom, &shown.currentLevelPlayed, &data.currentChallengingLevel,
                      &player.consecutiveFailCount, &data.totalLoginDays, &data.lastDayLoginBonusClaimed,
                      &data.lastIndexLoginBonusClaimed, &data.questStatus, &data.vivuzuDediduStep,
                      &data.divevidUzaziruvuStep, &data.movesCollectorCurrentMovesCount, &data.levelofthedayTierRewards,
                      &data.totalGems, &data.totalPoints, &data.lives, &data.totalStars, &data.starBoxProgress})
    *number = std::clamp(*number, 0, mostCounted);
  for (int& owned : data.currentAmulet) owned = std::clamp(owned, 0, mostCounted);
  data.totalCoins = std::clamp<double>(data.totalCoins, 0, mostCounted);
  player.addedTime = std::max<std::int64_t>(player.addedTime, 0);

  if (data.currentLeague.empty()) data.currentLeague = "Wooden";
  if (shown.currentLeague.empty()) shown.currentLeague = data.currentLeague;
  if (!data.tournamentWinningCounts) data.tournamentWinningCounts = std::make_shared<std::vector<int>>(3);
  if (!shown.tournamentWinningCounts) shown.tournamentWinningCounts = data.tournamentWinningCounts;
}

bool SaveManager::ModifyLoadedVariables(PlayerData& player) {
  PrivateData& data = player.privateData;
  bool changed = Grow(data.limitAdsBonusCounter, adPlacements, 0);
  changed |= Grow(data.currentNormalLvlSpending, spendingTypes, 0);
  changed |= Grow(data.currentAmulet, boosterNames.size(), 0);
  changed |= Grow(data.dialogueShowed, static_cast<std::size_t>(recordShape->dialogues), false);
  changed |= Grow(data.calendarEventRewardClaimed, static_cast<std::size_t>(recordShape->calendarDays), false);
  changed |= GrowRooms(player);
  ResetUnstartedGame(player);
  // The flag is stored with the record, so the points are given once: a player who has spent them
  // all doesn't get another 40 at the next start.
  if (!data.hasReceivedDefaultValuePoints) {
    data.hasReceivedDefaultValuePoints = true;
    data.totalPoints = INITIAL_POINTS;
    changed = true;
  }
  changed |= SetFirstDay(player);
  if (data.hasBoughtFreeDecorFreeItem.empty())
    for (int category : recordShape->freeItemCategories) {
      data.hasBoughtFreeDecorFreeItem[std::to_string(category)] = false;
      changed = true;
    }
  if (changed) RecordMirror::NoteRepair();
  return changed;
}

int SaveManager::AvailableRoomCount() { return static_cast<int>(recordShape->rooms.size()); }

void SaveManager::RevertSaveGame() {
  // Copied, not moved, so that it can be done again. PopulateSaveData doesn't renew `first`, so a
  // revert undoes the cloud's parts, too.
  state->live = CopyRecord(state->first);
  BalanceCheck::Forget();
}

void SaveManager::SaveGame(bool writeImmediately) {
  if (!state->isLoaded || !outside->canSave()) return;
  if (writeImmediately) return WriteOnceAllowed();
  // Each request starts the wait anew: requests at 0 and 0.3 seconds give one write at 0.8.
  state->delayedSave.Kill();
  state->delayedSave = Later(&delayedSaveOwner, 0.5f, WriteOnceAllowed);
}

void SaveManager::SaveGameAndTell(Callback<bool> onTried) {
  // Queued before the request, because a write that happens at once takes the list with it. If the
  // request is dropped, the callback stays for the next save.
  state->onTried.push_back(std::move(onTried));
  ++state->awaited;
  SaveGame();
}

// `awaited` counts the callbacks still queued and those handed over with a write. With two handed
// over and one queued, 3 > 1 is true; with one merely queued, 1 > 1 is false.
bool SaveManager::IsAwaited() { return state->awaited > state->onTried.size(); }

SaveManager::Together::Together() { ++state->together; }
SaveManager::Together::~Together() {
  // When several are nested, only the end of the outermost one writes, and only if a save was
  // requested meanwhile.
  if (--state->together == 0 && state->isSaveWaiting) WriteSaveGameToDisk();
}

void SaveManager::Finish() {
  // A save still in its delay is written now, even while a Together is open.
  if (!state->delayedSave.Done()) WriteSaveGameToDisk();
  SaveFile::Finish();
}

DateTime SaveManager::GetLocalSaveTime() {
  DateTime time = DateTime::Epoch();
  DateTime::ParseIso(Preferences::GetText(localSaveTimeKey), time);
  return time;
}

bool SaveManager::DoesSaveGameExist() { return SaveFile::Exists(); }

bool SaveManager::DeleteSaveGame() {
  if (!SaveFile::Delete()) {
    Log::Error("[SaveManager] The save can't be deleted");
    return false;
  }
  // The empty optional begins a new player. This comes only after the deletion has succeeded, so a
  // failure leaves the live record and the preferences alone.
  Init({});
  return true;
}

SaveManager::PartsRead SaveManager::PopulateSaveData(std::string_view privateJson, std::string_view publicJson,
                                                     std::string_view socialJson, Callback<bool> onComplete) {
  PlayerData& player = playerData();
  if (privateJson.empty() || publicJson.empty()) *shouldSyncData = true;
  if (!privateJson.empty()) player.privateData.hasForeignBalance = false;  // the copy tells by itself
  const PartsRead read{
      ReadPart(privateJson, player.privateData, "Populate Private data Error : ", "private data failed"),
      ReadPart(publicJson, player.publicData, "Populate Public data Error : ", "public data failed"),
      ReadPart(socialJson, player.socialData, "Populate Social data Error : ", "social data failed")};
  // Gets the record as the cloud's texts left it, before defaults and bounds are applied to it.
  RecordMirror::Begin(player, privateJson, publicJson);
  SetDefaultPlayerDataValue(player);
  BalanceCheck::Forget();
  // An empty text counts as read, so three empty ones give true as well.
  onComplete(read.privateData || read.publicData || read.socialData);
  return read;
}

void SaveManager::SetCurrencyValue(GlobalPanelType currency, int value) {
  PrivateData& data = playerData().privateData;
  if (currency == GlobalPanelType::Point) data.totalPoints = value;
  if (currency == GlobalPanelType::Gem) data.totalGems = value;
  if (currency == GlobalPanelType::Money) data.totalCoins = value;
  // Balances set directly, not added to or subtracted from, are followed by this call, as in Init
  // and RevertSaveGame.
  BalanceCheck::Forget();
  SaveGame();
}
