/*
 * Runs the game core inside the test fixture and checks what it starts, saves, takes in from
 * packages and switches between. Tests fetch the core through Started(), which initialises it, and
 * read the save through Player(). Restart() ends a run: the core then has to be fetched and
 * initialised again, while the save and the preferences carry over. LoadBundleData puts rows into
 * the shared table instances and notes accepted tables in Preferences. Scene changes need Frames()
 * to let time pass before their outcome can be checked.
 */
#include <cstdlib>

#include "GameFixture.h"
#include "backend/bundles/AssetBundle.h"
#include "board/levels/LevelData.h"
#include "economy/currencies/CoinsManager.h"
#include "engine/Canvas.h"
#include "engine/Preferences.h"
#include "engine/Scenes.h"
#include "engine/Tween.h"
#include "foundation/EventBus.h"
#include "foundation/EventBusData.h"
#include "foundation/EventBusType.h"
#include "foundation/Requirements.h"
#include "foundation/RewardTexts.h"
#include "foundation/Rewards.h"
#include "foundation/SaveManager.h"
#include "shell/Core.h"
#include "shell/SceneID.h"
#include "shell/language/LocalizationTable.h"
#include "shell/title/StartGame.h"
#include "shell/windows/WChangeLanguage.h"
#include "vaza/decoration/DecorData.h"
#include "vaza/dialogues/DialogueEventData.h"
#include "vaza/rooms/ClientRoomData.h"

namespace {

// Calling it again within a run is harmless, because a repeated Init() does nothing. After
// Restart() call it anew instead of using the reference from the run before.
Core& Started() {
  Core::Instance()->Init();
  return *Core::Instance();
}

// Asks for the save at each use, so no reference has to be kept across Restart() or
// DeleteSaveGame().
PlayerData& Player() { return SaveManager::playerData(); }

}  // namespace

TEST_CASE_FIXTURE(Game, "the core starts once in a run, and again in the next") {
  for (int run = 1; run <= 2; ++run) {
    std::string stages;
    Core& core = *Core::Instance();
    // Has to be added before Init(), which announces its stages while it runs.
    core.OnCoreInitEvent.Add(&core, [&](std::string stage) { stages += stage + " "; });
    core.Init();
    core.Init();
    // The string checks order and number at once: if the second Init() did the work again, it
    // would hold six words instead of three.
    CHECK(stages == "player_data data_resources managers ");
    // The count lives in the save, so it reads 1 in the first run and 2 in the second. A repeated
    // start would count twice.
    CHECK(Player().todayTotalSession == run);
    CHECK(core.overlayCanvasParent->sortingOrder == 9998);
    CHECK(core.topLayerCanvas->sortingOrder == 9999);
    Restart();
  }
}

TEST_CASE_FIXTURE(Game, "what the core keeps is there after a restart") {
  Started();
  Player().privateData.dialogueShowed[0] = true;  // until the story has begun, each start is the first
  Coins().Add(45);
  Utilities::AddRegular(Utilities::ParseRegular("5 gem"), false);
  Restart();
  Started();
  // The 45 coins added come on top of 55 that the player had already.
  CHECK(Player().privateData.totalCoins == 100);
  CHECK(Player().privateData.totalGems == 5);
}

TEST_CASE_FIXTURE(Game, "the first start speaks the device's language, later ones the player's") {
  const char* set = std::getenv("LANG");
  // Copied at once, because the setenv calls below may invalidate the pointer that getenv
  // returned.
  const std::string before = set ? set : "";
  // The third pair is the fallback: a device set to zh_CN gets EN. The first element is spelled as
  // std::pair so that the type of the braced ones can be deduced.
  for (const auto& [device, game] : {std::pair("de_DE.UTF-8", "DE"), {"ar", "AR"}, {"zh_CN", "EN"}}) {
    CAPTURE(device);
    setenv("LANG", device, true);
    // Without a save the next start counts as the first, so the language is taken from the device
    // again in each round.
    SaveManager::DeleteSaveGame();
    Restart();
    Core::Instance()->SpeakLanguageOfDevice();  // for the very first question
    CHECK(LocalizationTable::Instance()->CurrentLanguage() == game);
    CHECK(Started().localizationTable->Get<LocalizationTable>()->CurrentLanguage() == game);
    // The device changes its language between two runs. For AR and EN this shows that the saved
    // choice wins; for DE both would give the same answer.
    setenv("LANG", "de", true);
    Restart();
    CHECK(Started().localizationTable->Get<LocalizationTable>()->CurrentLanguage() == game);
    CHECK(Player().currentLanguage == game);
    CHECK(Preferences::GetText("language") == game);
  }
  // The environment belongs to the whole process and would otherwise carry over into other tests.
  // A failing CHECK doesn't end the test, so this is reached after one too.
  setenv("LANG", before.c_str(), true);
}

TEST_CASE_FIXTURE(Game, "requirements read the tables of rooms") {
  Started();
  CHECK(Player().privateData.decorItemBought.size() == 3);
  CHECK(Utilities::CheckRequirements(0, "currentroom:living_room"));
  CHECK_FALSE(Utilities::CheckRequirements(0, "decor_bought:LIVING_ROOM-Wall >= 1"));
  // Purchases are kept as bits, one number per category in each room. Setting bit 2 makes the
  // number 4, yet it stands for one bought item in the first category, Wall.
  Player().privateData.decorItemBought[0][0] |= 1 << 2;
  CHECK(Utilities::CheckRequirements(0, "decor_bought:LIVING_ROOM-Wall >= 1"));
  // Counts categories with a purchase, not the stored number: the 4 set above has to come out as
  // 1.
  CHECK(Utilities::CheckRequirements(0, "total_category_bought:= 1"));
  // One category with a purchase doesn't make a complete room.
  CHECK_FALSE(Utilities::CheckRequirements(0, "all_decor_category_bought:LIVING_ROOM >= 1"));
}

TEST_CASE_FIXTURE(Game, "a game without its details and tables starts all the same") {
  // These folders stand in for the real data by links. What is written below goes under the names
  // left out here, so it doesn't pass through a link into the real files.
  const Folder assets, built;
  assets.LinkAllBut("DecorScene", Files::Assets());
  built.LinkAllBut("Details.txt", Files::Built());
  Files::SetAssets(assets.path, built.path);
  // The whole test body runs once for each subcase; this one adds nothing, so the files are simply
  // absent.
  SUBCASE("missing") {}
  SUBCASE("broken") {
    Files::Write(Files::Built() + "/Details.txt", "{\"levelCount\": ");
    const Files::Path tables = Files::Assets() + "/DecorScene/data/";
    // The table of rooms is readable here while the tables that belong to it break off, so the
    // room is known but its decoration isn't.
    Files::Write(tables + "client_data.json", R"([{"_RoomIdx": 0, "_Room": "LIVING_ROOM"}])");
    for (const char* table : {"decor_data_0", "dialogue_event_data", "prestige_reward_data"})
      Files::Write(tables + table + ".json", "[{");
  }
  Preferences::SetInt("passed_gdpr", 1);
  StartGame();
  Frames(5);
  CHECK(*Core::alreadyInit);
  CHECK(Scenes::ActiveIndex() == SceneID::TitleScene);
  // The count would come from levelCount in Details.txt. Whether that file is absent or breaks
  // off, 500 is used.
  CHECK(LevelData::Instance()->CurrentLevelCount() == 500);
  // With no categories loaded, a check for "all bought" could easily hold for an empty set. It has
  // to fail instead.
  CHECK_FALSE(Utilities::CheckRequirements(0, "all_decor_category_bought:LIVING_ROOM >= 1"));
}

TEST_CASE_FIXTURE(Game, "a package is remembered only for what could be read") {
  Core& core = Started();
  // Mixes readable tables with ones to be refused: JSON that breaks off, an empty file, file names
  // without a usable room number, a room number of -2 or far too large, a category of -5 and
  // requirements that can't be parsed. A refused file must not keep the others from loading.
  core.LoadBundleData("server/data", "1",
                      {"data",
                       {
                           {"assets/dialogue_event_data.json", "[{\"_Id\": 0"},
                           {"assets/prestige_reward_data.json", ""},
                           {"assets/decor_data_x.json", "[]"},
                           {"assets/decor_data_7.json", R"([{"_RoomIdx": 7, "_Category": "Tree"}])"},
                           {"assets/dialogue_detail_data.json", R"({"room_3": true})"},
                           {"assets/decor_data_-1.json", "[]"},
                           {"assets/client_data.json", R"([{"_RoomIdx": -2}])"},
                           {"assets/decor_data_8.json", R"([{"_CategoryIdx": 1}, {"_CategoryIdx": -5}])"},
                           {"assets/decor_data_9.json", R"([{"_Requirements": ["decor_bought:NEW_ROOM-Sofa > x"]}])"},
                           {"assets/seasonal_client_data.json", R"([{"_Requirement": ["inf,0"]}])"},
                           {"assets/prestige_reward_data.json", R"([{"No": 1, "Room": 2000000000}])"},
                           {"assets/de_localization_data.txt", "beach = Strand"},
                           {"assets/xx_localization_data.txt", "beach = ?"},
                           {"assets/notes.txt", "nothing"},
                       }});
  CHECK_FALSE(Preferences::Has("dialogue"));
  CHECK_FALSE(Preferences::Has("prestige_reward_data"));
  // Rows are numbered from 0, so the present row count is the number that the next loaded row will
  // get.
  const std::string known = std::to_string(DialogueEventData::Instance().Rows.size());
  // A dialogue may depend on a row that arrives in the same table, but not on number 999, which
  // doesn't exist. The refused case has to come first, since the accepted one leaves the key in
  // Preferences.
  for (const auto& [dialogue, isThere] : {std::pair("999", false), {known.c_str(), true}}) {
    const std::string rows = R"([{"_Requirement": ["dialogue_shown:)" + std::string(dialogue) + R"("]}])";
    core.LoadBundleData("server/data", "1", {"data", {{"assets/dialogue_event_data.json", rows}}});
    CHECK(Preferences::Has("dialogue") == isThere);
  }
  // An accepted table leaves two entries, the address under its name and the hash beside it.
  CHECK(Preferences::GetText("decor_data_7") == "server/data");
  CHECK(Preferences::GetText("decor_data_hash_7") == "1");
  // The lookup ignores case, and a row that gives no category index gets 0 here.
  CHECK(DecorData::Instance().CategoryIndexOf(7, "tree") == 0);
  // The save grows to reach the new room: number 7 needs entries 0 to 7, which makes eight instead
  // of the three at the start.
  CHECK(Player().privateData.decorItemBought.size() == 8);
  CHECK(DialogueEventData::Instance().AvailableDialogueRoom["room_3"]);
  CHECK_FALSE(Preferences::Has("decor_data_-1"));
  CHECK_FALSE(Preferences::Has("client_data"));
  for (const char* table : {"decor_data_8", "decor_data_9", "seasonal_client_data"})
    CHECK_FALSE(Preferences::Has(table));
  core.localizationTable->Get<LocalizationTable>()->SetCurrentLanguage("DE");
  CHECK(Utilities::GetTranslationText("beach", "Beach") == "Strand");
  // Refused files don't keep the package from being finished.
  CHECK(core.doneBundle);
}

TEST_CASE_FIXTURE(Game, "a new language is the same everywhere, and the fortune wheel hears of it") {
  // Stands in for a listener on the bus and keeps every message, so the comparison at the end also
  // shows that exactly one came.
  struct Wheel : Component {
    void OnLanguage(EventBusData::FortuneWheelRewardData2 data) { heard.push_back(data.rewardsStr); }
    std::vector<std::vector<std::string>> heard;
  };
  Core& core = Started();
  auto* wheel = SceneObject::Make("wheel")->Add<Wheel>();
  EventBus::Instance().Subscribe<&Wheel::OnLanguage>(EventBusType::LOCALIZE_FORTUNE_WHEEL_REWARD, wheel);
  // Has to be filled before the language changes, because the event carries this list.
  Player().privateData.fortuneWheelData.todayRewards = {"gold:5"};
  WChangeLanguage::UpdateLanguage("DE");
  CHECK(Player().currentLanguage == "DE");
  CHECK(Preferences::GetText("language") == "DE");
  CHECK(core.localizationTable->Get<LocalizationTable>()->CurrentLanguage() == "DE");
  CHECK(wheel->heard == std::vector<std::vector<std::string>>{{"gold:5"}});
}

TEST_CASE_FIXTURE(Game, "downloaded rooms find their rows whatever their order") {
  Core& core = Started();
  std::vector<ClientRoomDataRow>& rows = ClientRoomData::Instance().ExtensionRows;
  const auto load = [&](const char* table, const char* json) {
    core.LoadBundleData("at", "1", {"data", {{table, json}}});
  };
  load("client_data", R"([{"_RoomIdx": 3}, {"_RoomIdx": 4}])");
  // Room 4 is already there as a regular one and stays so; only room 9 is new, which makes 2 + 1 =
  // 3 rows.
  load("seasonal_client_data",
       R"([{"_RoomIdx": 4, "_RoomType": "Seasonal"}, {"_RoomIdx": 9, "_RoomType": "Seasonal"}])");
  REQUIRE(rows.size() == 3);
  CHECK(rows[1].RoomType == RoomType::REGULAR);

  // The order is now 9, 4, 3. Updates that went by position instead of room number would write
  // into the wrong rows.
  std::swap(rows[0], rows[2]);
  // State of the running game, not part of the table: it has to survive when the row is loaded
  // again.
  rows[0].IsDownloadingDecorAsset = true;
  load("client_data", R"([{"_RoomIdx": 3, "_Room": "ATTIC"}])");
  load("seasonal_client_data", R"([{"_RoomIdx": 9, "_Room": "BEACH", "_RoomType": "Seasonal"}])");
  // Room 4 isn't in either of these tables, yet its row stays.
  REQUIRE(rows.size() == 3);
  CHECK(rows[0].Room == "BEACH");
  CHECK(rows[0].IsDownloadingDecorAsset);
  CHECK(rows[2].Room == "ATTIC");

  // Rooms of the free decoration have numbers of their own.
  load("free_decor_client_data", R"([{"_RoomIdx": 1, "_Room": "GARDEN", "_RoomType": "FreeDecor"}])");
  CHECK(rows.size() == 3);
  CHECK(ClientRoomData::Instance().FreeDecorRows.back().Room == "GARDEN");
}

TEST_CASE_FIXTURE(Game, "a room may wait for a dialogue that comes with it, or be only announced") {
  Core& core = Started();
  ClientRoomData& rooms = ClientRoomData::Instance();
  // The number that the first dialogue row of the package below will get.
  const int firstNew = static_cast<int>(DialogueEventData::Instance().Rows.size());
  const std::string waiting =
      R"([{"_RoomIdx": 4, "_Requirement": ["dialogue_shown:)" + std::to_string(firstNew) + R"("]}, {"_RoomIdx": -1}])";
  // The room is listed before the dialogue it waits for, and still has to be accepted. The one
  // empty row in "[{}]" is enough to make that dialogue number exist.
  core.LoadBundleData("at", "1", {"data", {{"client_data", waiting}, {"dialogue_event_data", "[{}]"}}});
  REQUIRE(rooms.Find(4));
  CHECK_FALSE(rooms.Find(4)->IsRequirementMet());
  // Number -1 marks a room that is only announced: it goes into a list of its own, and Find()
  // doesn't return it.
  CHECK(rooms.AnnouncedRows.size() == 1);
  CHECK_FALSE(rooms.Find(-1));

  // It's there: nothing is announced any more.
  core.LoadBundleData("at", "2", {"data", {{"client_data", R"([{"_RoomIdx": 4}, {"_RoomIdx": 5}])"}}});
  CHECK(rooms.Find(5));
  CHECK(rooms.AnnouncedRows.empty());
}

TEST_CASE_FIXTURE(Game, "one change of scene at a time, and only what is global outlives it") {
  StartGame();
  Core& core = Started();
  Frames(0.02f);
  SceneObject* kept = SceneObject::Make("kept");
  kept->MakePersistent();
  // Both tweens move an object that outlives the scene, so the id alone decides which of them goes
  // on.
  TweenX(kept, 1, 100).Id("global");
  TweenX(kept, 1, 100).Id("votingButton");

  bool mayGo = false;
  float progress = 0;
  std::string done;
  // Without the loading screen the change can finish within the short times below. The callbacks
  // capture locals by reference, so those have to live until it is done.
  core.LoadScene(SceneID::DecorScene, {.canProceed = [&] { return mayGo; },
                                       .onProgress = {&core, [&](float part) { progress = part; }},
                                       .then = {&core, [&] { done += "home"; }},
                                       .withLoadingScreen = false});
  // Comes while the first change is still under way and is dropped: "title" must not turn up in
  // done.
  core.LoadScene(SceneID::TitleScene, {.then = {&core, [&] { done += "title"; }}});
  CHECK(Tweens::IsRunning("global"));
  // Tweens are stopped right when the change is asked for, before any frame has passed.
  CHECK_FALSE(Tweens::IsRunning("votingButton"));
  Frames(0.1f);
  CHECK(progress == 1);
  // Loading is complete, but the old scene stays active until canProceed returns true.
  CHECK(Scenes::ActiveIndex() == SceneID::InitScene);
  mayGo = true;
  Frames(0.1f);
  CHECK(Scenes::ActiveIndex() == SceneID::DecorScene);
  CHECK(done == "home");
  CHECK_FALSE(core.isLoadingScene);
}

TEST_CASE_FIXTURE(Game, "a scene that can't be read leaves the game where it is") {
  StartGame();
  constexpr int damaged = 9, unknown = 10;
  // Number 9 is registered with a file that doesn't exist, while 10 isn't registered at all, so
  // loading fails in two different ways.
  Scenes::Add(damaged, "NoSuchFile");
  Core& core = Started();
  Frames(0.02f);
  bool isDone = false;
  for (const int scene : {damaged, unknown}) {
    CAPTURE(scene);
    core.LoadScene(scene, {.then = {&core, [&] { isDone = true; }}});
    Frames(1.5f);
    CHECK(Scenes::ActiveIndex() == SceneID::InitScene);
    // Has to be reset after a failure too, or later calls of LoadScene would be turned away as
    // coming during a change.
    CHECK_FALSE(core.isLoadingScene);
    CHECK_FALSE(core.loadingScreen->IsActive());
  }
  // The follow-up belongs to a successful change and isn't called after a failed one.
  CHECK_FALSE(isDone);
  // After two failures an ordinary change still has to go through.
  core.LoadScene(SceneID::DecorScene);
  Frames(3);
  CHECK(Scenes::ActiveIndex() == SceneID::DecorScene);
}
