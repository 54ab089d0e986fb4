/*
 * Plays several devices of one account against one cloud and checks that levels, furniture,
 * purchases and presents end up as they should. One device is open at a time, and the helpers act
 * on the SaveManager data of that one, so they only make sense between Open and Close. Two tests
 * draw their order of visits, network losses and acts from a seed; the others play out one fixed
 * story each. The random tests end with quiet rounds in which every device is opened online, and
 * check only the last of these, when all have had time to agree.
 */
#include <algorithm>
#include <cstdlib>
#include <random>
#include <set>

#include "Device.h"
#include "backend/cloud/Claims.h"
#include "backend/cloud/HeldWrites.h"
#include "backend/http/HttpClient.h"
#include "cloud/Claim.h"
#include "economy/currencies/CoinsManager.h"
#include "economy/shop/IAPManager.h"
#include "economy/shop/ShopData.h"
#include "engine/Clock.h"
#include "shell/account/AccountFlow.h"
#include "shell/windows/WSettings.h"

namespace {

// The first is what one Device::BuyGems is expected to bring. The other two are paid and charged
// by the helpers below, so that the coins of a game can be worked out from its levels and pieces
// alone.
constexpr int gemsOfPurchase = 160, coinsOfLevel = 50, coinsOfPiece = 100;

// Each present is a gem.
const Claim presentMark("dreamVazaFeed/test/presents/*/$uid", Claim::SetsTrue);
// Each run of this callback adds a gem, so a present that is paid twice shows up as a surplus in
// totalGems.
const Claims presents("test present",
                      [](const std::string&, const std::string&) { ++SaveManager::privateData().totalGems; });

PrivateData& Data() { return SaveManager::privateData(); }
int& Levels() { return SaveManager::publicData().currentLevelPlayed; }

// What a device has when it's put down.
struct Holding {
  int levels = 0, challengeLevels = 0;
  std::int64_t saved = 0;
  std::vector<int> pieces;
  // The defaulted comparison goes by the order of declaration: levels, then challenge levels, then
  // the time of saving, then pieces. So 7 levels beat 6 with a later date. Moving a field changes
  // which holding the first test takes for the winner.
  auto operator<=>(const Holding&) const = default;
};
Holding Hold() {
  return {Levels(), Data().currentChallengingLevel, Data().lastSavedDate.UnixMilliseconds(),
          Data().decorItemBought.at(0)};
}

// Level and coins rise together, 50 for each level, on which the sum of coins in the first test
// relies.
void WinLevel() {
  ++Levels();
  Coins().Add(coinsOfLevel);
}

// Brings no coins, so challenge levels don't enter into that sum.
void WinChallenge() {
  ++Data().currentChallengingLevel;
  SaveManager::SaveGame();
}

// Bit 2 of a category's number stands for the one piece that is bought here: 1 becomes 3. A piece
// that is there already, or fewer than 100 coins, leaves everything as it is, so each category is
// paid for at most once in a game.
void Furnish(std::size_t category) {
  int& variants = Data().decorItemBought.at(0).at(category);
  if (variants & 2 || Data().totalCoins < coinsOfPiece) return;
  variants |= 2;
  Coins().Subtract(coinsOfPiece);
}

// Puts the number and the user in the places of the star and $uid in the claim, so number 3 always
// names the same mark for one account, on whichever device. Somebody has to be signed in.
void TakePresent(int number) {
  presents.Take(
      {.mark = "dreamVazaFeed/test/presents/p" + std::to_string(number) + "/" + BackendManager::User()->UserId}, {});
}

// Only the first start needs the cloud.
void StartOnce(Device& one, Device& other) {
  for (Device* device : {&one, &other}) {
    device->Open();
    device->Close(false);
  }
}

// Pays on the open device what the account has bought and this game hasn't got. Each id must be
// one that ShopData knows, since what Find returns is dereferenced at once.
void GiveOwed() {
  for (const std::string& id : Purchases().Owed()) Purchases().GivePurchase(*ShopData::Find(id));
}

// Counts by the same bit that Furnish sets: {1, 3, 2} gives 2. Times coinsOfPiece that is what was
// spent.
int PiecesOf(const Holding& holding) {
  return static_cast<int>(std::ranges::count_if(holding.pieces, [](int variants) { return variants & 2; }));
}

}  // namespace

TEST_CASE("Whatever the devices of an account do by turns, one record counts, and nothing is lost or comes twice") {
  const char* wanted = std::getenv("SEQUENCES");
  // SEQUENCES sets how many seeds are tried, 16 without it. Text that isn't a number becomes 0,
  // and then no sequence is played at all.
  for (int seed = 1; seed <= (wanted ? std::atoi(wanted) : 16); ++seed) {
    CAPTURE(seed);
    // Odd seeds play with two devices, even ones with three. The third is constructed in either
    // case, but isn't opened when there are two.
    const std::size_t count = seed % 2 ? 2 : 3;
    std::minstd_rand random(static_cast<unsigned>(seed));
    const auto chance = [&](unsigned percent) { return random() % 100 < percent; };
    CloudFixture cloud;
    Device devices[]{Device(cloud.address), Device(cloud.address), Device(cloud.address)};
    std::vector<Holding> holdings(count);
    int purchases = 0;
    std::set<int> taken;
    // Frames pass quicker than real time, from which each start takes the date. It must not go back to what the other
    // device has lived through: two purchases of the same millisecond are one.
    DateTime latest;
    StartOnce(devices[0], devices[1]);
    // StartOnce takes a pair, so devices[1] is merely opened and closed once more here.
    if (count == 3) StartOnce(devices[2], devices[1]);

    for (std::size_t visit = 0; visit < 4 * count; ++visit) {
      const std::size_t place = random() % count;
      bool isOnline = chance(60);
      if (!isOnline) cloud.Stop();
      devices[place].Open();
      Clock::SetUtcNow(std::max(Clock::UtcNow(), latest));
      for (int acts = 1 + static_cast<int>(random() % 5); acts > 0; --acts) {
        // The network may also fail in the middle of a visit. The flag goes with it, so that later
        // acts of this visit count as offline and the cloud is restarted at its end.
        if (isOnline && chance(15)) {
          cloud.Stop();
          isOnline = false;
          Game::Frames(0.1f);
        }
        const int number = static_cast<int>(random() % 8);
        switch (random() % 6) {
          case 0: WinLevel(); break;
          case 1: WinChallenge(); break;
          case 2:
          // Two cases of six furnish, twice the chance of any other act. The categories are 3 to
          // 10, one for each number.
          case 3: Furnish(3 + static_cast<std::size_t>(number)); break;
          case 4:
            Device::BuyGems();
            ++purchases;
            break;
          case 5:
            TakePresent(number);
            // Only a present that was taken online is sure to be paid. One that is taken offline
            // must bring nothing unless its number is also taken online some time, or the gems at
            // the end are one too many.
            if (isOnline) taken.insert(number);
            break;
        }
        Game::Frames(0.1f);
      }
      // Finish comes before Hold, so that the date of saving in the holding is the one with which
      // the device is put down. The winner may hang on that date.
      SaveManager::Finish();
      holdings[place] = Hold();
      latest = Clock::UtcNow();
      devices[place].Close(chance(40));
      if (!isOnline) cloud.Restart();
    }

    // At rest, on each device in turn: first all hear of the record that counts, then each pays the prizes into it that
    // only it had. Before the second one is heard of, a late prize on the first may make a record that is as far the
    // newest.
    const auto winner = std::ranges::max_element(holdings);
    for (std::size_t turn = 0; turn < 3 * count; ++turn) {
      devices[turn % count].Open();
      Game::Frames(1);
      GiveOwed();
      for (const int number : taken) TakePresent(number);  // its request may never have come
      Game::Frames(1);
      // Only the third round is checked: turns 4 and 5 with two devices, 6 to 8 with three.
      if (turn >= 2 * count) {
        const Holding now = Hold();
        CHECK(now.levels == winner->levels);
        CHECK(now.challengeLevels == winner->challengeLevels);
        // Levels weigh more than the date, so they are certain whoever wins. With equal levels the
        // date decides, and the late prize told of above can put the first device's record in
        // front. So furniture is compared only if the winner is that first device.
        if (winner == holdings.begin()) CHECK(now.pieces == winner->pieces);
        // A new game stands at 5, hence the subtraction. With 7 levels and one piece this is the
        // initial amount plus 100 minus 100.
        CHECK(Data().totalCoins ==
              SaveManager::INITIAL_COINS + coinsOfLevel * (now.levels - 5) - coinsOfPiece * PiecesOf(now));
        CHECK(std::ssize(Data().purchasedIAPs) == purchases);
        // Two purchases and three different presents make 2 * 160 + 3 = 323. A lost payment lowers
        // the sum, a double one raises it.
        CHECK(Data().totalGems == gemsOfPurchase * purchases + std::ssize(taken));
        CHECK(HeldWrites::IsEmpty());
        CHECK(CloudGame::Remote() == CloudGame::Local());
      }
      devices[turn % count].Close(false);
    }
  }
}

TEST_CASE("What a lost phone has bought isn't lost when another device bought something later, without a network") {
  CloudFixture cloud;
  Device lost(cloud.address), kept(cloud.address);
  StartOnce(lost, kept);
  lost.Open();
  Device::BuyGems();
  Game::Frames(0.2f);
  const DateTime bought = Clock::UtcNow();
  lost.Close(false);

  cloud.Stop();
  kept.Open();
  // The second purchase has to be the later one, so that this device's record is the newer and
  // replaces the one with the first purchase.
  Clock::SetUtcNow(bought.AddMinutes(1));
  Device::BuyGems();
  Game::Frames(0.2f);
  cloud.Restart();
  // Until the held writes have gone out, the cloud knows of the first purchase only, and the next
  // line would find one entry.
  Game::Until([] { return HeldWrites::IsEmpty(); });
  CHECK(CloudGame::Read("users/$uid/private/o").size() == 2);
  GiveOwed();
  Game::Frames(0.2f);
  CHECK(Data().totalGems == 2 * gemsOfPurchase);
  kept.Close(false);
}

namespace {

// Who has to choose goes on with the other device's game.
void LogOut() {
  // Resets the game whatever the log-out reports. The question comes up only if two games differ;
  // without one nothing is pressed.
  SceneObject::Make("Flow")->Add<AccountFlow>()->LogOut([](bool) { WSettings::ResetGame(); });
  Game::Frames(0.5f);
  if (WInfo* question = World::Find<WInfo>()) question->OnButtonClick("pos");
  Game::Frames(1);
  CHECK(BackendManager::User()->IsAnonymous());
}

}  // namespace

TEST_CASE("Who logs out leaves to the account what was bought in the game that goes, and a prize on its way") {
  CloudFixture cloud;
  Device tablet(cloud.address), pc(cloud.address);
  StartOnce(tablet, pc);
  cloud.Stop();
  tablet.Open();
  Device::BuyGems();
  WinLevel();
  Game::Frames(0.2f);
  tablet.Close(false);
  cloud.Restart();
  pc.Open();
  WinLevel();
  WinLevel();
  Game::Frames(0.2f);
  pc.Close(false);
  // The tablet stands at 6 with a purchase made offline, the PC's game at 7. LogOut takes the
  // PC's, so the tablet's level goes, while its purchase must stay with the account for GiveOwed
  // to pay on the PC.
  tablet.Open(&LogOut);
  tablet.Close(false);

  pc.Open();
  GiveOwed();
  Game::Frames(0.2f);
  CHECK(Levels() == 7);
  CHECK(Data().totalGems == gemsOfPurchase);
  *HttpClient::trouble = [](const HttpRequest& request) {
    return HttpClient::Trouble{.delay = request.address.ends_with("/Claim") ? 0.7f : 0};
  };
  // The claim is held up for 0.7 seconds and LogOut begins at once, so the player leaves while the
  // prize is still on its way. It has to turn up on the tablet.
  TakePresent(1);
  LogOut();
  pc.Close(false);
  tablet.Open();
  Game::Frames(0.2f);
  CHECK(Data().totalGems == gemsOfPurchase + 1);
  tablet.Close(false);
}

TEST_CASE("What waited for a network doesn't mix with another device's record") {
  CloudFixture cloud;
  Device first(cloud.address), second(cloud.address);
  StartOnce(first, second);
  first.Open();
  WinChallenge();
  TakePresent(1);
  Game::Frames(0.2f);
  CHECK(Data().totalGems == 1);
  const DateTime taken = Clock::UtcNow();
  first.Close(false);

  cloud.Stop();
  second.Open();
  // A minute later than the first device's last act, so that this offline record counts as the
  // newer one when the cloud is back.
  Clock::SetUtcNow(taken.AddMinutes(1));
  WinLevel();
  Game::Frames(0.2f);
  second.Close(false);

  cloud.Restart();
  second.Open();
  CHECK(Levels() == 6);
  // The first device had won a challenge, which would make this 1 if records were mixed field by
  // field. The newer record counts as a whole.
  CHECK(Data().currentChallengingLevel == 0);
  CHECK(CloudGame::Remote() == CloudGame::Local());
  second.Close(false);
  first.Open();
  CHECK(Levels() == 6);
  CHECK(Data().totalGems == 1);  // paid again, since this record hadn't got it
  first.Close(false);
}

namespace {

using Marks = std::set<std::string>;

// Each work leaves its name in the record.
Marks MarksOf(const std::vector<std::string>& names) {
  Marks works;
  for (const std::string& name : names)
    if (name.starts_with("work")) works.insert(name);
  return works;
}
// Takes the first set by value and thins out that copy, so the caller's set stays as it was. {1,
// 2} without {2, 3} is {1}.
Marks Without(Marks works, const Marks& others) {
  for (const std::string& other : others) works.erase(other);
  return works;
}

// The name goes into the list before the win, so that a save made by the win already holds it. Odd
// numbers win a level, even ones a challenge.
void DoWork(int number) {
  Data().fixDataToggleList.push_back("work " + std::to_string(number));
  number % 2 ? WinLevel() : WinChallenge();
}

}  // namespace

TEST_CASE("Nobody loses a level or furniture without having chosen so, and nobody is asked without need") {
  const char* wanted = std::getenv("SEQUENCES");
  int questions = 0;
  for (int seed = 1; seed <= (wanted ? std::atoi(wanted) : 16); ++seed) {
    CAPTURE(seed);
    const std::size_t count = seed % 2 ? 2 : 3;
    std::minstd_rand random(static_cast<unsigned>(seed));
    const auto chance = [&](unsigned percent) { return random() % 100 < percent; };
    Marks givenUp;
    // Stands in for the player whenever the game asks. Both sides must hold a work that the other
    // lacks, apart from those given up before, or the question was needless. With 1 and 2 here and
    // 1 and 3 there, taking the copy gives up 2, and keeping this game gives up 3.
    Device::takesCopy = [&](const PlayerParts& copy, const RecordChoice&) {
      // A copy without this key counts as one without works.
      const auto there = nlohmann::json::parse(copy.privateJson).value("zzz", std::vector<std::string>());
      const Marks here = Without(MarksOf(Data().fixDataToggleList), givenUp), other = Without(MarksOf(there), givenUp);
      CHECK_FALSE(Without(here, other).empty());
      CHECK_FALSE(Without(other, here).empty());
      ++questions;
      const bool takesCopy = chance(50);
      givenUp.merge(takesCopy ? Without(here, other) : Without(other, here));
      return takesCopy;
    };
    CloudFixture cloud;
    Device devices[]{Device(cloud.address), Device(cloud.address), Device(cloud.address)};
    StartOnce(devices[0], devices[1]);
    if (count == 3) StartOnce(devices[2], devices[1]);
    Marks all;
    for (std::size_t visit = 0; visit < 5 * count; ++visit) {
      Device& device = devices[random() % count];
      bool isOnline = chance(60);
      if (!isOnline) cloud.Stop();
      device.Open();
      if (isOnline && chance(40)) Device::SpoilNetwork(chance);
      for (int acts = static_cast<int>(random() % 4); acts > 0; --acts) {
        if (isOnline && chance(15)) {
          cloud.Stop();
          isOnline = false;
          Game::Frames(0.1f);
        }
        if (chance(50)) {
          // The size is still the same when the next line makes the name, so work and mark agree,
          // and the numbers run 0, 1, 2 without a gap.
          DoWork(static_cast<int>(all.size()));
          all.insert("work " + std::to_string(all.size()));
        } else {
          // It leaves no mark, so two games that differ only by gifts would fail the checks in
          // takesCopy if the game asked about them.
          Coins().Add(5);  // a gift
        }
        Game::Frames(0.1f);
      }
      device.Close(chance(40));
      if (!isOnline) cloud.Restart();
    }
    for (std::size_t turn = 0; turn < 2 * count; ++turn) {
      devices[turn % count].Open();
      Game::Frames(1);
      if (turn >= count) {
        // Of all works only those that a choice gave up may be missing.
        CHECK(Without(Without(all, givenUp), MarksOf(Data().fixDataToggleList)).empty());
        CHECK(HeldWrites::IsEmpty());
        CHECK(CloudGame::Remote() == CloudGame::Local());
      }
      devices[turn % count].Close(false);
    }
  }
  // Without a single question the checks in takesCopy would never have run, and the test would
  // prove little.
  CHECK(questions > 0);
  // takesCopy is static and refers to locals of this test, so it must not stay set for the tests
  // that follow.
  Device::takesCopy = nullptr;
}
