/*
 * Checks the tools for developers: typed amounts, a clock that can be put forward, a log in pages,
 * the gate by player name and device, and the table of level attempts. Each test starts with Core
 * initialised by the fixture, works through the tools' static calls or a component, and mostly
 * reads the outcome from the saved player data. Two tests restart the game halfway, so what they
 * check afterwards must have outlived the run; they have to initialise Core again themselves, as
 * the fixture does it just once.
 */
#include "GameFixture.h"
#include "LogLines.h"
#include "developer/CheatMode.h"
#include "developer/DeveloperClock.h"
#include "developer/DeveloperItems.h"
#include "developer/LogPages.h"
#include "developer/Tester.h"
#include "developer/TestingManager.h"
#include "engine/Clock.h"
#include "engine/Files.h"
#include "engine/Setup.h"
#include "engine/Text.h"
#include "engine/Vault.h"
#include "foundation/SaveManager.h"
#include "shell/Core.h"
#include "shell/Settings.h"
#include "shell/TimeManager.h"

namespace {

struct Developer : Game {
  Developer() { Core::Instance()->Init(); }
  static PlayerData& Player() { return SaveManager::playerData(); }
};

}  // namespace

TEST_CASE_FIXTURE(Developer, "what isn't an amount adds nothing but a line in the log") {
  const double coins = Player().privateData.totalCoins;
  DeveloperItems::Add("Money", "40");
  CHECK(Player().privateData.totalCoins == coins + 40);
  // Hours and minutes end in one sum of minutes, and a minus sign is accepted: 2 * 60 - 5 = 115.
  DeveloperItems::Add("hour", "2");
  DeveloperItems::Add("minute", "-5");
  CHECK(Player().addedTime == 115);
  DeveloperItems::Add("iap", "monthly_pass");
  // The pass added above is the last purchase. With its date set to now, 10 points count
  // threefold, hence the 30 below.
  Player().privateData.purchasedIAPs.back().purchaseDate = Clock::UtcNow();
  const int points = Player().privateData.totalPoints;
  DeveloperItems::Add("points", "10");
  CHECK(Player().privateData.totalPoints == points + 30);

  // Nothing, a word, an exponent, a number beyond 64 bits, and one that would still fit into a
  // signed 64-bit integer but is refused as well.
  for (const char* typed : {"", "many", "1e9", "99999999999999999999", "9000000000000000000"}) {
    CAPTURE(typed);
    const LogLines log(Log::Level::Warning);
    for (const std::string& item : DeveloperItems::Names())
      if (item != "iap") DeveloperItems::Add(item, typed);
    // One warning for each name except "iap", which takes the name of a product instead of an
    // amount.
    CHECK(log.lines.size() == DeveloperItems::Names().size() - 1);
  }
  CHECK(Player().privateData.totalCoins == coins + 40);
  CHECK(Player().addedTime == 115);
}

TEST_CASE_FIXTURE(Developer, "the clock put over midnight brings the new day, and goes on in the next run") {
  Clock::SetUtcNow(DateTime(2026, 3, 2, 22));
  TimeManager& time = ServerClock();
  time.canUpdateLoginInfoToDB = true;
  time.SetServerTime(Clock::UtcNow());
  Frames(0.1f);
  int days = 0;
  time.OnDayChanged = [&days] { ++days; };
  DeveloperClock::PutForward(60);
  Frames(0.1f);
  CHECK(days == 0);
  // From 22:00 the first 60 minutes lead to 23:00, still Monday; 61 more lead to 00:01 on Tuesday.
  DeveloperClock::PutForward(61);
  Frames(0.1f);
  CHECK(days == 1);
  CHECK(DeveloperClock::Text().find("Tuesday") != std::string::npos);

  Restart();
  Core::Instance()->Init();
  // 60 + 61 minutes, read from the save after the restart.
  CHECK(Player().addedTime == 121);
  DeveloperClock::Reset();
  CHECK(Player().addedTime == 0);
}

TEST_CASE_FIXTURE(Developer, "the log keeps its last 20000 characters, and follows who reads its end") {
  SceneObject* object = SceneObject::Make("Log");
  // While the object is inactive, lines are counted and kept but the text on the screen stays
  // empty.
  object->SetActive(false);
  auto* log = object->Add<LogPages>();
  log->text = SceneObject::Make("Text", object)->Add<Text>();
  log->pageText = SceneObject::Make("Page", object)->Add<Text>();
  log->rows = 5;
  // 25 * 995 is 24875 characters, more than the limit, so the oldest must have been dropped for
  // the count to match it exactly.
  for (int line = 0; line < 25; ++line) log->Append(Log::Level::Info, std::string(995, 'a'));
  CHECK(log->CharacterCount() == LogPages::MAX_CHARACTERS);
  CHECK(log->text->text.empty());

  object->SetActive(true);
  log->Append(Log::Level::Error, "the last");
  CHECK(log->text->text.find("the last") != std::string::npos);
  // Having left the last page, the reader must not be moved by a new line.
  log->PreviousPage();
  const std::string page = log->text->text;
  log->Append(Log::Level::Error, "one more");
  CHECK((log->text->text == page));
}

TEST_CASE_FIXTURE(Developer, "a name opens the tools only on a tester's device") {
  struct Case {
    const char* name;
    const char* device;
    const char* marker;
    bool hasMarker, testsLevels;
  };
  Settings::Get().cheatActivate = true;
  // The marker is found whatever the device says, but doesn't make a testing build; the same name
  // without a marker does so with the device on and not with it off.
  for (const Case& one : {Case{"VeXoRtUmPaQi", "off", "", false, false},
                          {"VeXoRtUmPaQi", "on", "", false, true},
                          {"Robin", "on", "", false, false},
                          {"wordy12", "off", "wordy", true, false},
                          {"wordy12", "on", "wordy", true, false}}) {
    CAPTURE(one.name);
    CAPTURE(one.device);
    Player().publicData.playerName = one.name;
    Setup::Set("tester.device", one.device);
    Setup::Set("cloud.testMarker", one.marker);
    CHECK(Tester::HasMarker() == one.hasMarker);
    CHECK(TestingManager::TESTING_BUILD() == one.testsLevels);
  }
  // Uses what the last case left behind: the name "wordy12" with the marker "wordy".
  CHECK(Tester::AfterMarker() == "12");
  CHECK(CheatMode::ReachLevel(0) == 1);
  CHECK(CheatMode::ReachLevel(12) == 12);
  CHECK(CheatMode::ReachLevel(1'000'000) == Player().publicData.currentLevelPlayed + 1);
}

TEST_CASE_FIXTURE(Developer, "attempts of all runs are exported as a table") {
  // These two attempts are made before the restart and without a call to SaveTestingData, yet must
  // be numbered 1 and 2 in the table.
  TestingManager::UpdateTestingData(12, {.moveLeft = 0, .goalLeft = "0|12|", .boosterCreated = 3, .complete = false});
  TestingManager::UpdateTestingData(12, {.moveLeft = 0, .goalLeft = "0|2|", .boosterCreated = 5, .complete = false});
  Restart();
  Core::Instance()->Init();
  TestingManager::UpdateTestingData(12, {.moveLeft = 4, .goalLeft = "0|0|", .boosterCreated = 6, .complete = true});
  TestingManager::SaveTestingData();
  std::string csv;
  for (const std::string& file : Files::List(Files::Data()))
    if (file.ends_with(".csv")) csv = *Vault::FromBase64(*Files::Read(Files::Data() + "/" + file));
  // The level is written in the first row of its attempts and left blank in the next ones.
  CHECK(csv ==
        "Level,Attempt,Moves Left,Goal Left,Booster Created,Complete\n"
        "12,1,0,0|12|,3,False\n,2,0,0|2|,5,False\n,3,4,0|0|,6,True\n");
}
