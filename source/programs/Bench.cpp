/*
 * Runs figures one after another: each sets up a scene, a board, a whole game or a cloud, measures
 * it and hands the value to Report, which compares it with its limit and notes in isTooMuch when
 * it is above. Measure gives each figure a forked process and an empty folder, so the globals here
 * start afresh for it and the verdict comes back as the exit status. Times are taken either as
 * this thread's work or by the clock, and their limits are stretched by how slow the machine is
 * just then. Counts and megabytes are compared as they are.
 */
#include <netinet/in.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <functional>
#include <map>
#include <stop_token>
#include <string>
#include <thread>
#include <utility>

#include "DatabaseServer.h"
#include "backend/auth/BackendUser.h"
#include "backend/cloud/BackendDbManager.h"
#include "backend/cloud/BackendManager.h"
#include "board/IChip.h"
#include "board/SessionInfo.h"
#include "cloud/CloudServer.h"
#include "economy/shop/WShop.h"
#include "engine/Ambience.h"
#include "engine/Button.h"
#include "engine/Camera.h"
#include "engine/Classes.h"
#include "engine/Engine.h"
#include "engine/Errand.h"
#include "engine/Log.h"
#include "engine/MainThread.h"
#include "engine/Preferences.h"
#include "engine/Rectangle.h"
#include "engine/Renderer.h"
#include "engine/Resources.h"
#include "engine/Rows.h"
#include "engine/SceneObject.h"
#include "engine/Scenes.h"
#include "engine/ScrollView.h"
#include "engine/Setup.h"
#include "engine/Sprite.h"
#include "engine/SpriteRenderer.h"
#include "engine/Templates.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "engine/Vault.h"
#include "engine/World.h"
#include "foundation/RecordMirror.h"
#include "foundation/SaveManager.h"
#include "foundation/kit/Content.h"
#include "pilot/LevelPlayer.h"
#include "pilot/Pilot.h"
#include "pilot/Sample.h"
#include "programs/Usage.h"
#include "programs/bench/Country.h"
#include "session/rules/LevelRule.h"
#include "shell/Constants.h"
#include "shell/Core.h"
#include "shell/SceneID.h"
#include "shell/title/StartGame.h"
#include "shell/title/TitleSceneController.h"
#include "shell/windows/WindowManager.h"
#include "social/leaderboard/LeaderboardListItem.h"
#include "social/leaderboard/WLeaderboard.h"
#include "vaza/home/DecorSceneController.h"

// Measures what has to stay quick, and prints it beside what it may be at most; ends with 1 when something is more. To
// add a figure, write a function that reports it and name it in the table at the end.

namespace {

// The game's time goes on by this much in a frame, however long the frame really takes: 60 frames
// are a second in the game.
constexpr float step = 1 / 60.f;

// Milliseconds that this thread has worked so far.
double Work() {
  // This clock stands still while the thread sleeps or waits, and each thread has its own: only
  // the difference of two calls on the same thread means something.
  timespec time{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) * 1000 + static_cast<double>(time.tv_nsec) / 1e6;
}

// How many times as long as on the machine of the limits the same work takes here: never less than 1. What else runs on
// the same hardware may change that within minutes, so each figure asks when it has been measured.
double Slowness() {
  // Milliseconds for the loop below on the machine of the limits, so the two belong together:
  // whoever changes the loop has to measure this again. When the shortest run takes 50 here, the
  // result is 50 / 25 = 2, and a limit of 8 ms becomes 16.
  constexpr double usual = 25;
  double shortest = 1e9;
  for (int run = 0; run < 5; ++run) {
    const double start = Work();
    std::map<std::string, int> words;
    // The unsigned product wraps at 32 bits, so each run puts the same 60,000 keys into the map in
    // the same order, and none of them comes twice.
    for (std::uint32_t i = 0, word = 1; i < 60'000; ++i) ++words[std::to_string(word = word * 1'664'525 + 1)];
    // Disturbances only add time, so the shortest run is nearest to what the machine can do.
    shortest = std::min(shortest, Work() - start);
  }
  return std::max(shortest / usual, 1.);
}

// The same on average for what takes minutes.
double SlownessDuring(const std::function<void()>& act) {
  double sum = 0;
  int count = 0;
  // Declared after sum and count on purpose: if act throws, the destructor stops and joins this
  // thread while both still exist.
  std::jthread watch([&](const std::stop_token& isOver) {
    while (!isOver.stop_requested()) {
      sum += Slowness();
      ++count;
      std::this_thread::sleep_for(std::chrono::seconds(2));
    }
  });
  act();
  watch.request_stop();
  // Only the watching thread writes sum and count, and they are read after this join, so they need
  // no lock. It may take a little over two seconds, as a pause that has begun is slept to its end.
  watch.join();
  return sum / count;
}

// Goes up in Report or when a figure throws, and never down again: one value above its limit fails
// the whole figure. It is set in the child process, whose exit status carries it to the parent.
bool isTooMuch = false;

// For the data of all that the running figure plays: it begins empty, and nobody's own game is touched.
std::string folder;

// Times may be longer on a slow machine; how slow it was is measured now unless that is known.
void Report(const char* what, double value, const std::string& unit, double atMost, double slowness = 0) {
  // Only times are stretched: 8 ms at a slowness of 1.5 may be 12, but 140 MB stay 140. A slowness
  // of 0 stands for "not known" and costs a measurement here, after the value has been taken. The
  // stretched limit is the one that gets printed.
  if (unit == "ms" || unit == "s") atMost *= slowness > 0 ? slowness : Slowness();
  std::printf("%-58s %9.3f %-5s at most %.3g%s\n", what, value, unit.c_str(), atMost,
              value > atMost ? "  TOO MUCH" : "");
  isTooMuch |= value > atMost;
}

// Of one run, on average over many, by the clock.
double Milliseconds(int times, const std::function<void()>& run) {
  // Waiting for the disk or for another thread counts here, unlike in WorkOf.
  const auto start = std::chrono::steady_clock::now();
  for (int i = 0; i < times; ++i) run();
  return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count() / times;
}

// The same, but only this thread's work: what else the machine does doesn't count.
double WorkOf(int times, const std::function<void()>& run) {
  const double start = Work();
  for (int i = 0; i < times; ++i) run();
  return (Work() - start) / times;
}

void Frame() { Engine::Frame(step); }

// Something for the frames to step. Turn and Idle go on for ever and wake each frame; so the
// number of running routines stays the same as long as a measurement lasts.
struct Mover : Component {
  Routine<> Turn() {
    for (;;) {
      object->SetLocalRotation(object->LocalRotation() + 1);
      co_await NextFrame();
    }
  }
  Routine<> Idle() {
    for (;;) co_await NextFrame();
  }
  // Far longer than the frames that are measured: 50 of them are less than a second in the game,
  // so none of these wakes up meanwhile.
  Routine<> Sleep() { co_await Seconds(1e6f); }
};

// A grid filled row by row: with 10 columns and a distance of 1, number 23 comes to (3, 2).
Vector2 Place(int i, int columns, float distance) {
  return Vector2{static_cast<float>(i % columns), static_cast<float>(i / columns)} * distance;
}

void MovingSprites() {
  Engine::Start({});
  const auto sprites = Resources::Sprites("chips");
  for (int i = 0; i < 100; ++i) {
    SceneObject* object = SceneObject::Make("sprite");
    object->SetLocalPosition(Place(i, 10, 1));
    // Begins again with the first sprite when there are fewer than a hundred.
    object->Add<SpriteRenderer>()->sprite = sprites.at(i % sprites.size());
    auto* mover = object->Add<Mover>();
    mover->StartRoutine(mover->Turn());
    // It has to repeat, for the 5000 frames below are about 83 seconds in the game; a tween that
    // has ended would leave the later frames less to do.
    TweenX(object, 20, 1).Loop(true);
  }
  // Not measured, so what happens just once after the start stays out of the average.
  Frame();
  Report("a frame of 100 sprites with a routine and a tween each", WorkOf(5000, Frame), "ms", 0.1);
}

// The routine comes as a pointer to a member, so both kinds run through the same set-up: one host
// with all of them. The limit of 5 ms for 100,000 leaves 50 nanoseconds for each.
void StepRoutines(const char* what, Routine<> (Mover::*routine)()) {
  Engine::Start({});
  auto* mover = SceneObject::Make("host")->Add<Mover>();
  for (int i = 0; i < 100'000; ++i) mover->StartRoutine((mover->*routine)());
  Frame();
  Report(what, WorkOf(50, Frame), "ms", 5);
}
void SleepingRoutines() { StepRoutines("100,000 sleeping routines stepped once", &Mover::Sleep); }
void IdleRoutines() { StepRoutines("100,000 routines that wake each frame, stepped once", &Mover::Idle); }

void FullScreen() {
  Engine::Start({.drawing = true});
  SceneObject* camera = SceneObject::Make("camera");
  camera->tag = "MainCamera";
  camera->Add<Camera>();
  // A list of its own, since the sprites of the second folder are added to it.
  auto sprites = Resources::Sprites("chips");
  for (const Sprite* sprite : Resources::Sprites("ui")) sprites.push_back(sprite);
  for (int i = 0; i < 400; ++i) {
    SceneObject* object = SceneObject::Make("sprite");
    // 400 sprites in 25 columns make 16 rows. They reach from -9.5 to 9.7 across and from -5.5 to
    // 6.5 upwards, with the camera left where it was made.
    object->SetLocalPosition(Place(i, 25, 0.8f) - Vector2{9.5f, 5.5f});
    const Sprite* sprite = sprites.at(i % sprites.size());
    object->Add<SpriteRenderer>()->sprite = sprite;
    // As large as the chips of a level.
    object->SetLocalScale(100 / std::max(sprite->size.x, sprite->size.y));
  }
  for (int i = 0; i < 30; ++i) {
    SceneObject* object = SceneObject::Make("text");
    object->Add<Rectangle>()->SetSize({300, 60});
    // Makes the 300 x 60 of the rectangle 3 x 0.6 in the scene. Place puts the texts 3 apart, so
    // neighbours in a row touch but don't overlap.
    object->SetLocalScale(0.01f);
    object->SetLocalPosition(Place(i, 6, 3) - Vector2{8, 5});
    auto* text = object->Add<Text>();
    text->text = "Text " + std::to_string(i);
    text->sortingOrder = 1;
  }
  Frame();
  // Without Frame, so only drawing is measured and not what the objects do.
  const auto draw = [] {
    Renderer::DrawFrame();
    Renderer::Show();
  };
  Report("drawing 400 sprites and 30 texts", WorkOf(100, draw), "ms", 8);
  // 430 objects in at most 20 calls: that holds only as long as many of them are drawn together,
  // and anything that splits them up shows here first.
  Report("draw calls for them", Renderer::DrawCalls(), "", 20);
}

double MegabytesInUse() {
  // Linux lists the memory that is really in use as a line such as "VmRSS: 143360 kB", which gives
  // 140 here. The loop goes through the file word by word until that label; without it the result
  // is 0.
  std::ifstream status("/proc/self/status");
  for (std::string word; status >> word;)
    if (double kilobytes = 0; word == "VmRSS:" && status >> kilobytes) return kilobytes / 1024;
  return 0;
}

// While somebody plays, memory for more pictures is ready.
void Rest() {
  while (!Ambience::MayRest()) Frame();
  Frame();
}

void SampleScreen() {
  // Once and by the clock, so that waiting for files and other threads is part of the start.
  const double start = Milliseconds(1, [] {
    Engine::Start({.drawing = true});
    Templates::Make("Samples/Widgets");
    Frame();
    Renderer::Show();
  });
  Report("start to the first frame, with the sample screen", start / 1000, "s", 0.7);
  Rest();
  Report("memory with the sample screen", MegabytesInUse(), "MB", 140);
}

// A frame as a player sees it, none is shorter than the screen's: how long the game's thread worked and waited for
// others.
double PlayFrame(void (*draw)()) {
  // Taken before the work, so that work and sleep together fill one sixtieth of a second.
  const auto end = std::chrono::steady_clock::now() + std::chrono::microseconds(16'667);
  // Work leaves out the time in which this thread waits, but a player sees that too, so the
  // seconds waited for errands are added as milliseconds: 5 ms of work and 4 of waiting make a
  // frame of 9.
  const double start = Work() + Errand::Waited() * 1000;
  Engine::Frame(step, false);
  draw();
  const double time = Work() + Errand::Waited() * 1000 - start;
  // Gives other threads the same real time between frames as in play. After a frame that took too
  // long it returns at once. The result has been taken before, so the sleep isn't part of it.
  std::this_thread::sleep_until(end);
  return time;
}

// Asks isReached exactly once before each frame, which counting conditions rely on, and plays no
// frame at all when it holds from the beginning. Each frame's milliseconds go to note.
void PlayUntil(const std::function<bool()>& isReached, void (*draw)(), const std::function<void(double)>& note) {
  // In frames, so at least 30 seconds. The exception then ends the figure, and Measure prints its
  // text.
  constexpr int longest = 1800;
  for (int frame = 0; !isReached(); ++frame) {
    if (frame == longest) throw std::runtime_error("the game doesn't get there");
    note(PlayFrame(draw));
  }
}

// In milliseconds, over all calls of RunUntil in this process.
double longestFrame = 0;

// None can be seen to take long before the first picture.
void RunUntil(const std::function<bool()>& isReached) {
  PlayUntil(isReached, Renderer::Show, [](double time) {
    static bool showsSomething = false;
    // exchange gives back what the frame before has shown, so a frame counts only if a picture
    // stood on the screen while it was worked on; the one that brings the first picture doesn't.
    // The flag is static so that the second call of RunUntil goes on from there.
    if (std::exchange(showsSomething, Renderer::DrawCalls() > 0)) longestFrame = std::max(longestFrame, time);
  });
}

void GoHome() {
  Engine::Start({.drawing = true});
  SaveManager::publicData().playerName = "Robin";  // a new player, who has no preferences yet
  Preferences::SetInt(Constants::PP_PASSED_GDPR, 1);
  StartGame();
  // The controller exists only once its scene is there, and the next line uses it without asking,
  // so this wait can't be left out. The same holds for whoever goes on from the home screen after
  // GoHome.
  RunUntil([] { return World::Find<TitleSceneController>() && !Core::Instance()->isLoadingScene; });
  World::Find<TitleSceneController>()->OnButtonClicked("play");
  RunUntil([] { return World::Find<DecorSceneController>() && !Core::Instance()->isLoadingScene; });
}

// About 1.9 s of it are animations: the house comes closer, the loading sign comes and goes.
void StartToHome() {
  // GoHome plays at no more than 60 frames a second, so the animations take their real time in
  // this figure, and faster code shortens only the rest.
  Report("start to the home screen, tapped through", Milliseconds(1, GoHome) / 1000, "s", 2.9);
  // RunUntil has filled it during GoHome, so this has to come after the line above.
  Report("the longest frame on the way", longestFrame, "ms", 50);
  Rest();
  Report("memory at home", MegabytesInUse(), "MB", 140);
}

// --- Where many new pictures come at once

struct Visit {
  // Starts higher than any limit, so that a place without a result counts as bad: this is what
  // lets the first tour in NewPictures begin.
  double longest = 1e9;  // frame
  int tooLong = 0;       // frames
};
using Visits = std::map<std::string, Visit>;

// Each name serves twice: Sample::Open finds the window by it, and its frames are noted under it.
constexpr const char* tour[]{"Decor/WShop",        "Decor/WLeaderboard",    "Decor/WTournament",
                             "Decor/WProfile",     "Decor/WFortuneWheel",   "Decor/WDailyBonus",
                             "Decor/WInbox",       "Decor/WAchievement",    "Decor/WChangeRoom",
                             "Decor/WPrestige",    "Decor/WTask",           "Decor/WMoreLives",
                             "Decor/WBuyBoosters", "Decor/WCalendarEvent",  "Decor/WMonthlyPassOffer",
                             "Decor/WIAPChest",    "Decor/WSeasonLoop",     "AllScene/WSettings",
                             "AllScene/WInfo",     "AllScene/WWeeklyEvent", "AllScene/WClaimReward"};

// From home, where all has been drawn before, through these windows, into a level and back.
Visits TakeTour(double longTime) {
  Pilot pilot(folder, folder);
  Setup::Set("cloud.address", "own");
  Setup::Set("home.only", "nothing");
  pilot.PlayGame();
  pilot.Tap("Background");
  pilot.ReachLevel(60);
  pilot.See("Play");
  pilot.TakePicture("home.png");

  Visits visits;
  const auto play = [&](const char* name, const std::function<bool()>& isOver) {
    // Starts from zero instead of the defaults, as the longest is searched from below. A name that
    // was there before keeps its entry, so the frames after closing a window are added to those of
    // opening it.
    Visit& visit = visits.try_emplace(name, Visit{0, 0}).first->second;
    PlayUntil(isOver, Renderer::DrawFrame, [&](double time) {
      visit.longest = std::max(visit.longest, time);
      visit.tooLong += time > longTime;
    });
  };
  // Counts down in its own copy and is true at the call after the given number: after(45) lets 45
  // frames pass, three quarters of a second. It works only because PlayUntil asks once per frame.
  const auto after = [](int frames) { return [frames]() mutable { return frames-- == 0; }; };
  const auto isIn = [](int scene) {
    return [scene] { return Scenes::ActiveIndex() == scene && !Core::Instance()->isLoadingScene; };
  };
  for (const char* window : tour) {
    Ambience::Wake();
    MainThread::Post([window] { Sample::Open(window); });  // within a frame, as a tap does
    // The posted call runs inside these frames, so making the window is part of the time that is
    // noted.
    play(window, after(45));
    while (Windows().CurrentActiveWindow()) {  // one may have opened another
      Windows().CloseActiveWindow();
      // These 15 frames let the window go away before the loop asks again what is open.
      play(window, after(15));
    }
  }
  DecorSceneController::Find()->OnButtonClicked("play");
  play("the window before a level", after(45));
  // Looks in the window that came up during the 45 frames above, so it can't move before them.
  Windows().CurrentActiveWindow()->FindBelow("Play")->Get<Button>()->Click();
  play("the way into a level", isIn(SceneID::Match3Scene));
  play("a level", after(60));
  Core::Instance()->LoadScene(SceneID::DecorScene);
  play("the way home", isIn(SceneID::DecorScene));
  return visits;
}

// What else the machine does hits other frames each time: so each place counts with the best of some tours.
void NewPictures() {
  constexpr double longest = 16.7, longTime = 8;
  constexpr int mostLong = 10;
  // Measured once for all tours: the same factor stretches the limit of a long frame and that of
  // the longest, or the tours couldn't be compared.
  const double slowness = Slowness();
  Visits best;
  Visit worst;
  // At most three tours, and no more as soon as the best results so far are good enough.
  for (int tours = 0; tours < 3 && (worst.longest > longest * slowness || worst.tooLong > mostLong); ++tours) {
    // Worked out anew from the best results after each tour, so a bad first tour leaves no trace.
    worst = {0, 0};
    for (const auto& [name, visit] : TakeTour(longTime * slowness)) {
      Visit& least = best.try_emplace(name, visit).first->second;
      // Both values are improved on their own: 20 ms with 3 long frames and then 12 ms with 5 give
      // 12 ms and 3.
      least = {std::min(least.longest, visit.longest), std::min(least.tooLong, visit.tooLong)};
      // The longest is the highest of all places, but the long frames are added up over them.
      worst = {std::max(worst.longest, least.longest), worst.tooLong + least.tooLong};
    }
  }
  for (const auto& [name, visit] : best)
    Report(("the longest frame in " + name).c_str(), visit.longest, "ms", longest, slowness);
  // No unit and so no factor: the tours already counted against 8 ms times the slowness.
  Report("frames over 8 ms in all of them", worst.tooLong, "", mostLong);
}

// From end to end. Only the game's own work counts: a graphics card does the rest.
void Scroll(ScrollView& list, const std::string& what, double atMost) {
  constexpr int frames = 120;
  int frame = 0;
  const double work = WorkOf(frames, [&] {
    // From 1/120 to 1. Divided as whole numbers it would stay 0 until the last frame.
    const float part = static_cast<float>(++frame) / frames;
    // Moves along both axes at once, so the same function serves a strip that goes sideways and a
    // list that goes up and down.
    list.SetNormalizedPosition({part, 1 - part});
    Frame();
    Renderer::Show();
  });
  Report(("a frame of " + what + " while it scrolls").c_str(), work, "ms", atMost);
  Report("draw calls for it", Renderer::DrawCalls(), "", 30);
}

void ScrollingShop() {
  GoHome();
  Windows().ShowWindow("Decor/WShop");
  // Two seconds in the game for the window to come up, which are not measured.
  for (int i = 0; i < 120; ++i) Frame();
  Scroll(*World::Find<WShop>()->strip, "the shop", 4);
}

void ScrollingRanking() {
  GoHome();
  Windows().ShowWindow("Decor/WLeaderboard");
  const WLeaderboard& ranking = *World::Find<WLeaderboard>();
  ranking.list->SetActive(true);
  std::vector<UserLeaderboardData> players;
  for (int place = 1; place <= 100; ++place)
    players.push_back({.rank = place,
                       .id = "b",
                       .progress = 9000 / place,
                       .name = "Amara",
                       .prevRank = 50,
                       .profileFaceName = "animal1_face"});
  const auto fill = [&] {
    FillRows(*ranking.listRow, players,
             [](SceneObject& row, const UserLeaderboardData& player) { row.Get<LeaderboardListItem>()->Show(player); });
    Frame();
    Renderer::Show();
  };
  fill();  // loads the pictures
  // The whole list within about one frame of the screen, which is 16.7 ms.
  Report("a list of a hundred players is filled", WorkOf(1, fill), "ms", 16);
  Scroll(*ranking.standings, "that list", 8);
}

// A Saturday in the season, when nearly every button counts down. A phone's battery notices what happens each second.
void HomeAtRest() {
  Pilot pilot(folder, folder);
  Setup::Set("cloud.address", "own");
  pilot.TurnClock("2027-01-02T10:00:00");
  pilot.PlayGame();
  pilot.Tap("Background");
  pilot.See("Play");
  pilot.ReachLevel(122);
  pilot.HearNews();
  pilot.See("Weekend");
  pilot.Wait(30);
  pilot.TakePicture("home.png");
  // Ten seconds in the game, so what happens once a second is in the average about ten times.
  const double frame = WorkOf(600, [] {
    Frame();
    Renderer::DrawFrame();
  });
  // The average frame times 60 is the work of one second: 50 ms means about 0.8 for a frame, or a
  // twentieth of the thread's time.
  Report("a second of the full home at rest", frame * 60, "ms", 50);
}

// In three mixed looks, without what lies over it.
void FurnishedRooms() {
  Pilot pilot(folder, folder);
  pilot.PlayGame();
  pilot.Tap("Background");
  pilot.See("Play");
  int calls = 0;
  for (const char* room : {"LIVING_ROOM", "BEDROOM", "DINING_ROOM", "ATTIC"}) {
    pilot.Furnish(room, 100);
    SceneObject* interface = DecorSceneController::Find()->object;
    // Off before the picture, so its draw calls aren't counted, and on again only after they have
    // been read.
    interface->SetActive(false);
    pilot.TakePicture("room.png");
    // The room that needs the most counts.
    calls = std::max(calls, Renderer::DrawCalls());
    interface->SetActive(true);
  }
  Report("draw calls for a furnished room", calls, "", 25);
}

// Years of play: every list is long.
PlayerData OldPlayer() {
  PlayerData player;
  PrivateData& data = player.privateData;
  player.publicData.currentLevelPlayed = 300;
  player.weeklyEventFailCount.assign(50, 3);
  data.dialogueShowed.assign(400, true);
  for (auto* rooms : {&data.decorItemLevel, &data.decorItemBought, &data.decorBoughtOrder, &data.decorItemUnlocked})
    rooms->assign(20, std::vector<int>(30, 7));
  data.decorCategoryUnlocked.assign(20, std::vector<bool>(30, true));
  data.purchasedIAPs.assign(100, {"coins_pack_3", DateTime(2026, 3, 1)});
  data.cooldowns.assign(50, {CooldownID{17}, DateTime(2026, 3, 1), 1440});
  data.specialOffers.assign(50, {"special_offer_3", DateTime(2026, 3, 1), 2});
  data.freeDecorSaveDatas.assign(300, {.uniqueId = "sofa_3_1", .position = "1.25,-3.5", .scale = "1,1"});
  for (int i = 0; i < 300; ++i) {
    // An id of its own for each turn, so that the maps below really grow to 300 entries.
    const std::string id = Vault::RandomId();
    player.publicData.tournamentParticipated[id] = i;
    player.freeDecorDownloadIdDict[id] = true;
    player.socialData.receivedAdminMails[id] = 1;
    // Only every third goes on, which makes 100 friends and 100 mails.
    if (i % 3) continue;
    player.socialData.friends[id] = {.name = "A friend", .level = "120", .profileFaceName = "face_3"};
    player.socialData.userMails[id] = {.senderID = id, .sender = "A friend", .items = {"1 lives"}, .title = "For you"};
  }
  return player;
}

void SaveAndLoad() {
  Engine::Start({.dataFolder = folder});
  // Has to come first: the three figures below work on this record, and the last one loads what
  // the first has saved.
  SaveManager::Init(OldPlayer());
  Report("saving a full record", Milliseconds(200, [] { SaveManager::SaveGame(); }), "ms", 3);
  Report("finding what of it the cloud doesn't know yet", Milliseconds(2000, [] { RecordMirror::Take(); }), "ms", 0.2);
  Report("loading it", Milliseconds(200, [] { SaveManager::Init(SaveManager::LoadGame()); }), "ms", 10);
}

// A board of 8 columns under the tap rule, with chips in its 9 upper rows, or these in turn.
void StartBoard(int height, const std::vector<std::string>& chips = {"SimpleChip"}) {
  LevelDesign design;
  design.type = Content::GetTemplate<LevelRule>("ClickRule");
  design.fieldSize = {8, height};
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < 8; ++x) {
      SlotSettings& slot = design.slots.emplace_back();
      slot.position = {x, y};
      // Of 60 rows those from 0 to 50 stay empty and 51 to 59 get 72 chips. With a height of 9
      // nothing is skipped and the board is full.
      if (y < height - 9) continue;
      // Goes through the names along x + y, so with more than one of them neighbours in a row or
      // column differ.
      slot.content.emplace_back().name = chips[static_cast<std::size_t>(x + y) % chips.size()];
      slot.content.back().type = SlotContent::Type::Chip;
    }
  LevelGoalInfo& goal = design.goals.emplace_back();
  goal.goal = Content::GetTemplate<ILevelGoal>("ColorGoal");
  goal["count"].SetInt(1);
  goal["count_0"].SetInt(1000);
  SessionInfo::current = std::make_shared<SessionInfo>(design);
  SessionInfo::current->rule->Run();
}

int FallingChips() {
  return ILiveContent::Count<IChip>([](const IChip* chip) { return chip->falling; });
}

void FallingBoard() {
  // The set-up for the board, kept until the end of the function though its name isn't used again.
  const LevelPlayer player("");
  // The 51 empty rows below the chips are there so that they keep falling through all 100 measured
  // frames.
  StartBoard(60);
  while (FallingChips() < 72) Frame();
  Report("a frame of an 8 x 9 board with every chip falling", WorkOf(100, Frame), "ms", 0.15);
  // A chip that lies still costs less, so the figure holds only if all 72 are still falling after
  // the last frame.
  if (FallingChips() < 72) throw std::logic_error("the chips landed too early");
}

void FallingBlockers() {
  const LevelPlayer player("");
  StartBoard(60, {"Pineapple", "Vase", "TreasureChest", "JewelleryBox", "GoldbarCement", "LightBulb", "GiftBox"});
  while (FallingChips() < 72) Frame();
  Report("a frame of that board with blockers in place of all chips", WorkOf(100, Frame), "ms", 0.15);
}

void IdleBoard() {
  const LevelPlayer player("");
  // Just as high as the chips, so nothing has room to fall.
  StartBoard(9);
  while (SessionInfo::current->rule->GetMode() != PlayingMode::Wait) Frame();
  Report("a frame of that board at rest", WorkOf(5000, Frame), "ms", 0.03);
}

// --- The cloud

// A game with a cloud of its own, or without one.
void StartOnline(const std::string& folder, bool hasCloud) {
  Engine::Start({.dataFolder = folder});
  Setup::Set("cloud.address", hasCloud ? "own" : "");
  Core::Instance()->Init();
}

// One who speaks to a cloud over a socket, without a game.
class CloudPlayer {
 public:
  explicit CloudPlayer(int port) : connection(socket(AF_INET, SOCK_STREAM, 0)) {
    sockaddr_in place{.sin_family = AF_INET, .sin_port = htons(static_cast<std::uint16_t>(port))};
    place.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    if (connect(connection, reinterpret_cast<sockaddr*>(&place), sizeof place) != 0)
      throw std::runtime_error("the cloud takes no more players");
    // The token is still empty here; the answer to this request brings it.
    Send("POST", "/accounts/new", {});
    const std::string account = ReadAnswer();
    const auto member = [&](const std::string& name) {
      // Finds the name in quotes with the colon and the opening quote, four characters more than
      // the name: for id that is 6, and the value begins there. It relies on an answer without
      // spaces between them.
      const std::size_t begin = account.find("\"" + name + "\":\"") + name.size() + 4;
      return account.substr(begin, account.find('"', begin) - begin);
    };
    id = member("id");
    token = member("token");
  }
  // Leaves -1 behind, so that only one of the two closes the socket. A vector needs this, as a
  // player can't be copied.
  CloudPlayer(CloudPlayer&& other) noexcept
      : connection(std::exchange(other.connection, -1)), id(std::move(other.id)), token(std::move(other.token)) {}
  ~CloudPlayer() {
    if (connection >= 0) close(connection);
  }

  // Only sends and doesn't wait, which lets many players have a request under way at once.
  void Write(int value) { Send("PUT", "/tree/users/" + id + "/private/e.json", std::to_string(value)); }
  std::string ReadAnswer() const {
    std::string answer(4096, '\0');
    // read gives 0 when the other side has closed and -1 on failure. Both become an empty answer,
    // which the next line refuses.
    answer.resize(static_cast<std::size_t>(std::max<ssize_t>(read(connection, answer.data(), answer.size()), 0)));
    if (!answer.starts_with("HTTP/1.1 200")) throw std::runtime_error("the cloud refused: " + answer);
    return answer;
  }

 private:
  void Send(const std::string& method, const std::string& path, const std::string& body) const {
    const std::string request = method + " " + path + " HTTP/1.1\r\nHost: cloud\r\nAuthorization: Bearer " + token +
                                "\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
    // A request that was written only in part counts as failed too.
    if (write(connection, request.data(), request.size()) != static_cast<ssize_t>(request.size()))
      throw std::runtime_error("the cloud has gone");
  }

  int connection;
  std::string id, token;
};

void OwnCloud() {
  const auto start = [&](bool hasCloud) { return Milliseconds(1, [&] { StartOnline(folder, hasCloud); }); };
  // Its time is thrown away: what only the first start in a process has to do shall not count as
  // the cloud's share or against it.
  start(false);
  start(true);  // its file is made
  // The order matters: the three are worked out from left to right, so the memory is read after
  // the start without a cloud and before the one with it.
  const double without = start(false), memory = MegabytesInUse(), with = start(true);
  for (int i = 0; i < 30; ++i) Frame();
  Report("what the game's own cloud adds to the start", with - without, "ms", 20);
  Report("and to the memory", MegabytesInUse() - memory, "MB", 10);

  BackendDbManager& database = *BackendManager::Instance()->DB;
  const std::string path = "users/" + BackendManager::User()->UserId + "/private/f";
  // Static, so that the callback reaches it without capturing anything.
  static int answers = 0;
  const double write = Milliseconds(200, [&] {
    // Each write is finished before the next begins: frames run until the number has changed, and
    // only an answer without failure changes it.
    const int before = answers;
    database.Set(path, std::to_string(before), {[](Failure failure) { answers += !failure; }});
    while (answers == before) Frame();
  });
  Report("a write to it, from the request to the answer", write, "ms", 2);
  Engine::Stop();
}

// Each on a connection of its own; all write as soon as they were answered.
void ThousandPlayers() {
  std::string error;
  // Port 0 lets the system choose a free one, which Port() then tells. Without a server the reason
  // is in error.
  auto server = CloudServer::Start({.data = folder}, "127.0.0.1", 0, error);
  if (!server) throw std::runtime_error(error);
  constexpr int players = 1000, rounds = 20;
  std::vector<CloudPlayer> all;
  all.reserve(players);
  for (int i = 0; i < players; ++i) all.emplace_back(server->Port());
  const double milliseconds = Milliseconds(1, [&] {
    for (int round = 0; round < rounds; ++round) {
      // All requests go out before the first answer is read, so the cloud has a thousand waiting
      // in each round.
      for (CloudPlayer& player : all) player.Write(round);
      for (CloudPlayer& player : all) player.ReadAnswer();
    }
  });
  // Shared among 20,000 writes: 0.2 ms for each allows 4 seconds for all.
  Report("a small write of 1,000 players at once", milliseconds / players / rounds, "ms", 0.2);
}

// main may put another number here before the first fork, so each child gets it with its copy of
// the memory.
int countryPlayers = 200'000;

void PlayCountry(const std::string& data, const std::string& how, int clouds) {
  Country::Settle(data, countryPlayers);
  Report(("the month's first hundred, " + how).c_str(), Country::MonthsList(data), "ms", 30);
  Country::Waited waited;
  // Playing a country takes so long that one measurement afterwards could miss a busy spell; the
  // average over the same time goes to Report.
  const double slowness = SlownessDuring([&] { waited = Country::Play(data, countryPlayers, clouds); });
  Report(("the slowest request of a country, " + how).c_str(), waited.longest, "ms", 100, slowness);
  std::printf("  it was %s; of all %zu, half take less than %.1f ms, 99%% less than %.1f, 99.9%% less than %.1f\n",
              waited.what.c_str(), waited.requests, waited.usual, waited.most, waited.nearlyAll);
}

void CountryOnFile() { PlayCountry(folder, "with a file", 1); }

void CountryOnDatabase() {
  // Here the data is what NewDatabase gives back instead of a folder, and two clouds work on it.
  PlayCountry(DatabaseServer::NewDatabase(), "with a database", 2);
  DatabaseServer::End();
}

// Each in a process of its own: none warms up another or adds to its memory. False for one that is too much or missing.
bool Measure(void (*figure)()) {
  // What is still in the buffer would be copied by fork and printed by both processes.
  std::fflush(stdout);
  folder = std::filesystem::temp_directory_path() / ("lorvane-bench-" + Vault::RandomId());
  std::filesystem::create_directories(folder);
  const pid_t child = fork();
  if (child == 0) {
    // Set in the child only, so the parent's surroundings stay as they were for the next figure.
    setenv("XDG_DATA_HOME", folder.c_str(), 1);
    try {
      figure();
    } catch (const std::exception& error) {
      std::printf("no figure: %s\n", error.what());
      isTooMuch = true;
    }
    // _exit doesn't write out what is buffered, so without this the figure's lines could be lost.
    std::fflush(stdout);
    _exit(isTooMuch);
  }
  int status = 0;
  // Waiting here keeps the figures from running side by side and disturbing each other, and the
  // folder may be removed only when the child has ended.
  waitpid(child, &status, 0);
  std::filesystem::remove_all(folder);
  if (!WIFEXITED(status)) std::printf("no figure: the program crashed\n");
  // Zero only for a child that ended by itself with nothing too much; a crash gives another value.
  return status == 0;
}

struct Figure {
  std::string_view name;
  void (*measure)();
  bool isLong = false;  // takes minutes, so it's measured by name only
};
constexpr Figure figures[]{{"sprites", MovingSprites},
                           {"sleepers", SleepingRoutines},
                           {"routines", IdleRoutines},
                           {"screen", FullScreen},
                           {"sample", SampleScreen},
                           {"start", StartToHome},
                           {"windows", NewPictures},
                           {"shop", ScrollingShop},
                           {"ranking", ScrollingRanking},
                           {"rooms", FurnishedRooms},
                           {"home", HomeAtRest},
                           {"save", SaveAndLoad},
                           {"falling", FallingBoard},
                           {"blockers", FallingBlockers},
                           {"board", IdleBoard},
                           {"cloud", OwnCloud},
                           {"players", ThousandPlayers},
                           {"country", CountryOnFile, true},
                           {"clouds", CountryOnDatabase, true}};

}  // namespace

// Stands out here because an explicit instantiation has to be in a namespace that encloses its
// template, which the unnamed one above doesn't.
template struct Registered<Mover>;

int main(int count, char** arguments) {
  const std::string_view only = count > 1 ? arguments[1] : "";
  std::string usage = "bench [FIGURE [PLAYERS OF A COUNTRY]]   (all take two minutes; one alone is easy to profile:";
  // Taken from the table, so a new figure appears in the help by itself.
  for (const Figure& figure : figures) usage.append(" ").append(figure.name);
  usage += ")";
  if (Usage::IsAskedFor(count, arguments)) return Usage::Tell(usage);
  // atoi makes 0 of what isn't a number, and the check below refuses that as it is under 40.
  if (count > 2) countryPlayers = std::atoi(arguments[2]);
  if (count > 3 || countryPlayers < 40 ||
      (!only.empty() && std::ranges::find(figures, only, &Figure::name) == std::end(figures)))
    return Usage::Tell(usage, "There is no such figure.");
  Log::SetPrinted(Log::Level::Warning);
  bool isFine = true;
  // Without a name all but the long ones run, otherwise just the named one. The second Measure
  // runs only if the first has failed, and one success is enough. A figure that fails twice
  // doesn't keep the others from running.
  for (const Figure& figure : figures)
    if (only.empty() ? !figure.isLong : figure.name == only)
      isFine &= Measure(figure.measure) || Measure(figure.measure);  // once more: the machine may have been busy
  return isFine ? 0 : 1;
}
