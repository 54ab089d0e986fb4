// How the core reads what the game came with, and what was downloaded since.

#include <algorithm>
#include <cctype>
#include <filesystem>
#include <optional>
#include <set>
#include <stdexcept>

#include "backend/bundles/AssetBundle.h"
#include "backend/bundles/DataBundles.h"
#include "backend/bundles/StoredBundle.h"
#include "backend/config/GameConfig.h"
#include "board/levels/LevelData.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/Resources.h"
#include "engine/Sprite.h"
#include "foundation/DataTable.h"
#include "foundation/DataTexts.h"
#include "foundation/EventBus.h"
#include "foundation/EventBusData.h"
#include "foundation/EventBusType.h"
#include "foundation/RecordShape.h"
#include "foundation/RewardTexts.h"
#include "foundation/SaveManager.h"
#include "freedecor/FreeDecorData.h"
#include "shell/Core.h"
#include "shell/Settings.h"
#include "shell/language/LocalizationTable.h"
#include "vaza/decoration/DecorData.h"
#include "vaza/dialogues/DialogueData.h"
#include "vaza/dialogues/DialogueEventData.h"
#include "vaza/home/DecorSceneController.h"
#include "vaza/prestige/PrestigeRewardData.h"
#include "vaza/rooms/ClientRoomData.h"

// --- What this build is

void Core::LoadGameDetails() {
  // The details are parsed straight into this component's own localBuildConfig, so it has to exist
  // first. Without the file, the config keeps the values it was made with.
  gameConfig = object->Add<GameConfig>();
  BuildConfig& build = gameConfig->localBuildConfig;
  if (const auto json = Files::Read(Files::Built() + "/Details.txt"))
    DataTable::Parse("Details.txt", *json, build);
  else
    Log::Warning("[Core] There is no Details.txt: this is taken for a common build");
  // LoadDataResources later reads both settings to choose its tables, so this step has to run
  // before it.
  Settings::Get().targetPlatform = build.targetPlatform;
  Settings::Get().enableFreeDecor = build.targetPlatform != TargetPlatform::Amazon;
  // substr takes at most six characters, so a shorter commitID is shown whole and an empty one
  // leaves just "Build-".
  EventBus::Instance().TriggerEvent(EventBusType::ADD_COMMIT_ID,
                                    EventBusData::CommitIdData{"Build-" + build.commitID.substr(0, 6)});
  LevelData::Instance()->Init(build);
}

// --- Pictures by name

namespace {

template <class Atlas>
void Fill(Atlas& atlas, std::initializer_list<const char*> sheets) {
  // emplace keeps the entry that is already there: when two sheets hold a picture of the same
  // name, the one listed earlier wins.
  for (const char* sheet : sheets)
    for (const Sprite* sprite : Resources::Sprites(sheet)) atlas.emplace(sprite->name, sprite);
}

template <class Atlas>
const Sprite* Find(const Atlas& atlas, std::string_view name) {
  // Both atlases compare with std::less<>, so a string_view is looked up without making a string
  // of it.
  const auto found = atlas.find(name);
  return found == atlas.end() ? nullptr : found->second;
}

}  // namespace

void Core::LoadAtlases() {
  // The order is a ranking: a name found in "ui" hides the same name in "shop", "awards" and
  // "faces".
  Fill(windowAtlas, {"ui", "shop", "awards", "faces"});
  Fill(iconsAtlas, {"icons"});
}

namespace {

// Says once in a run what isn't there: an image without a picture is a white square.
const Sprite* Expect(const Sprite* picture, std::string_view name, const char* where) {
  static RunState<std::set<std::string, std::less<>>> missing;
  // An empty name gives no picture without a word. Names are remembered without their atlas, so
  // one missing from both the windows and the icons is logged once, for the first place that
  // asked.
  if (!picture && !name.empty() && missing->emplace(name).second)
    Log::Error("[Core] There is no picture " + std::string(name) + " among " + where);
  return picture;
}

}  // namespace

const Sprite* Core::WindowSprite(std::string_view name) const {
  return Expect(Find(windowAtlas, name), name, "those of the windows");
}
const Sprite* Core::IconSprite(std::string_view name) const {
  return Expect(Find(iconsAtlas, name), name, "the icons");
}
const Sprite* Core::PictureOf(std::string_view name) const {
  // Searched without Expect, since a name that only the icons have is no fault here.
  const Sprite* picture = Find(windowAtlas, name);
  return picture ? picture : Expect(Find(iconsAtlas, name), name, "those of the windows and the icons");
}

// --- Tables

namespace {

// The player's record gets room for all that the tables name.
void FitRecord() {
  // This runs again after each table that LoadBundleData remembers. The shape is built anew each
  // time, or the prestige rewards counted below would add up.
  recordShape->rooms.clear();
  for (const auto& [room, rows] : DecorData::Instance().Data) {
    // Rooms are found by index, so gaps get empty entries: room 7 alone makes eight. The max keeps
    // a lower room from cutting off higher ones.
    recordShape->rooms.resize(std::max<std::size_t>(recordShape->rooms.size(), room + 1));
    std::vector<bool>& hasFirstVariant = recordShape->rooms[room].hasFirstVariant;
    hasFirstVariant.resize(DecorData::Instance().CategoryCount(room));
    // Only variant 0 marks a category. at() throws for a category beyond CategoryCount instead of
    // writing outside the vector.
    for (const DecorDataRow& row : rows)
      if (row.VariantIdx == 0) hasFirstVariant.at(row.CategoryIdx) = true;
  }
  // Rewards for rooms without an entry in the shape, negative ones included, are not counted.
  for (const PrestigeRewardDataRow& row : PrestigeRewardData::Instance().Rows)
    if (row.Room >= 0 && row.Room < static_cast<int>(recordShape->rooms.size()))
      ++recordShape->rooms[row.Room].prestigeRewards;
  recordShape->freeItemCategories = FreeDecorData::freeItemCategoryList;
  recordShape->dialogues = static_cast<int>(DialogueEventData::Instance().AllRows().size());
  // Has to come last, when the shape is complete.
  SaveManager::ModifyLoadedVariables(SaveManager::playerData());
}

}  // namespace

void Core::LoadDataResources() {
  DialogueData::Instance().Init();
  DialogueEventData::Instance().Init();
  ClientRoomData::Instance().Init();
  ClientRoomData::Instance().InitFreeDecor();
  DecorData::Instance().Init();
  PrestigeRewardData::Instance().Init();
  FitRecord();
  if (Settings::Get().enableFreeDecor) FreeDecorData::Instance()->LoadDownloadedAsset();
  // The shipped tables are in place by now, and the record fits them. Kept packages then go on top
  // through LoadBundleData, which fits the record again.
  if (Settings::Get().targetPlatform == TargetPlatform::GooglePlay) return OpenKeptTables();
  DataBundles::Update();  // they lie beside the game
}

namespace {

// Where it is remembered from which package a table came.
StoredBundle PackageOf(const std::string& table) { return {table, table + "_hash"}; }
// Here the number comes last in both keys: room 7 gives "decor_data_7" and "decor_data_hash_7",
// where PackageOf would put "_hash" at the end.
StoredBundle PackageOfFurniture(const std::string& room) { return {"decor_data_" + room, "decor_data_hash_" + room}; }

}  // namespace

// What came with packages in earlier runs. A damaged one is passed over.
void Core::OpenKeptTables() {
  const auto open = [this](const StoredBundle& table) {
    if (const AssetBundle* bundle = table.OpenKept()) LoadBundleData(table.Address(), table.Hash(), *bundle);
  };
  // "dialogue" stands for two tables, dialogue_data and dialogue_event_data, which are remembered
  // under one key. The room tables have to be opened before the loop below, which learns from them
  // whose furniture to look for.
  for (const char* name :
       {"dialogue", "client_data", "seasonal_client_data", "free_decor_client_data", "prestige_reward_data"})
    open(PackageOf(name));
  // A copy, because LoadBundleData can reach ClientRoomData::Merge while the loop is still
  // running.
  const std::vector<ClientRoomDataRow> rooms = ClientRoomData::Instance().ExtensionRows;
  for (const ClientRoomDataRow& room : rooms) open(PackageOfFurniture(std::to_string(room.RoomIdx)));
  ClientRoomData::Instance().LoadExtensionAsset({});
}

// --- Packages from the content server

namespace {

template <class Table>
std::optional<StoredBundle> Take(const std::string& name, const std::string& json, Table& table, const char* key) {
  // An empty result tells LoadBundleData that there is nothing to remember and no new shape to
  // fit.
  if (!DataTable::Parse(name, json, table)) return {};
  return PackageOf(key);
}

// One may wait for another of the same table, so the record first gets room for all.
std::optional<StoredBundle> TakeDialogues(const std::string& name, const std::string& json) {
  DialogueEventData& dialogues = DialogueEventData::Instance();
  // These rows serve only to be counted; Take parses the text again into ExtensionRows. With 40
  // built-in rows and 5 new ones the record gets at least 45 places, and it never shrinks.
  std::vector<DialogueEventDataRow> rows;
  if (!DataTable::Read(name, json, rows)) return {};
  std::vector<bool>& shown = SaveManager::privateData().dialogueShowed;
  shown.resize(std::max(shown.size(), dialogues.Rows.size() + rows.size()));
  return Take(name, json, dialogues.ExtensionRows, "dialogue");
}

// FitRecord makes an entry for every index up to the highest room, so one huge number would swell
// the shape.
constexpr int mostRooms = 1000;

// "decor_data_7" holds the furniture of room 7.
std::optional<StoredBundle> TakeFurniture(const std::string& name, const std::string& json) {
  constexpr int mostCategories = 1000;
  // "decor_data_7" splits into "decor", "data" and "7". A name with fewer parts makes at() throw,
  // and LoadBundleData leaves the table out.
  const std::string number = Utilities::Split(name, "_").at(2);
  const int room = Utilities::ParseNumber(number);
  std::vector<DecorDataRow> rows;
  if (!DataTable::Parse(name, json, rows)) return {};
  // The player's record grows by these numbers.
  int category = 0;
  for (const DecorDataRow& row : rows) {
    // Categories may repeat or skip but not go back: 0, 0, 1, 3 passes, 0, 2, 1 throws. Starting
    // from 0 also rules out negative ones.
    if (row.CategoryIdx < category || row.CategoryIdx >= mostCategories)
      throw std::out_of_range("categories out of order");
    category = row.CategoryIdx;
  }
  // Checked before Data[room], which would create the entry. Until then the room keeps its old
  // furniture.
  if (room < 0 || room >= mostRooms) throw std::out_of_range("no such room");
  DecorData::Instance().Data[room] = std::move(rows);
  return PackageOfFurniture(number);
}

std::optional<StoredBundle> TakeRooms(const std::string& name, const std::string& json) {
  std::vector<ClientRoomDataRow> rows;
  if (!DataTable::Parse(name, json, rows)) return {};
  // Only announced rooms may have a negative index. All rows are checked before Merge, so one bad
  // row keeps the whole table out.
  for (const ClientRoomDataRow& row : rows)
    if (row.RoomIdx < 0 && !row.IsAnnounced()) throw std::out_of_range("no such room");
  ClientRoomData::Instance().Merge(rows);
  return PackageOf(name);
}

std::optional<StoredBundle> TakePrizes(const std::string& name, const std::string& json) {
  constexpr int mostSteps = 1000;
  std::vector<PrestigeRewardDataRow> rows;
  if (!DataTable::Parse(name, json, rows)) return {};
  for (const PrestigeRewardDataRow& row : rows) {
    // Room 999 and step 1000 still pass. Negative rooms pass too, and FitRecord doesn't count
    // them.
    if (row.Room >= mostRooms || row.No > mostSteps) throw std::out_of_range("no such step of a room");
    // Called only for its exception; the result is dropped. The old rows are still in place if it
    // throws.
    for (const auto* prizes : {&row.Reward, &row.RewardAllDecorVariant})
      Utilities::ParseRegular(*prizes);  // throws for unknown ones
  }
  PrestigeRewardData::Instance().Rows = std::move(rows);
  return PackageOf(name);
}

// "de_localization_data" holds German texts. Languages that the game doesn't know are left out.
void TakeTexts(const std::string& name, const std::string& lines) {
  LocalizationTable& table = *LocalizationTable::Instance();
  std::string code = name.substr(0, name.find('_'));
  // "de" becomes "DE". toupper is undefined for negative values, which a plain char may hold,
  // hence the cast to unsigned char.
  for (char& letter : code) letter = static_cast<char>(std::toupper(static_cast<unsigned char>(letter)));
  if (table.Has(code)) table.Load(code, lines);
}

// Sends each table to its reader by name. The result says under which keys its package is to be
// remembered; it is empty for texts, for dialogue_detail_data and for unknown names.
std::optional<StoredBundle> TakeText(const std::string& name, const std::string& json) {
  if (name == "dialogue_detail_data") {
    DataTable::Parse(name, json, DialogueEventData::Instance().AvailableDialogueRoom);
    return {};
  }
  if (name.find("localization_data") != std::string::npos) {
    TakeTexts(name, json);
    return {};
  }
  if (name == "dialogue_data") return Take(name, json, DialogueData::Instance().ExtensionRows, "dialogue");
  if (name == "dialogue_event_data") return TakeDialogues(name, json);
  if (name == "client_data" || name == "seasonal_client_data" || name == "free_decor_client_data")
    return TakeRooms(name, json);
  if (name.find("decor_data") != std::string::npos) return TakeFurniture(name, json);
  if (name == "prestige_reward_data") return TakePrizes(name, json);
  return {};
}

}  // namespace

void Core::LoadBundleData(const std::string& address, const std::string& hash, const AssetBundle& bundle) {
  doneBundle = false;
  // Rooms and furniture may wait for a dialogue that comes with them.
  auto texts = bundle.texts;
  // Works on a copy, as the bundle is const. Order within both groups stays: client_data,
  // dialogue_data, decor_data_7 becomes dialogue_data, client_data, decor_data_7.
  std::ranges::stable_partition(texts, [](const auto& text) { return text.first.find("dialogue") != text.first.npos; });
  for (const auto& [path, text] : texts) {
    if (text.empty()) continue;
    // The stem drops folders and the extension: "tables/client_data.json" is matched as
    // "client_data".
    const std::string name = std::filesystem::path(path).stem();
    // Caught for each table, so a faulty one doesn't keep the rest of the package out.
    try {
      const std::optional<StoredBundle> table = TakeText(name, text);
      if (!table) continue;
      // Reached only when the table was taken, so one that throws while being read isn't
      // remembered from this package.
      table->Remember(address, hash);
      FitRecord();
    } catch (const std::exception& fault) {
      Log::Error("[Core] " + name + " of " + bundle.name + " is left out: " + fault.what());
    }
  }
  doneBundle = true;
  SaveManager::SaveGame();
}
