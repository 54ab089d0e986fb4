/*
 * Moves a simulated clock and checks which reminders are due, when they ring and what reaches the
 * desktop. The first tests read the list of reminders worked out for the clock, level and switches
 * just set; later ones pause the engine and run the hidden-window work, partly against a script
 * that replaces the notification program. The clock, the save record, the outside hooks and the
 * environment are shared by the whole process, so a test sets what it depends on first. The last
 * test talks to a cloud and checks which topics end up in the preferences.
 */
#include <SDL.h>

#include <cstdlib>
#include <filesystem>

#include "CloudGame.h"
#include "economy/lives/LifeManager.h"
#include "engine/Clock.h"
#include "engine/DesktopNotice.h"
#include "engine/Engine.h"
#include "engine/Files.h"
#include "engine/Preferences.h"
#include "engine/WhileHidden.h"
#include "events/RemoteEventManager.h"
#include "foundation/Outside.h"
#include "services/LocalNotificationManager.h"

namespace {

using Id = LocalNotificationID;

// The hours until each of them, rounded down; -1 for none.
int HoursUntil(Id id) {
  // The list is asked for anew on each call, so a change of clock, level or switch counts at once.
  // Times are in seconds: 9000 gives 2, and less than an hour gives 0, which still means that the
  // reminder exists.
  for (const LocalNotificationData& reminder : Reminders::All())
    if (reminder.id == static_cast<int>(id)) return reminder.time / 3600;
  return -1;
}

}  // namespace

TEST_CASE("What rings when follows from the player, the weekday and the hour") {
  struct Case {
    int levels;
    const char* now;  // 2026-10-06 is a Tuesday
    Id id;
    int hours;
  };
  // The hours lead to a time of day: 136 hours after Tuesday at ten is Monday at two, and 160
  // hours after Friday at ten is the next Friday at two. Neighbouring levels, such as 6 and 7 for
  // Day1 or 4 and 5 for LoginBonus, pin the first level at which a reminder exists.
  const std::vector<Case> cases = {
      {0, "2026-10-06T10:00:00Z", Id::Day3, 72},
      {0, "2026-10-06T10:00:00Z", Id::Day30, 720},
      {6, "2026-10-06T10:00:00Z", Id::Day1, -1},
      {7, "2026-10-06T10:00:00Z", Id::Day1, 13},
      {7, "2026-10-06T10:00:00Z", Id::Day1Plus, 31},
      {4, "2026-10-06T10:00:00Z", Id::LoginBonus, -1},
      {5, "2026-10-06T10:00:00Z", Id::LoginBonus, 21},
      {5, "2026-10-06T10:00:00Z", Id::VivuzuDedidu, -1},
      {200, "2026-10-06T10:00:00Z", Id::VivuzuDedidu, 136},  // next Monday at two
      {200, "2026-10-05T01:00:00Z", Id::VivuzuDedidu, 1},
      {60, "2026-10-06T10:00:00Z", Id::DivevidUzaziruvu, 16},
      {60, "2026-10-09T10:00:00Z", Id::MovesCollector, 160},  // it's Friday: the next one
      {60, "2026-10-08T23:00:00Z", Id::MovesCollector, 3},
      {60, "2026-10-05T10:00:00Z", Id::WeeklyEvent, 86},  // on Friday, also when no trail is announced yet
      {60, "2026-10-10T10:00:00Z", Id::WeeklyEvent, 134},
      {29, "2026-10-05T10:00:00Z", Id::WeeklyEvent, -1},
      {60, "2026-10-06T10:00:00Z", Id::LifeFull, -1},
      {60, "2026-10-06T10:00:00Z", Id::CalendarEvent, -1},
      {60, "2026-12-09T10:00:00Z", Id::CalendarEvent, 28},
      {29, "2026-12-09T10:00:00Z", Id::CalendarEvent, -1},
      {60, "2026-12-24T10:00:00Z", Id::CalendarEvent, -1},  // the last door
  };
  Game game;
  Core::Instance()->Init();
  outside->isServerTimeKnown = [] { return true; };
  outside->now = [] { return Clock::UtcNow(); };
  // In zone 0 the local hours are those of UTC, so the table holds wherever the test runs.
  Clock::SetZone(0);
  for (const Case& each : cases) {
    DateTime now;
    REQUIRE(DateTime::ParseIso(each.now, now));
    Clock::SetUtcNow(now);
    SaveManager::publicData().currentLevelPlayed = each.levels;
    CAPTURE(each.now);
    CAPTURE(each.levels);
    CAPTURE(static_cast<int>(each.id));
    CHECK(HoursUntil(each.id) == each.hours);
  }

  // The clock still stands at the last case, 24 December with 60 levels, so the switch alone
  // decides here whether MovesCollector is in the list.
  RemoteEventManager& events = RemoteEvents();
  events.InitDataFromLocal();
  for (const bool isOn : {true, false}) {
    events.remoteEventData->switches[RemoteEvent::MovesCollector].isOn = isOn;
    CHECK((HoursUntil(Id::MovesCollector) >= 0) == isOn);
  }
}

TEST_CASE("Before the daily cards nobody is called to a day without a gift") {
  Game game;
  Core::Instance()->Init();
  outside->isServerTimeKnown = [] { return true; };
  SaveManager::privateData().lastDayLoginBonusClaimed = 7;  // the next gift comes on the tenth day
  struct Case {
    int levels, loginDays;
    bool isCalled;
  };
  // After 8 days of login tomorrow is the ninth, which has no gift, so there is no call; after 9
  // it is the tenth. With 28 levels the same 8 days do lead to a call.
  for (const Case& each : {Case{12, 8, false}, {12, 9, true}, {28, 8, true}}) {
    CAPTURE(each.levels);
    CAPTURE(each.loginDays);
    SaveManager::publicData().currentLevelPlayed = each.levels;
    SaveManager::privateData().totalLoginDays = each.loginDays;
    for (const Id id : {Id::Day1, Id::Day1Plus, Id::LoginBonus}) CHECK((HoursUntil(id) >= 0) == each.isCalled);
  }
}

TEST_CASE("With two endless hours a missing heart is back half an hour after them") {
  Game game;
  Core::Instance()->Init();
  SaveManager::privateData().lives = LifeManager::Instance().MaxLives;
  LifeManager::Instance().ReducesLives(1);
  LifeManager::Instance().AddInfiniteLife(120);
  // Two hours and a half are 9000 seconds, which HoursUntil rounds down to 2.
  CHECK(HoursUntil(Id::LifeFull) == 2);
}

TEST_CASE("A reminder rings while the window is hidden, once, and never for somebody who is there") {
  Game game;
  Core::Instance()->Init();
  LocalNotificationManager& manager = Notifications();
  // Time jumps in one step and the hidden-window work runs once afterwards, as the main loop would
  // do it.
  const auto wait = [](int hours) {
    Clock::SetUtcNow(Clock::UtcNow().AddHours(hours));
    WhileHidden::RunAll();
  };
  // Forty days go by with the window open. Nothing may ring, although the time of several
  // reminders would have passed.
  wait(24 * 40);
  CHECK(DesktopNotice::Last().empty());
  Engine::Pause(true);
  const std::size_t count = manager.Pending().size();
  CHECK(count >= 4);
  wait(1);
  CHECK(DesktopNotice::Last().empty());
  // Together with the hour before, 73 hours have gone since the pause, one more than the 72 of
  // Day3 for a new player.
  wait(72);
  CHECK(DesktopNotice::Last() == "One screw left over: Vadiz has put up a shelf. What will stand on it?");
  CHECK(manager.Pending().size() < count);
  Engine::Pause(false);
  CHECK(manager.Pending().empty());
}

namespace {

// In place of the desktop's program stands a script.
struct Desktop : Game {
  explicit Desktop(const std::string& script) {
    const std::string program = folder.path + "/notify-send";
    // The script changes into the test's folder first, so the files it writes by a bare name can
    // be read from there afterwards.
    Files::Write(program, "#!/bin/sh\ncd " + folder.path + "\n" + script);
    std::filesystem::permissions(program, std::filesystem::perms::owner_all);
    // The folder stands in front of the old path, so this notify-send is found before an installed
    // one.
    setenv("PATH", (folder.path + ":" + path).c_str(), 1);
    // Has to be set before SDL starts its video part, which then needs no screen.
    setenv("SDL_VIDEODRIVER", "dummy", 1);
    REQUIRE(SDL_InitSubSystem(SDL_INIT_VIDEO) == 0);
  }
  ~Desktop() {
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    setenv("PATH", path.c_str(), 1);
    unsetenv("SDL_VIDEODRIVER");
  }

  // Initialised before the constructor's body runs, so it keeps the search path as it was and the
  // destructor can put it back.
  const std::string path = std::getenv("PATH");
};

}  // namespace

TEST_CASE("A message of the desktop is shown as it's written, and a click comes back") {
  // The loop leaves the last argument in text, and printf writes it without a newline, so the file
  // holds exactly the message. The word default on the output plays the click.
  const Desktop game("for word; do text=\"$word\"; done\nprintf %s \"$text\" >shown\necho default\n");
  // Static, because the lambdas below reach it without a capture.
  static RunState<int> clicks;
  DesktopNotice::Show("Tea", "$(rm x) \"<b>\" `id`", [] { ++*clicks; });
  WaitFor([] { return *clicks > 0; }, WhileHidden::RunAll);
  // One more run, so that a click reported twice would be counted twice.
  WhileHidden::RunAll();
  CHECK(*clicks == 1);
  CHECK(Files::Read(game.folder.path + "/shown") == "$(rm x) \"<b>\" `id`");
}

TEST_CASE("Of the reminders that fell due while the computer slept only one rings when it wakes") {
  const Desktop game("echo >>calls\n");
  Core::Instance()->Init();
  Engine::Pause(true);
  Clock::SetUtcNow(Clock::UtcNow().AddHours(24 * 8));
  // The file exists only after the first call; until then this gives an empty text. A call adds
  // one newline, so a single newline means a single notice.
  const auto calls = [&] { return Files::Read(game.folder.path + "/calls").value_or(""); };
  WaitFor([&] { return !calls().empty(); }, WhileHidden::RunAll);
  SDL_Delay(300);  // others would have begun as well
  CHECK(calls() == "\n");
}

TEST_CASE("Topics are remembered once the cloud has noted them, and follow the language") {
  CloudFixture cloud;
  CloudGame game(cloud.address);
  LocalNotificationManager& manager = Notifications();
  Game::Frames(1);
  CHECK(Preferences::GetText("All") == "All-EN");
  manager.SubscribeTopic("TournamentRank", "a7300-350-EN");
  Game::Frames(1);
  // Swaps the ending of the topics that are remembered: a7300-350-EN becomes a7300-350-JP. The
  // frame after each request lets the cloud's answer arrive before the preferences are read.
  manager.LanguageUpdated("EN", "JP");
  Game::Frames(1);
  CHECK(Preferences::GetText("All") == "All-JP");
  CHECK(Preferences::GetText("TournamentRank") == "a7300-350-JP");
  manager.UnsubscribeTopic("TournamentRank", true);
  Game::Frames(1);
  CHECK(!Preferences::Has("TournamentRank"));

  cloud.Stop();
  manager.SubscribeTopic("TournamentStart");
  Game::Frames(2);
  CHECK(!Preferences::Has("TournamentStart"));
}
