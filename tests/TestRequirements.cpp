/*
 * Tries the small language of requirements, a key with an operator and a value, against a player
 * whose record and surroundings are fixed. Player7 fills the save record and answers the outside
 * hooks with simple formulas, so the expected results can be worked out by hand. Single
 * requirements come first, then malformed ones that throw, then lists with alternatives.
 */
#include "Folder.h"
#include "LogLines.h"
#include "Testing.h"
#include "foundation/Outside.h"
#include "foundation/Requirements.h"
#include "foundation/SaveManager.h"

namespace {

// A player on level 7 in the second of two rooms, with some furniture.
struct Player7 {
  // The order matters: old state is dropped and the data folder set before the save record starts
  // up, and the record is filled after that.
  Player7() {
    RunStateBase::ResetAll();
    Files::SetData(folder.path);
    SaveManager::Init({});
    PlayerData& player = SaveManager::playerData();
    player.currentLanguage = "EN";
    player.publicData.currentLevelPlayed = 7;
    player.publicData.country = "CA";
    player.publicData.currentRoom = 1;
    player.privateData.lives = 3;
    player.privateData.energyDepletedCount = 3;
    // Room 0 has one category and room 1 has two. The outer index is the room, here and in the
    // list of unlocked categories.
    player.privateData.decorItemBought = {{0}, {0, 0}};
    player.privateData.decorCategoryUnlocked = {{true}, {true, true}};
    player.privateData.dialogueShowed = {false, true};
    outside->now = [] { return DateTime::FromUnixMilliseconds(1000); };
    // Names outside these two give -1, which lets the tests ask for rooms that don't exist.
    outside->roomIndex = [](const std::string& name) { return name == "HALL" ? 0 : name == "BATH" ? 1 : -1; };
    outside->hasFurniture = [](int) { return true; };
    outside->categoryIndex = [](int, const std::string& name) { return name == "Sink" ? 1 : -1; };
    // The sum makes the answer depend on both arguments: for BATH-Sink it is 1 + 1 = 2.
    outside->boughtVariants = [](int room, int category) { return room + category; };
    outside->ownedCategories = [](int room) { return room; };
    outside->isAdReady = [](int kind) { return kind == 1; };
  }
  const Folder folder;
};

bool Holds(const std::string& text, int room = 1) { return Utilities::CheckRequirements(room, text); }

}  // namespace

TEST_CASE_FIXTURE(Player7, "single requirements") {
  struct Case {
    const char* text;
    bool holds;
  };
  // Values lie on the edge: at level 7 a requirement of >= 7 holds and > 7 doesn't, and the clock
  // of 1000 milliseconds is used the same way. The three depleted hearts are odd. Countries are
  // compared whole, so C doesn't match CA. An unknown room, piece of furniture or key simply
  // doesn't hold, even with >= 0, and doesn't throw.
  const Case cases[] = {
      {"", true},
      {"ALWAYS_UNLOCKED", true},
      {"ALWAYS_LOCKED", false},
      {"CHECK_FROM_CODE", false},
      {"game_level:>= 7", true},
      {"GAME_LEVEL:> 7", false},
      {"game_level:>= x", true},
      {"game_level:!= 7", false},
      {"energy_count:= 3", true},
      {"energy_count:< 3", false},
      {"energy_depleted:odd", true},
      {"energy_depleted:= even", false},
      {"energy_depleted:<= 3", true},
      {"timestamp:>= 1000", true},
      {"timestamp:> 1000", false},
      {"player_language:EN", true},
      {"not_player_language:EN", false},
      {"player_country:US,CA", true},
      {"not_player_country:US,CA", false},
      {"player_country:C", false},
      {"currentroom:BATH", true},
      {"currentroom:HALL", false},
      {"currentroom:NO_SUCH_ROOM", false},
      {"force_decor:BATH", true},
      {"force_decor:HALL", false},
      {"decor_bought:BATH-Sink = 2", true},
      {"decor_bought:BATH-Sink > 2", false},
      {"decor_bought:BATH-Bed >= 0", false},
      {"decor_bought:ATTIC-Sink >= 0", false},
      {"total_category_bought:= 1", true},
      {"all_decor_category_bought:BATH >= 1", true},
      {"all_decor_category_bought:BATH >= 2", false},
      {"one_of_hint_owned:>= 4", true},
      {"one_of_hint_owned:> 4", false},
      {"not_in_cooldown:3", true},
      {"ads_available:Helper", true},
      {"ads_available:1", true},
      {"ads_available:Interstitial", false},
      {"noads_status:== FALSE", true},
      {"match3_mode:drop", true},
      {"match3_mode:Flower", false},
      {"min_game_version:0.9", true},
      {"min_game_version:99.0", false},
      {"seasonaltype:0", true},
      {"dialogue_shown:1", true},
      {"dialogue_shown:= 0", false},
      {"is_in_free_decor_room:False", true},
      {"is_not_in_contest_room:3", true},
      {"decor_use:anything", true},
      {"no_such_key:1", false},
  };
  for (const Case& one : cases) {
    CAPTURE(one.text);
    CHECK(Holds(one.text) == one.holds);
  }

  // These are malformed and throw, unlike unknown names in the table above. The dialogue numbers
  // 99 and -1 lie outside the player's list of two, and the two decor keys lack the part to
  // compare with.
  for (const char* text : {"game_level", "timestamp:5", "total_category_bought:= x", "seasonaltype:x",
                           "ads_available:x", "is_in_free_decor_room:maybe", "min_game_version:1", "dialogue_shown:99",
                           "dialogue_shown:-1", "decor_bought:BATH", "all_decor_category_bought:BATH"})
    CHECK_THROWS_MESSAGE(Holds(text), text);
  CHECK_THROWS_WITH(Holds("game_level:7"), "Requirement for decor_bought operator not found. operator: ");
  CHECK_THROWS_WITH(Holds("energy_depleted:Some"), "Comparing int and string is invalid. operator: some");

  // Endless hearts make a requirement on their count fail, even one that any count would meet.
  SaveManager::privateData().infiniteLife = outside->now().AddMinutes(1);
  CHECK_FALSE(Holds("energy_count:>= 0"));
}

TEST_CASE_FIXTURE(Player7, "in a list all must hold, and one of each set of alternatives") {
  const LogLines log;
  // Two slashes part alternatives. The second entry holds through its first alternative, since
  // 1000 >= 1000, so it is the third, > 7 at level 7, that makes the list fail.
  const std::vector<std::string> list{"game_level:>= 7", "timestamp:>= 1000//timestamp:<= 10", "game_level:> 7"};
  CHECK_FALSE(Utilities::CheckRequirements(0, list));
  // Both alternatives are logged although the first already holds, and entries without
  // alternatives leave no line.
  CHECK(log.lines == std::vector<std::string>{"requirement2: timestamp:>= 1000", "requirement2: timestamp:<= 10",
                                              "result???: True"});
  // Gives the text of the entry that failed, and nothing when the list holds.
  CHECK(Utilities::GetNotPassedRequirement({"game_level:>= 7", "game_level:> 7"}, 0) == "game_level:> 7");
  CHECK_FALSE(Utilities::GetNotPassedRequirement({"game_level:>= 7"}, 0));
  CHECK(Utilities::CheckRequirements(0, std::vector<std::string>()));
  // Behind the slashes stands an empty alternative. An empty requirement holds, so the level of 50
  // no longer matters.
  CHECK(Utilities::CheckRequirements(0, std::vector<std::string>{"game_level:>= 50//"}));
}
