// Devices of one account, whose records have to follow one another whatever was done, lost or late on them.
#include <filesystem>
#include <set>
#include <tuple>

#include "Device.h"
#include "LogLines.h"
#include "backend/cloud/BackendDbManager.h"
#include "backend/cloud/HeldWrites.h"
#include "cloud/Store.h"
#include "cloud/Tree.h"
#include "economy/currencies/CoinsManager.h"
#include "engine/Clock.h"
#include "events/daily/LoginBonus.h"
#include "events/weekend/WeeklyEvent.h"
#include "foundation/Outside.h"

namespace {

PrivateData& Data() { return SaveManager::privateData(); }
PublicData& Shown() { return SaveManager::publicData(); }
// It asks the user of the running game, so the tests keep the path in a variable before they close
// the device.
std::string Node() { return "users/" + BackendManager::User()->UserId; }

constexpr int firstCoins = 1000, coinsOfLevel = 50, coinsOfPiece = 100, firstLevel = 25;

// Everybody begins with the same.
void Begin() {
  Shown().currentLevelPlayed = firstLevel;
  // Adds the difference, so the sum is right whatever the device had: with 300 coins it adds 700.
  Coins().Add(firstCoins - static_cast<int>(Data().totalCoins));
  Game::Frames(0.5f);
}
void Win() {
  ++Shown().currentLevelPlayed;
  // The coins follow the level with no frame in between, so that both belong to one deed.
  Coins().Add(coinsOfLevel);
  Game::Frames(0.1f);
}
void Furnish(std::size_t category) {
  // Sets the bit that Pieces counts and leaves the others alone. Each call on a record needs
  // another category: a second one for the same would cost 100 coins without adding a piece, and
  // CheckWhole would fail.
  Data().decorItemBought.at(0).at(category) |= 2;
  Coins().Subtract(coinsOfPiece);
  Game::Frames(0.1f);
}
int Pieces() {
  return static_cast<int>(std::ranges::count_if(Data().decorItemBought.at(0), [](int bought) { return bought & 2; }));
}

// What was won and bought fits together, here and in the cloud.
void CheckWhole() {
  CAPTURE(Shown().currentLevelPlayed);
  CAPTURE(Pieces());
  // Levels are public and coins private, so a record put together from two devices shows up here.
  // Five levels and one piece must leave 1000 + 50 * 5 - 100 = 1150 coins.
  CHECK(Data().totalCoins ==
        firstCoins + coinsOfLevel * (Shown().currentLevelPlayed - firstLevel) - coinsOfPiece * Pieces());
  CHECK(HeldWrites::IsEmpty());
  CHECK(CloudGame::Remote() == CloudGame::Local());
}
// On each, and nothing is lost once all were opened.
void CheckOn(std::initializer_list<Device*> devices, int leastLevel) {
  int level = 0;
  for (Device* device : devices) {
    device->Open();
    Game::Frames(1);
    CheckWhole();
    // Overwritten by each device, so the level of the last one is what is compared with
    // leastLevel. The order of the list therefore matters: those before it may have had less when
    // they were opened.
    level = Shown().currentLevelPlayed;
    device->Close(false);
  }
  CHECK(level >= leastLevel);
}

// Writes past the cloud, so that no game hears of it.
struct Unheard {
  // Works on the cloud's own storage through a second Tree, with no request in between. Its times
  // come from the game's clock, which the tests may set.
  explicit Unheard(const CloudFixture& cloud)
      : store(Store::Open(cloud.place, error)), tree(*store, [] { return Clock::UtcNow().UnixMilliseconds(); }) {}
  void Put(const std::string& node, const nlohmann::json& value) {
    tree.Write({{node, value}}, Clock::UtcNow().UnixMilliseconds());
  }
  // The order of these members matters, because they are initialized in it: Store::Open gets
  // error, and tree gets what store points to.
  std::string error;
  const std::unique_ptr<Store> store;
  Tree tree;
};

// As if the game that closes now were an older one: neither its save nor the cloud knows its works.
void CloseAsOlder(Device& device, const CloudFixture& cloud) {
  const std::string node = Node();
  SaveManager::playerData().works.clear();
  // This needs a write to have been noted before, or there would be no JSON to parse. The entry
  // goes from the save first and from the cloud after closing, when the running game can't send it
  // again.
  auto write = nlohmann::json::parse(Data().lastWrite.json);
  write.erase("d");
  Data().lastWrite.json = write.dump();
  SaveManager::SaveGame();
  Game::Frames(0.2f);
  device.Close(false);
  Unheard(cloud).Put(node + "/private/gj/d", nullptr);
}

// They are counted, and answered with "The other".
struct Questions {
  Questions() {
    // Counting first makes the answer true from the first question on. The callback holds this
    // object, so the destructor has to take it away.
    Device::takesCopy = [this](const PlayerParts&, const RecordChoice&) { return ++count > 0; };
  }
  ~Questions() { Device::takesCopy = nullptr; }
  int count = 0;
};

}  // namespace

TEST_CASE("Whatever the player did on one device is there on the other, also what was done without a network") {
  // A case's isDone must be false before its act, or the test would prove nothing, and true on
  // both devices afterwards.
  struct Case {
    std::string what;
    void (*act)();
    bool (*isDone)();
  };
  const Case cases[]{{"two weekend stages",
                      [] {
                        SaveManager::playerData().weeklyEventFailCount.assign(20, 0);
                        for (int stage = 0; stage < 2; ++stage) WeeklyEvent::Instance().CompleteLevel(5);
                      },
                      [] { return Data().weeklyEventProgress && Data().weeklyEventProgress->currentLevel == 2; }},
                     {"a gift of endless hearts",
                      [] {
                        for (const auto& gift : LoginBonus::Page(6))
                          if (gift.state == LoginBonus::Gift::State::Due) return LoginBonus::Claim(gift, {});
                      },
                      [] { return !LoginBonus::IsDue(); }},
                     {"a new name",
                      [] {
                        Shown().playerName = "Robin";
                        SaveManager::SaveGame();
                      },
                      [] { return Shown().playerName == "Robin"; }}};
  for (const Case& each : cases)
    for (const bool isOnline : {true, false}) {
      CAPTURE(each.what);
      CAPTURE(isOnline);
      CloudFixture cloud;
      Device laptop(cloud.address), phone(cloud.address);
      laptop.Open();
      // Lays the ground for all three cases: an event that still runs for five days and a login
      // gift that is due. The win after it is a deed, which makes this record the one that the
      // phone takes.
      Data().weeklyEventProgress.emplace().resetDate = Clock::UtcNow().AddDays(5);
      Data().totalLoginDays = 2;
      Data().lastDayLoginBonusClaimed = 1;
      Data().lastIndexLoginBonusClaimed = 0;
      Data().lastLoginBonusIncrease = outside->now();
      Win();
      laptop.Close(false);
      phone.Open();
      phone.Close(false);

      laptop.Open();
      CHECK_FALSE(each.isDone());
      if (!isOnline) cloud.Stop();
      Game::Frames(0.5f);
      each.act();
      Game::Frames(0.5f);
      laptop.Close(false);
      if (!isOnline) {
        cloud.Restart();
        phone.Open();
        // A life is no deed, so the phone's save mustn't make its record newer than what the
        // laptop did while the cloud was stopped. The laptop then opens again to deliver that.
        Data().lives = 3;  // the game's own doing
        SaveManager::SaveGame();
        Game::Frames(0.5f);
        phone.Close(false);
        laptop.Open();
        Game::Frames(1);
        laptop.Close(false);
      }
      // The phone comes first, as it can know of the act just from the cloud. Its win must not
      // push the act out before the laptop opens.
      for (Device* device : {&phone, &laptop}) {
        device->Open();
        Game::Frames(1);
        CHECK(each.isDone());
        Win();
        device->Close(false);
      }
    }
}

TEST_CASE("Who plays on while the connection is silent never mixes two records") {
  struct Case {
    std::string what;
    bool winsLater, isRefused;
  };
  for (const Case& each : {Case{"a level after furniture", true, false},
                           {"furniture after levels", false, false},
                           {"a level, and something that the cloud never takes", true, true},
                           {"furniture, and something that the cloud never takes", false, true}}) {
    CAPTURE(each.what);
    CloudFixture cloud;
    Device laptop(cloud.address), tablet(cloud.address);
    Unheard unheard(cloud);
    laptop.Open();
    Begin();
    const std::string node = Node();
    laptop.Close(false);
    const nlohmann::json before = unheard.tree.Read(node);
    tablet.Open();
    for (std::size_t i = 0; i < 5; ++i) each.winsLater ? Furnish(3 + i) : Win();
    tablet.Close(false);
    const nlohmann::json after = unheard.tree.Read(node);

    // The laptop opens on the earlier record, and the tablet's work is put in behind its back. It
    // goes on without having been told of that.
    unheard.Put(node, before);
    laptop.Open();
    unheard.Put(node, after);
    Game::Frames(10);
    // The deed is of the other kind than the tablet's, so that a mixture can't fit. A laptop's
    // level 26 and 1050 coins beside the tablet's five pieces would fail, as CheckWhole then wants
    // 1000 + 50 - 500 = 550.
    each.winsLater ? Win() : Furnish(3);
    std::string tooDeep = "social/x";
    for (int i = 0; i < 100; ++i) tooDeep += "/a";
    // This write has to be given up in the end without holding up the others, since CheckWhole
    // wants no held writes left.
    if (each.isRefused) BackendManager::UpdatePlayerData({{tooDeep, "1"}});
    Game::Frames(2);
    laptop.Close(false);
    CheckOn({&tablet, &laptop}, each.winsLater ? firstLevel + 1 : firstLevel + 5);
  }
}

TEST_CASE("However much changes before an answer comes, the cloud takes no device for another") {
  CloudFixture cloud;
  Device phone(cloud.address);
  phone.Open(&Begin);
  const LogLines log;
  // The test runs from its start for each subcase, with a cloud and a phone of its own.
  SUBCASE("each answer takes its time") {
    *HttpClient::trouble = [](const HttpRequest&) { return HttpClient::Trouble{.delay = 3}; };
  }
  SUBCASE("the first one is lost, and then the connection") {
    *HttpClient::trouble = [](const HttpRequest&) { return HttpClient::Trouble{.answerIsLost = true}; };
    // The cloud may have this win while the phone got no answer. After that nothing gets through,
    // so the phone later meets a write of its own that it doesn't know to have arrived.
    Win();
    *HttpClient::trouble = [](const HttpRequest&) { return HttpClient::Trouble{.isLost = true}; };
  }
  // Sixty wins run for 60 * 0.1 = 6, twice the delay of 3, so many changes pile up before the
  // first answer.
  for (int changes = 0; changes < 60; ++changes) Win();
  *HttpClient::trouble = nullptr;
  Game::Frames(70);
  CHECK_FALSE(log.Tell("another device"));
  CheckWhole();
  phone.Close(false);
}

TEST_CASE("What was read before another device played on, and is written after that, mixes no records") {
  for (const bool isLevel : {true, false}) {
    CAPTURE(isLevel);
    CloudFixture cloud;
    Device laptop(cloud.address), tablet(cloud.address);
    Unheard unheard(cloud);
    tablet.Open();
    tablet.Close(false);
    laptop.Open();
    Begin();
    const std::string node = Node();
    const nlohmann::json before = unheard.tree.Read(node);
    for (std::size_t i = 0; i < 5; ++i) isLevel ? Furnish(3 + i) : Win();
    const nlohmann::json after = unheard.tree.Read(node);
    laptop.Close(false);

    unheard.Put(node, before);
    tablet.Open([] {
      *HttpClient::trouble = [](const HttpRequest& request) {
        // Reads and the event stream get through, and other requests are lost. So the tablet sees
        // the cloud's record but can't deliver anything.
        return HttpClient::Trouble{.isLost = request.method != "GET" && !request.address.ends_with("/events")};
      };
    });
    CHECK(Shown().currentLevelPlayed == firstLevel);
    // The tablet's next deed builds on the record it read before. Once requests get through again,
    // its write meets another one in the cloud and must not be laid over it in part.
    unheard.Put(node, after);
    Game::Frames(5);
    isLevel ? Win() : Furnish(3);
    *HttpClient::trouble = nullptr;
    Game::Frames(70);
    tablet.Close(false);
    CheckOn({&tablet, &laptop}, isLevel ? firstLevel + 1 : firstLevel + 5);
  }
}

TEST_CASE("A record that is read while another device writes is that of one moment") {
  CloudFixture cloud;
  Device laptop(cloud.address), tablet(cloud.address);
  tablet.Open();
  Begin();
  tablet.Close(false);
  laptop.Open();
  const std::string node = Node();
  const nlohmann::json before = Unheard(cloud).tree.Read(node);
  Win();
  const nlohmann::json after = Unheard(cloud).tree.Read(node);
  laptop.Close(false);
  Unheard(cloud).Put(node, before);
  tablet.Open();
  // The levels are read after the coins.
  *HttpClient::trouble = [&after](const HttpRequest& request) {
    HttpClient::Trouble trouble;
    // Private data comes from before the win and public data from after it: 1000 coins with level
    // 26, where 1050 belong. If that were settled as it is, the win in the callback would make it
    // 1050 with level 27, and CheckWhole would fail.
    if (request.address.find("/public.json") != std::string::npos) trouble.answer = after["public"].dump();
    return trouble;
  };
  BackendManager::FetchPlayerDataFromServer({[](PlayerParts copy, Failure) {
    CloudGame::Settle(copy, false);
    Win();
  }});
  Game::Frames(0.2f);
  *HttpClient::trouble = nullptr;
  tablet.Close(false);
  CheckOn({&tablet, &laptop}, firstLevel + 1);
}

TEST_CASE("A device that got an old save back finds what was won since") {
  CloudFixture cloud;
  Device phone(cloud.address);
  phone.Open();
  Begin();
  const std::string old = phone.Save();
  for (int i = 0; i < 5; ++i) Win();
  phone.Close(false);
  // Nothing is done on the old save before the next opening, so there is nothing to choose and the
  // cloud's five levels must come back.
  phone.Restore(old);
  CheckOn({&phone}, firstLevel + 5);
}

TEST_CASE("Who has played on with an old save chooses, once") {
  CloudFixture cloud;
  Device phone(cloud.address);
  phone.Open();
  Begin();
  const std::string old = phone.Save();
  for (int i = 0; i < 5; ++i) Win();
  const DateTime next = Clock::UtcNow().AddMinutes(60);
  phone.Close(false);
  phone.Restore(old);
  cloud.Stop();
  phone.Open();
  // The furniture gets a later date than the five wins, which the old save doesn't know. Neither
  // record follows the other, and the later date alone mustn't decide.
  Clock::SetUtcNow(next);
  Furnish(3);
  phone.Close(false);
  cloud.Restart();
  int questions = 0;
  // The first question is answered with the device's own record, and a further one would be
  // answered with the copy. Being asked again would thus show in the count and could cost the
  // piece.
  Device::takesCopy = [&questions](const PlayerParts&, const RecordChoice&) { return ++questions > 1; };
  for (int visits = 0; visits < 3; ++visits) {
    phone.Open();
    Game::Frames(1);
    CheckWhole();
    CHECK(Pieces() == 1);
    CHECK(questions == 1);
    phone.Close(false);
  }
  Device::takesCopy = nullptr;
}

TEST_CASE("What is won on a device whose clock was ahead is there on the other") {
  CloudFixture cloud;
  Device tablet(cloud.address), pc(cloud.address);
  tablet.Open();
  Begin();
  tablet.Close(false);
  pc.Open();
  pc.Close(false);
  const auto win = [](Device& device, int days = 0) {
    device.Open();
    Clock::SetUtcNow(Clock::UtcNow().AddDays(days));
    Win();
    device.Close(false);
  };
  cloud.Stop();
  // The tablet wins with a clock a year ahead, then the pc with its own, both without the cloud.
  // The tablet goes on to level 27. The pc keeps its 26 when asked and wins 27, which has to count
  // despite its earlier dates. The tablet takes that over and ends at 28, three above the first.
  win(tablet, 365);
  win(pc);
  cloud.Restart();
  win(tablet);
  Device::takesCopy = [](const PlayerParts&, const RecordChoice&) { return false; };
  win(pc);
  Device::takesCopy = nullptr;
  win(tablet);
  CheckOn({&pc, &tablet}, firstLevel + 3);
}

TEST_CASE("Who played in a copy of the game's folder, too, chooses, and the copy is a device of its own from then on") {
  for (const bool isCopyFirst : {true, false}) {
    CAPTURE(isCopyFirst);
    CloudFixture cloud;
    Device laptop(cloud.address), copy(cloud.address);
    laptop.Open();
    Begin();
    DateTime now = Clock::UtcNow();
    laptop.Close(false);
    std::filesystem::remove_all(copy.folder.path);
    // The folder takes its whole save along, so both devices begin with the same name in it and
    // the same last write.
    std::filesystem::copy(laptop.folder.path, copy.folder.path, std::filesystem::copy_options::recursive);
    const auto play = [&](Device& device, int levels, bool isOnline) {
      if (!isOnline) cloud.Stop();
      device.Open();
      // The time is shared by all calls, so each play is dated ten minutes after the one before,
      // on whichever device.
      Clock::SetUtcNow(now = now.AddMinutes(10));
      for (int i = 0; i < levels; ++i) Win();
      Game::Frames(1);
      device.Close(false);
      if (!isOnline) cloud.Restart();
    };
    // The copy wins three levels without a connection and the laptop one with it, in either order,
    // so that the outcome can't hang on whose date is later.
    if (isCopyFirst) play(copy, 3, false);
    play(laptop, 1, true);
    if (!isCopyFirst) play(copy, 3, false);
    int questions = 0;
    Device::takesCopy = [&questions](const PlayerParts&, const RecordChoice&) { return ++questions > 1; };
    std::set<std::string> names;
    for (Device* device : {&copy, &laptop, &copy}) {
      device->Open();
      Game::Frames(1);
      CHECK(Shown().currentLevelPlayed == firstLevel + 3);
      CheckWhole();
      // Three openings must give two names: the copy has got another than the laptop, and still
      // has the same when it is opened again.
      names.insert(SaveManager::playerData().device);
      device->Close(false);
    }
    Device::takesCopy = nullptr;
    CHECK(questions == 1);
    CHECK(names.size() == 2);
  }
}

TEST_CASE("Who logs out on one of two copies of a folder, and played apart on the other, chooses there") {
  // Without a network, earlier than on the first or later, or as a guest, after the other was signed out by that.
  enum class Played { Earlier, Later, AsGuest };
  for (const Played played : {Played::Earlier, Played::Later, Played::AsGuest}) {
    CAPTURE(played);
    CloudFixture cloud;
    Device laptop(cloud.address), copy(cloud.address);
    laptop.Open();
    Begin();
    const DateTime now = Clock::UtcNow();
    laptop.Close(false);
    std::filesystem::remove_all(copy.folder.path);
    std::filesystem::copy(laptop.folder.path, copy.folder.path, std::filesystem::copy_options::recursive);
    if (played != Played::AsGuest) {
      cloud.Stop();
      copy.Open();
      // The laptop plays at minute 30, so 1 and 60 put the copy's win before and after that.
      Clock::SetUtcNow(now.AddMinutes(played == Played::Earlier ? 1 : 60));
      Win();
      copy.Close(false);
      cloud.Restart();
    }
    laptop.Open();
    Clock::SetUtcNow(now.AddMinutes(30));
    for (int i = 0; i < 3; ++i) Win();
    BackendManager::Instance()->Auth->SignOut();
    Game::Frames(0.2f);
    laptop.Close(false);

    int questions = 0;
    Device::takesCopy = [&questions](const PlayerParts&, const RecordChoice&) { return ++questions > 0; };
    // For a guest the win happens during this opening, after the laptop has signed out. The other
    // record is chosen each time, so level 28 must replace the copy's 26.
    copy.Open(played == Played::AsGuest ? &Win : nullptr);
    Device::takesCopy = nullptr;
    CHECK(questions == 1);
    CHECK(Shown().currentLevelPlayed == firstLevel + 3);
    copy.Close(false);
  }
}

TEST_CASE("While one of the devices has an older game, a gift or a level doesn't beat the ten that were won there") {
  // Whether the third device has gone on with those levels meanwhile, or the gift came on one that isn't updated.
  for (const auto& [isTaken, isOld, isLevel] : {std::tuple(false, false, false),
                                                {false, true, false},
                                                {true, false, false},
                                                {true, true, false},
                                                {true, false, true}}) {
    CAPTURE(isTaken);
    CAPTURE(isOld);
    CAPTURE(isLevel);
    const Questions questions;
    CloudFixture cloud;
    Device old(cloud.address), tablet(cloud.address), phone(cloud.address);
    old.Open();
    Begin();
    old.Close(false);
    for (Device* device : {&tablet, &phone}) device->Open(), device->Close(false);
    old.Open();
    for (int i = 0; i < 10; ++i) Win();
    const DateTime now = Clock::UtcNow();
    CloseAsOlder(old, cloud);
    if (isTaken) {
      phone.Open();
      // A save without a deed: the phone passes the ten levels on, now under a write of its own.
      Data().lives = 3;
      SaveManager::SaveGame();
      Game::Frames(1);
      phone.Close(false);
    }
    cloud.Stop();
    tablet.Open();
    if (isOld) SaveManager::playerData().works.clear();
    Clock::SetUtcNow(now.AddMinutes(10));
    // Both are dated ten minutes after the ten levels. A gift that survived beside them would
    // show: 1000 + 50 * 10 makes 1500 coins, not 1505.
    isLevel ? Win() : Coins().Add(5);
    Game::Frames(1);
    tablet.Close(false);
    cloud.Restart();
    CheckOn({&tablet, &old}, firstLevel + 10);
    // The bool compares as 0 or 1: a level is worth one question, a gift none.
    CHECK(questions.count == isLevel);
  }
}

TEST_CASE("Who updates one device later than the other, and plays by turns, isn't asked") {
  const Questions questions;
  CloudFixture cloud;
  Device pc(cloud.address), laptop(cloud.address);
  laptop.Open(), Begin(), laptop.Close(false);
  pc.Open(), Win(), pc.Close(false);
  // Two levels come on top of the pc's one, and then the traces of this game's work are taken
  // away. With the laptop's next win that makes 1 + 2 + 1 = 4 levels above the first.
  laptop.Open(), Win(), Win(), Game::Frames(1), CloseAsOlder(laptop, cloud);
  laptop.Open(), Win(), Game::Frames(1), laptop.Close(false);  // it's updated now
  CheckOn({&pc, &laptop}, firstLevel + 4);
  CHECK(questions.count == 0);
}

TEST_CASE("What a cloud has lost of its last minutes comes back from the device, whichever is opened first") {
  for (const bool isOtherFirst : {false, true}) {
    CAPTURE(isOtherFirst);
    CloudFixture cloud;
    Device phone(cloud.address), tablet(cloud.address);
    tablet.Open();
    tablet.Close(false);
    phone.Open();
    Begin();
    const std::string node = Node();
    const nlohmann::json before = Unheard(cloud).tree.Read(node);
    for (std::size_t i = 0; i < 4; ++i) Win(), Furnish(3 + i);
    cloud.Stop();
    Game::Frames(0.5f);
    // Put in while the cloud stands still, so that after the start it is behind what it had
    // already confirmed to the phone. The running phone has to bring back four levels and four
    // pieces.
    Unheard(cloud).Put(node, before);
    cloud.Start();
    Game::Frames(5);
    Win();
    Game::Frames(2);
    CheckWhole();
    phone.Close(false);
    isOtherFirst ? CheckOn({&tablet, &phone}, firstLevel + 5) : CheckOn({&phone, &tablet}, firstLevel + 5);
  }
}

TEST_CASE("A name that is missing or none holds up nobody, also beside a damaged copy") {
  // None of these has the form that the game writes there: nothing at all, wrong kinds, nesting
  // too deep, a text that is too long, or one name several times.
  const std::vector<nlohmann::json> names{nullptr,
                                          "x",
                                          5,
                                          {{"a", 5}},
                                          {{"a", {{"b", 1}}}},
                                          {{"a", std::string(5000, 'y')}},
                                          {{"a", "x"}, {"b", "x"}, {"c", "x"}}};
  for (const bool isDamaged : {false, true})
    for (const nlohmann::json& name : names) {
      CAPTURE(isDamaged);
      CAPTURE(name.dump().substr(0, 40));
      CloudFixture cloud;
      Device phone(cloud.address);
      phone.Open();
      Begin();
      const std::string node = Node();
      phone.Close(false);
      Unheard unheard(cloud);
      unheard.Put(node + "/private/gj", name);
      if (isDamaged) unheard.Put(node + "/private/o", "nonsense");
      phone.Open();
      CHECK(Shown().currentLevelPlayed == firstLevel);
      Win();
      Game::Frames(1);
      // One win must be enough to make the cloud's copy equal to the game's again, whatever was
      // put in before.
      CheckWhole();
      phone.Close(false);
    }
}

// Its writes have no name, but what its player did has another date.
TEST_CASE("What an older game has done on the same account is understood") {
  for (const bool isPhoneOffline : {false, true}) {
    CAPTURE(isPhoneOffline);
    CloudFixture cloud;
    Device phone(cloud.address);
    phone.Open();
    Begin();
    const std::string node = Node();
    if (isPhoneOffline) {
      cloud.Stop();
      Game::Frames(1);
      Furnish(3);
    } else {
      phone.Close(false);
    }
    Unheard older(cloud);
    // Coins and level fit together: 1000 + 50 * 5 = 1250 at level 30. The entry under gj is left
    // alone, so it still belongs to the phone's own write.
    older.Put(node + "/private/e", firstCoins + 5 * coinsOfLevel);
    older.Put(node + "/public/b", firstLevel + 5);
    older.Put(node + "/private/ai", older.tree.Read(node + "/private/ai").get<std::int64_t>() + 1);
    if (isPhoneOffline) {
      cloud.Restart();
      Game::Frames(3);
      phone.Close(false);
    }
    CheckOn({&phone}, firstLevel + 5);
  }
}

// Only the first deed there takes over.
TEST_CASE("Who merely opens the game elsewhere throws nobody out") {
  for (const bool isDeed : {false, true}) {
    CAPTURE(isDeed);
    CloudFixture cloud;
    Device phone(cloud.address);
    phone.Open();
    Begin();
    const std::string node = Node();
    // It names the phone's last write as the one before it and has the same date, so it follows
    // that write without a deed.
    const KnownWrites::Write other{
        "other", {CloudGame::Read(node + "/private/gj")["a"]}, CloudGame::Read(node + "/private/ai")};
    BackendManager::Instance()->DB->UpdateDirectly(
        {{node + "/private/gj", Json::Write(other)}, {node + "/private/afa/status", "\"looked\""}}, {});
    Game::Frames(1);
    if (isDeed)
      Win();
    else
      Data().lives = 2, SaveManager::SaveGame();
    Game::Frames(1);
    CHECK_FALSE(AccountRecord::IsBehind());
    Win();
    Game::Frames(2);
    CHECK_FALSE(AccountRecord::IsBehind());
    // The bool adds the first win: level 27 after a deed, otherwise 26.
    CHECK(Shown().currentLevelPlayed == firstLevel + 1 + isDeed);
    CheckWhole();
    phone.Close(false);
  }
}

TEST_CASE("What the operators have put right is taken over once, also when the cloud doesn't hear of that at first") {
  CloudFixture cloud;
  Device phone(cloud.address);
  phone.Open();
  Begin();
  const std::string node = Node();
  phone.Close(false);
  Unheard(cloud).Put(node + "/private/cc", true);
  phone.Open([] {
    *HttpClient::trouble = [](const HttpRequest& request) {
      return HttpClient::Trouble{.isLost = request.method != "GET" && !request.address.ends_with("/events")};
    };
  });
  // The phone has read the operators' record, but the cloud hasn't heard so and still holds the
  // value put there above. Taking it over a second time after the restart would throw away the two
  // wins.
  cloud.Stop();
  Game::Frames(0.1f);
  *HttpClient::trouble = nullptr;
  Win();
  Win();
  cloud.Restart();
  Game::Frames(5);
  CHECK_FALSE(AccountRecord::IsBehind());
  phone.Close(false);
  CheckOn({&phone}, firstLevel + 2);
}

TEST_CASE("What the record that counts hasn't got doesn't stay from the one before") {
  CloudFixture cloud;
  Device phone(cloud.address), tablet(cloud.address);
  phone.Open();
  Begin();
  phone.Close(false);
  tablet.Open();
  tablet.Close(false);
  cloud.Stop();
  phone.Open();
  // The phone gets progress in the event and coins without a level, and the tablet's win comes
  // later. The tablet opens first, so its record reaches the cloud and the phone has to give way.
  Data().weeklyEventProgress.emplace().currentLevel = 2;
  Coins().Add(coinsOfLevel);
  Game::Frames(0.5f);
  phone.Close(false);
  tablet.Open();
  Win();
  tablet.Close(false);
  cloud.Restart();
  for (Device* device : {&tablet, &phone, &tablet}) {
    device->Open();
    Game::Frames(1);
    // The tablet's record has no such entry, so the phone must empty its own and not just
    // overwrite what it finds in the copy.
    CHECK_FALSE(Data().weeklyEventProgress);
    CheckWhole();
    device->Close(false);
  }
}
