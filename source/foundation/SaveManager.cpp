#include "foundation/SaveManager.h"

#include <stdexcept>
#include <utility>

#include "economy/GlobalPanelType.h"
#include "engine/Clock.h"
#include "engine/Copier.h"
#include "engine/Fields.h"
#include "engine/Files.h"
#include "engine/Json.h"
#include "engine/Log.h"
#include "engine/Preferences.h"
#include "engine/Tween.h"
#include "engine/Vault.h"
#include "foundation/Outside.h"
#include "foundation/RecordShape.h"

namespace {

constexpr const char* localSaveTimeKey = "local_save_time";

struct State {
  PlayerData live;
  PlayerData first;  // as it was when it became the live one
  bool isLoaded = false;
  Tween delayedSave;
};
RunState<State> state;
Object delayedSaveOwner;

// --- Files. The record of the save before stays beside the newest one.

std::string SavePath() { return Files::Data() + "/playerData.sav"; }
std::string PreviousPath() { return SavePath() + ".previous"; }

std::string CompressAndEncodeString(std::string_view text) { return Vault::ToBase64(Files::Compress(text)); }

std::string DecodeAndUncompressString(std::string_view text) {
  const std::optional<std::string> block = Vault::FromBase64(text);
  if (!block) throw std::runtime_error("no Base64 text");
  if (block->size() < 8) throw std::runtime_error("inputBuffer size is invalid");
  std::optional<std::string> content = Files::Decompress(*block);
  if (!content) throw std::runtime_error("inputBuffer size is invalid or has been corrupted");
  return std::move(*content);
}

// Throws when the file holds no whole record.
PlayerData ReadRecord(const std::string& path) {
  std::string text;
  const Vault::Result result = Vault::Load(path, text);
  if (result == Vault::Result::NotAContainer)
    text = Files::Read(path).value_or("");
  else if (result != Vault::Result::Ok)
    throw std::runtime_error("can't be opened");

  PlayerData player;
  const std::string error = Json::Read(DecodeAndUncompressString(text), player);
  if (!error.empty()) throw std::runtime_error(error);
  return player;
}

// Keeps what can't be read, for whoever may repair it.
void PutAside(const std::string& path) {
  int number = 1;
  const auto name = [&] { return SavePath() + ".unreadable" + std::to_string(number); };
  while (Files::Exists(name())) ++number;
  Files::Rename(path, name());
}

void WriteSaveGameToDisk() {
  Log::Debug("SAVE GAME!!");
  state->delayedSave = {};
  const std::string text = CompressAndEncodeString(Json::Write(state->live));
  Files::Rename(SavePath(), PreviousPath());
  if (!Vault::Store(SavePath(), text)) Files::Write(SavePath(), text);
  Preferences::SetText(localSaveTimeKey, Clock::LocalNow().Iso());
}

// --- Repairs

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
  for (std::size_t i = list.size(); i < hasFirstVariant.size(); ++i)
    list.push_back(hasFirstVariant[i] ? with : without);
  return true;
}

bool GrowRooms(PlayerData& player) {
  PrivateData& data = player.privateData;
  const std::vector<RecordShape::Room>& rooms = recordShape->rooms;
  const std::size_t count = rooms.size();

  bool changed = Grow(player.publicData.roomUnlocked, count, false);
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
    changed |= Grow(data.decorItemBought[i], hasFirstVariant, 1, 0);
    changed |= Grow(data.decorItemUnlocked[i], hasFirstVariant, 1, 0);
    changed |= Grow(data.decorItemLevel[i], hasFirstVariant, 0, -1);
    changed |= Grow(data.decorCategoryUnlocked[i], hasFirstVariant.size(), false);
  }
  return changed;
}

// Until the first dialogue was shown the game hasn't really begun.
void ResetUnstartedGame(PlayerData& player) {
  PrivateData& data = player.privateData;
  if (data.dialogueShowed.empty() || data.dialogueShowed[0] || player.publicData.currentLevelPlayed) return;
  data.totalCoins = SaveManager::INITIAL_COINS;
  data.totalGems = 0;
  data.lives = 5;
}

bool SetFirstDay(PlayerData& player) {
  if (!player.publicData.firstDayPlayed.IsUnset()) return false;
  const bool isNew = player.privateData.firstDayPlayed.IsUnset();
  player.publicData.firstDayPlayed = isNew ? Clock::UtcNow() : player.privateData.firstDayPlayed;
  if (isNew) player.privateData.shouldReportCustomAnalytics = true;
  return true;
}

// --- The cloud's copy

template <class Part>
bool ReadPart(std::string_view json, Part& part, const std::string& failure, const std::string& event) {
  if (json.empty()) return true;
  Part copy = part;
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
RunState<RecordShape> recordShape;

PlayerData& SaveManager::playerData() {
  if (!state->isLoaded) Init(LoadGame());
  return state->live;
}

bool SaveManager::IsLoaded() { return state->isLoaded; }

std::optional<PlayerData> SaveManager::LoadGame() {
  for (const std::string& path : {SavePath(), PreviousPath()}) {
    if (!Files::Exists(path)) continue;
    try {
      return ReadRecord(path);
    } catch (const std::runtime_error& error) {
      Log::Error("[SaveManager] " + path + ": " + error.what());
      PutAside(path);
    }
  }
  Log::Debug("Save Game Not Exist");
  return {};
}

void SaveManager::Init(std::optional<PlayerData> loaded, Callback<bool> onDone) {
  if (!loaded) {
    loaded.emplace();
    Preferences::DeleteAll();
    Preferences::Flush();
  }
  SetDefaultPlayerDataValue(*loaded);
  *shouldSyncData = ModifyLoadedVariables(*loaded);
  state->first = CopyRecord(*loaded);
  state->live = std::move(*loaded);
  state->isLoaded = true;
  onDone(true);
}

void SaveManager::SetDefaultPlayerDataValue(PlayerData& player) {
  PrivateData& data = player.privateData;
  PublicData& shown = player.publicData;

  if (data.currentAmulet.empty()) data.currentAmulet = {4, 4, 4, 4, 3, 3, 3};
  if (shown.roomUnlocked.empty()) shown.roomUnlocked = {true};
  if (data.totalAvailableFreeDecorInventory <= 0) data.totalAvailableFreeDecorInventory = 25;
  for (int* number :
       {&shown.currentRoom, &data.totalLoginDays, &data.lastDayLoginBonusClaimed, &data.lastIndexLoginBonusClaimed,
        &data.questStatus, &data.vivuzuDediduStep, &data.divevidUzaziruvuStep, &data.movesCollectorCurrentMovesCount,
        &data.levelofthedayTierRewards})
    *number = std::max(*number, 0);
  player.addedTime = std::max<std::int64_t>(player.addedTime, 0);

  if (data.currentLeague.empty()) data.currentLeague = "Wooden";
  if (shown.currentLeague.empty()) shown.currentLeague = data.currentLeague;
  if (!data.tournamentWinningCounts) data.tournamentWinningCounts = std::make_shared<std::vector<int>>(3);
  if (!shown.tournamentWinningCounts) shown.tournamentWinningCounts = data.tournamentWinningCounts;
}

bool SaveManager::ModifyLoadedVariables(PlayerData& player) {
  PrivateData& data = player.privateData;
  const RecordShape& shape = *recordShape;

  bool changed = Grow(data.limitAdsBonusCounter, static_cast<std::size_t>(shape.adPlacements), 0);
  changed |= Grow(data.currentNormalLvlSpending, static_cast<std::size_t>(shape.spendingTypes), 0);
  changed |= Grow(data.currentAmulet, static_cast<std::size_t>(shape.boosters), 0);
  changed |= Grow(data.dialogueShowed, static_cast<std::size_t>(shape.dialogues), false);
  changed |= GrowRooms(player);
  ResetUnstartedGame(player);
  if (!data.hasReceivedDefaultValuePoints) {
    data.hasReceivedDefaultValuePoints = true;
    data.totalPoints = INITIAL_POINTS;
    changed = true;
  }
  changed |= SetFirstDay(player);
  if (data.hasBoughtFreeDecorFreeItem.empty())
    for (int category : shape.freeItemCategories) {
      data.hasBoughtFreeDecorFreeItem[std::to_string(category)] = false;
      changed = true;
    }
  return changed;
}

int SaveManager::AvailableRoomCount() { return static_cast<int>(recordShape->rooms.size()); }

void SaveManager::RevertSaveGame() { state->live = CopyRecord(state->first); }

void SaveManager::SaveGame(bool writeImmediately) {
  if (!state->isLoaded || !outside->canSave()) return;
  state->delayedSave.Kill();
  if (writeImmediately)
    WriteSaveGameToDisk();
  else
    state->delayedSave = After(&delayedSaveOwner, 0.5f, WriteSaveGameToDisk).RealTime().Id("global");
}

DateTime SaveManager::GetLocalSaveTime() {
  DateTime time = DateTime::Epoch();
  DateTime::ParseIso(Preferences::GetText(localSaveTimeKey), time);
  return time;
}

bool SaveManager::DoesSaveGameExist() { return Files::Exists(SavePath()) || Files::Exists(PreviousPath()); }

bool SaveManager::DeleteSaveGame() {
  Files::Delete(SavePath());
  Files::Delete(PreviousPath());
  if (DoesSaveGameExist()) {
    Log::Error("[SaveManager] " + SavePath() + " can't be deleted");
    return false;
  }
  Init({});
  return true;
}

SaveManager::PartsRead SaveManager::PopulateSaveData(std::string_view privateJson, std::string_view publicJson,
                                                     std::string_view socialJson, Callback<bool> onComplete) {
  PlayerData& player = playerData();
  if (privateJson.empty() || publicJson.empty()) *shouldSyncData = true;
  const PartsRead read{
      ReadPart(privateJson, player.privateData, "Populate Private data Error : ", "private data failed"),
      ReadPart(publicJson, player.publicData, "Populate Public data Error : ", "public data failed"),
      ReadPart(socialJson, player.socialData, "Populate Social data Error : ", "social data failed")};
  SetDefaultPlayerDataValue(player);
  onComplete(read.privateData || read.publicData || read.socialData);
  return read;
}

void SaveManager::SetCurrencyValue(GlobalPanelType currency, int value) {
  PrivateData& data = playerData().privateData;
  if (currency == GlobalPanelType::Point) data.totalPoints = value;
  if (currency == GlobalPanelType::Gem) data.totalGems = value;
  if (currency == GlobalPanelType::Money) data.totalCoins = value;
  SaveGame();
}
