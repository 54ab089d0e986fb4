// One person with two devices that didn't hear of each other, from the title to home.
#include "CloudGame.h"
#include "Device.h"
#include "backend/bundles/AssetBundleManager.h"
#include "backend/cloud/BackendDbManager.h"
#include "engine/Clock.h"
#include "engine/DateTime.h"
#include "engine/Scenes.h"
#include "engine/Text.h"
#include "engine/World.h"
#include "foundation/DataTexts.h"
#include "pilot/Pilot.h"
#include "shell/SceneID.h"
#include "shell/windows/WInfo.h"
#include "vaza/decoration/DecorManager.h"

namespace {

// The names of the question's two buttons, which the pilot taps.
constexpr const char *thisDevice = "Negative", *theOther = "Positive";

const char* const question =
    "You played on two devices separately. Only one of the games can go on. This device: Level {0} The other: Level "
    "{1}";

// Must give the question letter for letter as the screen shows it. The second form is for games
// that differ in level, the first takes any text, such as that from With.
std::string Asked(const std::string& here, const std::string& there) {
  return Utilities::Replace(Utilities::Replace(question, "{0}", here), "{1}", there);
}
std::string Asked(int here, int there) { return Asked(std::to_string(here), std::to_string(there)); }
// With(26, 3) gives "26, furniture: 3", which follows the word Level in the question.
std::string With(int level, int furniture) {
  return std::to_string(level) + ", furniture: " + std::to_string(furniture);
}

// A device's owner stands before the title.
struct Visit {
  // Starts the game from a device's folder and stops at the title. Address, news and clock are set
  // before PlayGame, since the start already uses them. A test ends a visit by leaving its block,
  // and the next Visit with the same folder finds what the device has saved.
  Visit(const CloudFixture& cloud, const Folder& folder, const char* news = "two games", bool signsIn = true)
      : pilot(folder.path, folder.path) {
    pilot.pictures = Pilot::Pictures::None;
    Setup::Set("cloud.address", cloud.address);
    Setup::Set("home.only", news);
    // The device takes its time from the cloud's clock, so both agree on the day when a visit
    // begins.
    Clock::SetUtcNow(DateTime::FromUnixMilliseconds(cloud.now()));
    pilot.PlayGame();
    pilot.See("Tap");
    // Only a guest signs in here. Who is linked already, or has no user at all, stays so; thus a
    // later visit without a network needs no sign-in.
    if (!signsIn || !BackendManager::User() || !BackendManager::User()->IsAnonymous()) return;
    BackendManager::Instance()->Auth->LinkWithCredential(Credential{"google", "Mira"});
    pilot.Wait(1);
  }
  void GoHome() {
    AssetBundleManager::Instance()->checkAdditionalDataInInit = true;  // no offer of more rooms
    pilot.Tap("Background");
  }
  void SeeLevel(int level) { pilot.See("Play", "Level " + std::to_string(level)); }
  Pilot pilot;
};

// Two devices of one account, a cloud and a calendar. The constructor plays on the PC to level 16
// and then merely signs in on the tablet; seeing 16 there shows that both share one game before a
// test parts them.
struct Household {
  // Has to be declared before the cloud, whose clock reads it.
  DateTime now{2026, 3, 1, 9};  // a Sunday
  CloudFixture cloud{[this] { return now.UnixMilliseconds(); }};
  const Folder pc, tablet;
  // Both are at level 16.
  Household() {
    Open(pc, 16);
    Visit visit(cloud, tablet);
    visit.GoHome();
    visit.SeeLevel(16);
  }
  // Moves the date by one day while the cloud is down, and leaves the cloud running, even if it
  // was stopped before. A device hears of the new day with its next Visit.
  void StartDay() {
    cloud.Stop();
    now = now.AddDays(1);
    cloud.Start();
  }
  // Level and pieces are totals to be reached, not amounts to add: the week below asks for 1, 2,
  // 3, 3 and 3 pieces and ends with 3. With 0 the furniture is left alone.
  void Open(const Folder& device, int level, int pieces = 0) {
    Visit visit(cloud, device);
    visit.GoHome();
    if (pieces > 0) visit.pilot.Furnish("LIVING_ROOM", pieces);
    visit.pilot.ReachLevel(level);
    visit.pilot.Wait(1);
  }
  void OpenOffline(const Folder& device, int level, int pieces = 0) {
    cloud.Stop();
    Open(device, level, pieces);
    cloud.Restart();
  }
};

}  // namespace

TEST_CASE_FIXTURE(Household, "Who played all week on the train and at home chooses on Saturday which game goes on") {
  // What both devices share at the start of a week. In the first the tablet gets to 26 with 3
  // pieces and the PC to 29 with none; the tablet's game is kept. In the second they get to 36
  // with 6 and 39 with 3, and the PC's is taken.
  int level = 16, pieces = 0;
  for (const bool isTablets : {true, false}) {
    CAPTURE(isTablets);
    for (int day = 1; day <= 5; ++day) {
      StartDay();
      OpenOffline(tablet, level + 2 * day, pieces + std::min(day, 3));
      Open(pc, level + 2 * day + 3, pieces);
    }
    StartDay();
    {
      Visit saturday(cloud, tablet);
      saturday.GoHome();
      saturday.pilot.See("Message", Asked(With(level + 10, pieces + 3), With(level + 13, pieces)));
      // The battery ends, and nothing has been chosen.
    }
    level += isTablets ? 10 : 13;
    pieces += isTablets ? 3 : 0;
    {
      // The same question must come again, since the last visit ended without an answer.
      Visit saturday(cloud, tablet);
      saturday.GoHome();
      saturday.pilot.Tap(isTablets ? thisDevice : theOther);
      saturday.SeeLevel(level);
    }
    StartDay();
    for (const Folder* device : {&pc, &tablet}) {
      Visit sunday(cloud, *device);
      sunday.GoHome();
      sunday.SeeLevel(level);
      CHECK(FurnitureRules().GetBoughtDecorCount(0) == pieces);
    }
  }
}

TEST_CASE_FIXTURE(Household, "Who plays before the Wi-Fi is up is asked at home, and not thrown out") {
  for (const bool isHere : {true, false}) {
    CAPTURE(isHere);
    // The second round goes on with the same household, so its level must lie above the 23 that
    // the first one reached.
    const int level = isHere ? 20 : 30;
    Open(pc, level);
    cloud.Stop();
    Visit laptop(cloud, tablet);
    laptop.GoHome();
    laptop.pilot.ReachLevel(level + 2);
    cloud.Restart();
    laptop.pilot.Wait(5);
    CHECK(Scenes::ActiveIndex() == SceneID::DecorScene);
    // The stored number is one below the level shown: 19 for level 20. The laptop's 22 must not
    // have replaced the PC's game before somebody has chosen.
    CHECK(CloudGame::Read("users/$uid/public/b") == level - 1);
    laptop.pilot.ReachLevel(level + 3);
    laptop.pilot.See("Message", Asked(level + 3, level));
    laptop.pilot.Tap(isHere ? thisDevice : theOther);
    // Taking the other game leads back to the title, while keeping this one stays at home.
    if (!isHere) laptop.GoHome();
    laptop.SeeLevel(isHere ? level + 3 : level);
    laptop.pilot.Wait(2);
    CHECK(CloudGame::Remote() == CloudGame::Local());
  }
}

TEST_CASE_FIXTURE(Household, "Who merely looked in without a network, and took what came up, isn't asked") {
  {
    cloud.Stop();
    Visit look(cloud, tablet, "");
    look.GoHome();
    look.pilot.HearNews();
    // The news and the gift change the tablet's game without any level or furniture. That must not
    // count as a second game, so the tablet goes to the PC's level 20 without a question.
    look.pilot.Give("5 money");
    look.pilot.Wait(1);
  }
  cloud.Restart();
  Open(pc, 20);
  for (const Folder* device : {&tablet, &pc}) {
    Visit next(cloud, *device);
    next.GoHome();
    next.SeeLevel(20);
  }
}

TEST_CASE_FIXTURE(Household, "Who keeps this game while the other device plays on chooses again") {
  OpenOffline(tablet, 20);
  Open(pc, 25);
  Visit saturday(cloud, tablet);
  saturday.GoHome();
  saturday.pilot.See("Message", Asked(20, 25));
  const std::string node = "users/" + BackendManager::User()->UserId + "/";
  auto last = CloudGame::Read(node + "private/gj");
  // Makes the cloud's record look as if the other device had played one more level while the
  // question is open. The former "a" has to go into "b" before "a" is overwritten, or the record
  // would no longer tell what it came from.
  last["b"] = nlohmann::json::array({last["a"]});
  last["a"] = "other";
  last["c"] = last["d"]["other"] = 9000000000000;
  BackendManager::Instance()->DB->UpdateDirectly(
      {{node + "public/b", "25"}, {node + "private/ai", "9000000000000"}, {node + "private/gj", last.dump()}}, {});
  saturday.pilot.Tap(thisDevice);
  // The first answer was given to a game at 25 that has since been replaced. The stored 25 shows
  // as 26, and the player is asked once more instead of overwriting it.
  saturday.pilot.See("Message", Asked(20, 26));
  saturday.pilot.Tap(thisDevice);
  saturday.SeeLevel(20);
  saturday.pilot.Wait(1);
  CHECK(CloudGame::Remote() == CloudGame::Local());
}

TEST_CASE_FIXTURE(Household, "Who was signed out unasked is told so at home, and goes on with the account") {
  Visit visit(cloud, tablet, "account");
  // An account has room for a few devices only.
  AccountClient& client = *BackendManager::Instance()->Auth->Client();
  for (int devices = 0; devices < 12; ++devices) client.SignIn({"google", "Mira"}, {});
  visit.pilot.Wait(1);
  // Without a token at hand, WithToken has to get a new one, and there it comes out that this
  // device's place went to the many sign-ins above.
  client.DropToken();
  client.WithToken({});
  visit.pilot.Wait(1);
  visit.GoHome();
  visit.pilot.See("Message", "You were signed out. Sign in again to keep your game safe.");
  visit.pilot.Tap("Positive");
  visit.pilot.Tap("Google", "Connect");
  visit.pilot.Tap("Mira");
  visit.GoHome();
  visit.SeeLevel(16);
}

TEST_CASE_FIXTURE(Household, "Who is signed out while the question waits for the next visit home plays on") {
  Open(pc, 20);
  cloud.Stop();
  Visit laptop(cloud, tablet);
  laptop.GoHome();
  laptop.pilot.ReachLevel(22);
  cloud.Restart();
  // Time enough to hear of the PC's level 20. From now on a question is due, but only at the next
  // visit home.
  laptop.pilot.Wait(5);
  // Somebody with a social account doesn't become a guest unasked.
  BackendManager::Instance()->Auth->Client()->SignOut();
  REQUIRE_FALSE(BackendManager::User());
  // Coming home from this level is when the question would appear. With nobody signed in it must
  // neither stop the game nor take the level away.
  laptop.pilot.ReachLevel(23);
  laptop.SeeLevel(23);
}

TEST_CASE_FIXTURE(Household, "After a log-out the next player can sign in at once") {
  Visit visit(cloud, tablet);
  visit.pilot.Tap("Settings");
  visit.pilot.Tap("Google", "Log out");
  visit.pilot.Tap("Yes");
  visit.pilot.See("Greeting", "Hello, Guest!");
  visit.pilot.Tap("Settings");
  visit.pilot.Tap("Google", "Connect");
  visit.pilot.Tap("Mira");
  visit.GoHome();
  visit.SeeLevel(16);
}

TEST_CASE_FIXTURE(Household, "Who logs out before both games have met chooses first") {
  cloud.Stop();
  {
    Visit visit(cloud, tablet);
    visit.GoHome();
    visit.pilot.ReachLevel(25);
  }
  cloud.Restart();
  Open(pc, 20);
  {
    Visit visit(cloud, tablet);
    visit.pilot.Tap("Settings");
    visit.pilot.Tap("Google", "Log out");
    visit.pilot.Tap("Yes");
    // The log-out waits for the answer: the guest's greeting comes only after it.
    visit.pilot.See("Message", Asked(25, 20));
    visit.pilot.Tap(thisDevice);
    visit.pilot.See("Greeting", "Hello, Guest!");
  }
  Visit visit(cloud, pc);
  visit.GoHome();
  // The chosen game must have reached the account before the tablet left it, or the PC would still
  // show 20.
  visit.SeeLevel(25);
}

TEST_CASE_FIXTURE(Household, "At the same level furniture tells the games apart, or the last day") {
  // Plays without a new level, so both games stay at 16. The challenge level goes up on each
  // device, so that each has something of its own and a choice is needed.
  const auto play = [this](const Folder& device, int looks, int daysAhead = 0) {
    Visit visit(cloud, device);
    visit.GoHome();
    Clock::SetUtcNow(Clock::UtcNow().AddDays(daysAhead));
    PrivateData& player = SaveManager::privateData();
    player.decorItemBought.at(0).at(3) = looks;
    ++player.currentChallengingLevel;
    SaveManager::SaveGame();
    visit.pilot.Wait(1);
  };
  struct Case {
    int looks;
    int daysAhead;  // the tablet's clock
    const char* difference;
  };
  // Looks of 6 have two bits set and count as two pieces, 2 has one. If furniture is equal, the
  // time is shown: the tablet played two days before the question, less the moments gone by, hence
  // 1d 23h, and the PC one day before. A date 30 days ahead lies in the future, so the tablet's
  // line has no time.
  for (const auto& [looks, daysAhead, difference] :
       {Case{6, 0, "This device: Level 16, furniture: 2\n"},
        {2, 0, "This device: Level 16, played 1d 23h ago\n"},
        {2, 30, "This device: Level 16\nThe other: Level 16, played 23h 59m ago"}}) {
    CAPTURE(difference);
    cloud.Stop();
    play(tablet, looks, daysAhead);
    StartDay();
    play(pc, 2);
    StartDay();
    Visit visit(cloud, tablet);
    visit.GoHome();
    visit.pilot.See("Message");
    CAPTURE(World::Find<WInfo>()->txtMessage->text);
    CHECK(World::Find<WInfo>()->txtMessage->text.find(difference) != std::string::npos);
    // Taking the PC's game makes both devices alike again, with which the next case begins.
    visit.pilot.Tap(theOther);
    visit.SeeLevel(16);
  }
}

TEST_CASE_FIXTURE(Household, "The first look into the own room is no work") {
  Visit visit(cloud, tablet, "none");
  visit.GoHome();
  visit.pilot.Furnish("LIVING_ROOM", 100);
  visit.pilot.Wait(1);
  // A copy from before the visit to the room, to compare with afterwards.
  const Works before = SaveManager::playerData().works;
  visit.pilot.Tap("Rooms");
  visit.pilot.Tap("Free Decor");
  visit.pilot.Tap("Client Item 0/Seasonal/Enter");
  visit.pilot.See("Client Item 0/Seasonal/Enter", "Enter");
  visit.pilot.Tap("Client Item 0/Seasonal/Enter");
  visit.pilot.Wait(3);
  // The look into the room does save something, so the equality below isn't due to nothing having
  // happened.
  CHECK(SaveManager::privateData().freeDecorSaveDatas.size() == 3);
  CHECK(SaveManager::playerData().works == before);
}
