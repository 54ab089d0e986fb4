/*
 * Tests how the player's record is saved, loaded, rescued from damage and merged with data from
 * the cloud, using real files. Every case runs in Fixture, whose Restart drops the state in
 * memory, so the next access to SaveManager has to load from disk. SaveGame asks for a save and
 * Finish waits for it, so cases call Finish before they judge the files. Filler walks a record by
 * its type descriptions, and Decode unwraps a stored file so that a test can spoil the text
 * inside. The last case kills a forked process while it saves.
 */
#include <signal.h>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>
#include <limits>
#include <random>

#include "DiskWatch.h"
#include "Folder.h"
#include "Testing.h"
#include "engine/Clock.h"
#include "engine/Copier.h"
#include "engine/Fields.h"
#include "engine/Json.h"
#include "engine/Preferences.h"
#include "engine/Tween.h"
#include "engine/VaultKey.h"
#include "foundation/FailedSave.h"
#include "foundation/Outside.h"
#include "foundation/RecordShape.h"
#include "foundation/SaveManager.h"

namespace {

struct Fixture {
  Fixture() {
    Files::SetData(folder.path);
    Restart();
  }
  // The body runs before the members are destroyed, so the state is dropped while the folder
  // object still exists, and the next case finds nothing left in memory.
  ~Fixture() { Restart(); }
  // As when the game ends and is started again.
  void Restart() {
    Tweens::Clear();
    RunStateBase::ResetAll();
    Preferences::Reload();
  }
  // Saves and waits for the disk.
  void Save() {
    SaveManager::SaveGame();
    SaveManager::Finish();
  }
  // Finish also writes a save that is still waiting, so asking can create the file. Use
  // Files::Exists to see the disk as it is.
  bool IsSaved() {
    SaveManager::Finish();
    return Files::Exists(save);
  }

  const Folder folder;
  // Has to stay below folder: members are initialised in the order of their declaration, and this
  // path is built from the folder's.
  const std::string save = folder.path + "/playerData.sav";
};

// Puts something into every member, however deep.
struct Filler final : Fields {
  void Field(const char*, const Type& type, void* member) override { Fill(type, member); }

  // Calls itself for lists, maps and optionals, and through Describe and Field for records, until
  // it reaches scalars. The kind decides the class to cast to, so a new kind with parts inside
  // needs its own case here.
  void Fill(const Type& type, void* value) {
    switch (type.kind) {
      case Type::Kind::List: {
        const auto& list = static_cast<const ListType&>(type);
        // An empty list has no elements to visit, so it gets three before ForEach runs.
        list.Resize(value, 3);
        list.ForEach(value, [&](std::size_t, void* element) { Fill(list.Element(), element); });
        break;
      }
      case Type::Kind::Map: {
        const auto& map = static_cast<const MapType&>(type);
        // The keys suit maps by number as well as by name. Insert gives null for a key the map
        // can't take, and that key is passed over.
        for (const char* key : {"12", "Halloween", "7"})
          if (void* inside = map.Insert(value, key)) Fill(map.Element(), inside);
        break;
      }
      case Type::Kind::Optional: {
        const auto& optional = static_cast<const OptionalType&>(type);
        Fill(optional.Element(), optional.Fill(value));
        break;
      }
      case Type::Kind::Record: static_cast<const RecordType&>(type).Describe(value, *this); break;
      default: {
        const auto& scalar = static_cast<const ScalarType&>(type);
        // Counts up for each scalar, so members that take the number get different values, and two
        // that were swapped in the saved text would show.
        const std::string number = std::to_string(++count);
        // The first text that the type can read stays, and the later ones aren't tried. An enum
        // passes even if it reads none of them; any other kind that reads none fails the check,
        // which points to a type without a sample here.
        const bool isFilled = scalar.Read(value, "2026-03-01T08:30:00.5Z") || scalar.Read(value, number) ||
                              scalar.Read(value, "True") || scalar.Read(value, R"({"3":true})") ||
                              type.kind == Type::Kind::Enum;
        CHECK(isFilled);
      }
    }
  }
  int count = 0;
};

PlayerData FullRecord() {
  PlayerData player;
  Filler filler;
  player.Describe(filler);
  // Set after Describe, which would otherwise overwrite it. Quotes, a backslash, a line break and
  // letters outside ASCII need escaping or several bytes in the saved text.
  player.publicData.playerName = "\"Zoë\" \\ \n 花";
  return player;
}

// Undoes the layers from the outside in: the vault first, then Base64, then the compression. What
// comes out is the record's JSON.
std::string Decode(const std::string& file) {
  std::string text;
  CHECK(Vault::Load(file, text) == Vault::Result::Ok);
  return *Files::Decompress(*Vault::FromBase64(text));
}

}  // namespace

TEST_CASE_FIXTURE(Fixture, "a record with every member set comes back as it was") {
  const PlayerData player = FullRecord();
  SaveManager::Init(player);
  SaveManager::SaveGame();
  // Taken from the manager after saving, not from player, so that changes made to the record by
  // Init or SaveGame count as expected.
  const std::string saved = Json::Write(SaveManager::playerData());
  Restart();
  const auto loaded = SaveManager::LoadGame();
  REQUIRE(loaded);
  CHECK(Json::Write(*loaded) == saved);
  CHECK(loaded->privateData.seasonalProgress.contains(SeasonalType::Halloween));
  CHECK(loaded->publicData.playerName == player.publicData.playerName);
}

TEST_CASE_FIXTURE(Fixture, "a new player") {
  Preferences::SetText("language", "DE");
  SaveManager::Init({});
  const PlayerData& player = SaveManager::playerData();
  const PrivateData& data = player.privateData;
  // Beginning a new record removes the old preference. The case about the early look uses this to
  // tell whether a record was begun.
  CHECK_FALSE(Preferences::Has("language"));
  CHECK(data.totalCoins == 55);
  CHECK(data.totalGems == 0);
  CHECK(data.lives == 5);
  CHECK(data.totalPoints == 40);
  CHECK(data.currentAmulet == std::vector{4, 4, 4, 4, 3, 3, 3});
  CHECK(data.shouldReportCustomAnalytics);
  CHECK_FALSE(player.publicData.firstDayPlayed.IsUnset());
  CHECK(*SaveManager::shouldSyncData);

  // Both parts share one list of wins, in copies too, until it is read from text.
  SaveManager::RevertSaveGame();
  (*data.tournamentWinningCounts)[0] = 2;
  // Written through the private part and read through the public one, so 2 appears here only if
  // both still point to the same list.
  CHECK((*player.publicData.tournamentWinningCounts)[0] == 2);
  SaveManager::SaveGame();
  // The references from above are used on after this, so playerData() has to keep handing out the
  // same object. The privateData() call in the next line loads the save, and only then is player
  // read again.
  Restart();
  (*SaveManager::privateData().tournamentWinningCounts)[0] = 3;
  CHECK((*player.publicData.tournamentWinningCounts)[0] == 2);
  CHECK(data.lastTimeLivesChanged == DateTime::Epoch());
  CHECK(data.lastTimeLivesChanged.IsUnset());
}

// Two saves are made, so the file holds 2 gems and the one kept before it holds 1. The number of
// gems found therefore tells which of the two was loaded.
TEST_CASE_FIXTURE(Fixture, "what can't be read is put aside, and the save before it counts") {
  SaveManager::Init({});
  SaveManager::privateData().totalGems = 1;
  Save();
  SaveManager::privateData().totalGems = 2;
  Save();

  const std::string whole = *Files::Read(save), json = Decode(save);
  // Builds a file from the two inner layers only, without the vault. Such a file still counts as a
  // save, as the first case below shows with its 2 gems.
  const auto plain = [](std::string_view text) { return Vault::ToBase64(Files::Compress(text)); };
  std::string flipped = whole;
  // Changes one bit in the middle; the length stays the same.
  flipped[whole.size() / 2] ^= 1;
  std::string wrongType = json;
  // Replaces the five characters of "f":2 by a list, so the JSON stays well formed and only the
  // type is wrong. If the key were renamed, find would fail and replace would throw.
  wrongType.replace(wrongType.find("\"f\":2"), 5, "\"f\":[]");

  // What the file holds, and the gems then found.
  const std::pair<std::string, int> cases[] = {
      {plain(json), 2},
      {"", 1},
      {"no save", 1},
      {Vault::ToBase64("1234567"), 1},
      {whole.substr(0, whole.size() / 2), 1},
      {flipped, 1},
      {plain(json.substr(0, json.size() / 2)), 1},
      {plain(wrongType), 1},
      {plain("[]"), 1},
  };
  for (const auto& [content, gems] : cases) {
    CAPTURE(content.substr(0, 40));
    // Frees the name for this round. Otherwise a file put aside earlier would satisfy the check
    // below, and the new one would get a higher number.
    std::filesystem::remove(save + ".unreadable1");
    Files::Write(save, content);
    Restart();
    CHECK(SaveManager::privateData().totalGems == gems);
    // Going back to 1 gem and putting the file aside belong together: a readable save must stay
    // where it is.
    CHECK(Files::Read(save + ".unreadable1").has_value() == (gems == 1));
  }

  // Neither can be read: a new player begins, and both files are kept.
  Files::Write(save, "no save");
  Files::Write(save + ".previous", "no save");
  Restart();
  CHECK_FALSE(SaveManager::LoadGame());
  // The last round above left its .unreadable1 in place, so numbering goes on from 2.
  CHECK(Files::Exists(save + ".unreadable2"));
}

TEST_CASE_FIXTURE(Fixture, "an early look doesn't replace the save by a new record") {
  SaveManager::Init({});
  SaveManager::privateData().totalGems = 7;
  SaveManager::SaveGame();
  Preferences::SetText("language", "DE");
  // Restart reloads the preferences, so the text must be on disk before it.
  Preferences::Flush();
  Restart();
  SaveManager::SaveGame();  // nothing is loaded, so there is nothing to save
  CHECK(SaveManager::privateData().totalGems == 7);
  // Init for a new record would have removed this text, as the case of the new player shows.
  CHECK(Preferences::GetText("language") == "DE");
}

TEST_CASE_FIXTURE(Fixture, "saves wait when they may, and are dropped while none is allowed") {
  SaveManager::Init({});
  // Moves the game's clock in steps of 0.1 and runs the tweens after each, without real waiting.
  // The margin of 0.01 keeps rounding in the sum from adding a step: 0.2 gives two steps.
  const auto wait = [](float seconds) {
    for (float passed = 0; passed < seconds - 0.01f; passed += 0.1f) {
      Clock::Advance(0.1f, true);
      Tweens::StepAll();
    }
  };
  outside->canSave = [] { return false; };
  SaveManager::SaveGame();
  SaveManager::SaveGame(false);
  outside->canSave = [] { return true; };
  wait(1);
  // IsSaved calls Finish, so this also shows that the two refused requests left nothing waiting.
  CHECK_FALSE(IsSaved());

  for (int i = 0; i < 3; ++i) {
    SaveManager::SaveGame(false);
    wait(0.2f);
  }
  // Looks at the disk directly, because IsSaved would write the waiting save itself. By now 0.6
  // seconds have passed since the first request and 0.2 since the last.
  CHECK_FALSE(Files::Exists(save));
  wait(0.4f);
  CHECK(IsSaved());

  // The one that waited is done with the next; neither a dialogue nor the end of the game loses it.
  SaveManager::SaveGame(false);
  Save();
  std::filesystem::remove(save);
  wait(1);
  // The file was removed after Save, so it would be back if the earlier request were still
  // waiting.
  CHECK_FALSE(IsSaved());
  SaveManager::SaveGame(false);
  // Saving is forbidden only after the request was accepted, and Finish has to write it all the
  // same.
  outside->canSave = [] { return false; };
  CHECK(IsSaved());

  CHECK(Clock::LocalNow() - SaveManager::GetLocalSaveTime() < 60);
  CHECK(SaveManager::DeleteSaveGame());
  CHECK(SaveManager::GetLocalSaveTime() == DateTime::Epoch());
  CHECK_FALSE(SaveManager::DoesSaveGameExist());
}

TEST_CASE_FIXTURE(Fixture, "parts from the cloud are taken whole or not at all") {
  SaveManager::Init({});
  PlayerData& player = SaveManager::playerData();
  *SaveManager::shouldSyncData = false;
  std::string reported;
  outside->report = [&](const std::string& event) { reported += event; };

  // The private part fails because "f" holds a text instead of a number, and nothing else of it is
  // kept either. Each part is judged alone, so the empty social object still succeeds.
  auto read = SaveManager::PopulateSaveData(R"({"e":900,"f":"many"})", R"({"b":12,"c":{"1":true},"new":[]})", "{}");
  CHECK_FALSE(read.privateData);
  CHECK(player.privateData.totalCoins == 55);
  CHECK(reported == "private data failedpublic data failed");
  CHECK_FALSE(read.publicData);  // a list can't come back as an object with gaps
  CHECK(player.publicData.currentLevelPlayed == 0);
  CHECK(read.socialData);

  // A cloud that turns maps with small numbers into lists, and one that once stored a text.
  for (const char* flags : {"[null,true,null,false]", R"({"1":true,"3":false})", R"("{\"1\":true,\"3\":false}")"}) {
    CAPTURE(flags);
    // Left open at the end, so that each form of the flags can be put in as the value of "em".
    const std::string json = R"({"af":86400000,"al":9223372036854775807,"aj":null,"cj":"","em":)";
    read = SaveManager::PopulateSaveData(json + flags + "}", "", "");
    CHECK(read.privateData);
    // In the list form the position is the key: null at 0 and 2 leaves no entry, while false at 3
    // is a value and stays.
    CHECK(player.privateData.hasBoughtFreeDecorFreeItem == OrderedMap<std::string, bool>{{"1", true}, {"3", false}});
  }
  // 86,400,000 milliseconds are 24 hours, which gives the day after the epoch.
  CHECK(player.privateData.lastTimeLivesChanged == DateTime(1970, 1, 2));
  CHECK(player.privateData.lastDailyBonusShowed.IsUnset());  // no date is that late
  CHECK(player.privateData.currentLeague == "Wooden");
  CHECK(*SaveManager::shouldSyncData);
  // A null is a gap in a list but an error under a named key, and a date must be a whole number,
  // neither a fraction nor a text.
  for (const char* wrong : {R"({"em":{"5":null}})", R"({"af":1.5})", R"({"af":"1"})"})
    CHECK_FALSE_MESSAGE(SaveManager::PopulateSaveData(wrong, "", "").privateData, wrong);
}

TEST_CASE_FIXTURE(Fixture, "records inside a part from the cloud are replaced whole") {
  SaveManager::Init({});
  PrivateData& data = SaveManager::privateData();
  // Sets more members than the cloud sends below, so that leftovers of the old records would be
  // seen. It runs again before the second call, because the first one has replaced them.
  const auto fill = [&data] {
    data.fortuneWheelData = {.claimCount = 3, .lastSpin = 5, .todayRewards = {"gold"}, .hasWatchedAds = true};
    data.boosterShopProgress = {.IdList = {"a"}, .canBuy = {true}, .resetDate = DateTime(2026, 1, 1)};
  };
  fill();
  SaveManager::PopulateSaveData(R"({"aj":{"b":9},"ea":{"a":["b"]}})", "", "");
  CHECK(data.fortuneWheelData.lastSpin == 9);
  CHECK(data.fortuneWheelData.claimCount == 0);
  CHECK(data.fortuneWheelData.todayRewards.empty());
  // The cloud sent only a list of ids. Had the old canBuy stayed, its entry would now stand beside
  // a different id.
  CHECK(data.boosterShopProgress.canBuy.empty());
  CHECK(data.boosterShopProgress.resetDate.IsUnset());
  fill();
  SaveManager::PopulateSaveData(R"({"e":900,"aj":null})", "", "");  // nothing was sent of them
  CHECK(data.fortuneWheelData.claimCount == 3);
  CHECK(data.boosterShopProgress.IdList.size() == 1);
}

// A renamed file is sure to survive a power cut only once its folder has been synced too. The
// count must rise by exactly one per save, for the first as well as for those that replace a file.
TEST_CASE_FIXTURE(Fixture, "a power cut brings no older save back") {
  SaveManager::Init({});
  for (int saves = 0; saves < 3; ++saves) {
    const std::string place = std::filesystem::path(save).parent_path();
    const int before = DiskWatch::Syncs(place);
    Save();
    CHECK(DiskWatch::Syncs(place) == before + 1);
  }
}

TEST_CASE_FIXTURE(Fixture, "a save that fails is tried again, also at the end") {
  SaveManager::Init({});
  SaveManager::privateData().totalGems = 1;
  // A folder with something in it takes the name that the new file needs, so the write can't
  // succeed until it is removed.
  std::filesystem::create_directories(save + ".next.new/in the way");
  Save();
  CHECK(FailedSave::Exists());
  CHECK_FALSE(Files::Exists(save));
  std::filesystem::remove_all(save + ".next.new");
  // No new SaveGame is called: Finish alone has to repeat the failed write with the record as it
  // was.
  SaveManager::Finish();
  CHECK_FALSE(FailedSave::Exists());
  Restart();
  CHECK(SaveManager::privateData().totalGems == 1);
}

TEST_CASE_FIXTURE(Fixture, "a lost key costs no save") {
  SaveManager::Init({});
  SaveManager::privateData().totalGems = 7;
  Save();
  const std::string key = folder.path + "/vault.key", whole = *Files::Read(key);
  // Cuts the key file short, while its copy stays whole.
  Files::Write(key, whole.substr(0, 20));
  Restart();
  CHECK(SaveManager::privateData().totalGems == 7);  // by its copy
  // Has to come after the gems were read, since that access loads the save and with it restores
  // the key from the copy.
  CHECK(Files::Read(key) == whole);

  Files::Delete(key);
  Files::Write(key + ".copy", "damaged");
  Restart();
  // Now both the key and its copy are useless. The save itself is sound, so it must not be put
  // aside, and neither a new key nor a file stored under one may appear.
  CHECK(VaultKey::IsLost());
  CHECK_FALSE(SaveManager::LoadGame());
  CHECK_FALSE(Vault::Store(folder.path + "/other", "text"));
  CHECK_FALSE(Files::Exists(save + ".unreadable1"));
  CHECK_FALSE(Files::Exists(key));
  // With the old key back the same file opens again, which is why it had to be left untouched.
  Files::Write(key, whole);
  Restart();
  CHECK(SaveManager::LoadGame()->privateData.totalGems == 7);
}

TEST_CASE_FIXTURE(Fixture, "absurd counters are cut to what the game can count on with") {
  PlayerData player;
  player.publicData.currentLevelPlayed = -5;
  player.consecutiveFailCount = std::numeric_limits<int>::max();
  player.privateData.totalCoins = player.privateData.lives = -3;
  player.privateData.currentAmulet = {-1, std::numeric_limits<int>::max()};
  SaveManager::Init(player);
  CHECK(SaveManager::publicData().currentLevelPlayed == 0);
  // Two counters at this limit add up to 2,000,000,000, still below the largest int of
  // 2,147,483,647.
  CHECK(SaveManager::playerData().consecutiveFailCount == 1'000'000'000);
  const PrivateData& data = SaveManager::privateData();
  CHECK(data.totalCoins == 0);
  CHECK(data.lives == 0);
  // The limits hold for the elements of lists too, not only for single members.
  CHECK(data.currentAmulet.at(0) == 0);
  CHECK(data.currentAmulet.at(1) == 1'000'000'000);
}

TEST_CASE_FIXTURE(Fixture, "lists grow with the game's tables") {
  recordShape->rooms = {{{true, false}, 2}};
  SaveManager::Init({});
  PlayerData& player = SaveManager::playerData();
  PrivateData& data = player.privateData;
  // Init has already shaped the record by the table, so there is nothing to grow and the result is
  // false.
  CHECK_FALSE(SaveManager::ModifyLoadedVariables(player));
  data.decorItemLevel[0][1] = 3;

  // The first room gains a third item, the second room is new, and the third has neither items nor
  // rewards.
  recordShape->rooms = {{{true, false, true}, 2}, {{false}, 1}, {}};
  CHECK(SaveManager::ModifyLoadedVariables(player));
  // A new item starts at 0 if its flag is true and at -1 if not. The 3 set above stays, although
  // that item's flag is false.
  CHECK(data.decorItemLevel == std::vector<std::vector<int>>{{0, 3, 0}, {-1}, {}});
  CHECK(data.decorItemBought == std::vector<std::vector<int>>{{1, 0, 1}, {0}, {}});
  // Each room starts with a single -1, even the one without items.
  CHECK(data.decorBoughtOrder == std::vector<std::vector<int>>{{-1}, {-1}, {-1}});
  CHECK(data.prestigeRewardClaimed == std::vector<std::vector<bool>>{{false, false}, {false}, {}});
  CHECK(player.publicData.roomUnlocked == std::vector{true, false, false});

  // Before the first dialogue nothing was won yet.
  data.totalCoins = 900;
  recordShape->dialogues = 2;
  SaveManager::ModifyLoadedVariables(player);
  CHECK(data.totalCoins == 55);
  // One dialogue shown is enough to keep the 900 coins, though the table has two.
  data.dialogueShowed[0] = true;
  data.totalCoins = 900;
  SaveManager::ModifyLoadedVariables(player);
  CHECK(data.totalCoins == 900);
}

TEST_CASE_FIXTURE(Fixture, "a game killed at any moment leaves a whole save") {
  // The number of the save is in many places of the record.
  const auto mark = [](int number) {
    PlayerData& player = SaveManager::playerData();
    player.publicData.currentLevelPlayed = number;
    // Two thousand copies make the record long, and a mixture of two saves would show as differing
    // numbers.
    player.weeklyEventFailCount.assign(2000, number);
    player.privateData.totalCoins = number;
  };
  // Shared between both processes; ordinary memory would be copied by fork, and the parent would
  // never see the child's progress. The mapping starts at zero, and volatile makes the waiting
  // loop read it afresh each time.
  auto* finished =
      static_cast<volatile int*>(mmap(nullptr, sizeof(int), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0));
  // A fixed seed repeats the same pauses in each run, though the exact moment of the kill still
  // varies.
  std::minstd_rand random(5);
  SaveManager::Init({});

  const char* wanted = std::getenv("KILLS");  // many more in the long tests
  const int kills = wanted ? std::atoi(wanted) : 100;
  for (int kill = 0; kill < kills; ++kill) {
    const int before = *finished;
    const pid_t game = fork();
    // The child never leaves this loop, so it can't go on into the checks; only the kill ends it.
    if (game == 0)
      for (int number = before + 1;; ++number) {
        mark(number);
        Save();
        *finished = number;
      }
    // With WNOHANG, waitpid gives 0 while the child runs. Once it has ended, the call collects it
    // and gives its id.
    const auto isRunning = [game] { return waitpid(game, nullptr, WNOHANG) == 0; };
    while (*finished == before && isRunning()) usleep(50);
    usleep(random() % 1000);
    // A child that ended by itself would make the kill meaningless, so that stops the test.
    REQUIRE(isRunning());
    ::kill(game, SIGKILL);
    // Waits until the child is really gone. Before that it could still be changing the files that
    // are read next.
    waitpid(game, nullptr, 0);

    Restart();
    const auto loaded = SaveManager::LoadGame();
    REQUIRE(loaded);
    const int number = loaded->publicData.currentLevelPlayed;
    // The child may die after its save is in place but before it notes the number: with 7 noted,
    // the file may hold 7 or 8, but nothing older.
    REQUIRE((number == *finished || number == *finished + 1));
    REQUIRE(loaded->weeklyEventFailCount == std::vector<int>(2000, number));
    REQUIRE(loaded->privateData.totalCoins == number);
    *finished = number;
    // The next child is a copy of this process, so it goes on from the record just loaded.
    SaveManager::Init(loaded);
  }
}
