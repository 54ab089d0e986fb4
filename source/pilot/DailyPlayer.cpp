/*
 * Lives through many days of the game by itself and reports what must not happen. A day means
 * coming home, answering the windows that open unasked, a random number of acts, and a restart on
 * the next morning. Taps go through the monkey, while levels, dialogues and waiting go through the
 * pilot, whose frame hook calls Watch to check log, windows, money and promises. The count of taps
 * is kept over restarts and steers the player towards buttons that were tapped less.
 */
#include "pilot/DailyPlayer.h"

#include <algorithm>
#include <cctype>
#include <cstdio>
#include <set>
#include <stdexcept>

#include "engine/Breakdown.h"
#include "engine/Button.h"
#include "engine/Clock.h"
#include "engine/Engine.h"
#include "engine/Input.h"
#include "engine/Log.h"
#include "engine/Random.h"
#include "engine/SceneObject.h"
#include "engine/Setup.h"
#include "foundation/SaveManager.h"
#include "pilot/Pilot.h"
#include "shell/Core.h"
#include "shell/windows/WindowController.h"
#include "shell/windows/WindowManager.h"
#include "vaza/dialogues/DialogueManager.h"
#include "vaza/home/DecorSceneController.h"

namespace {

// Rows of a list are alike.
std::string KindOf(const SceneObject& button) {
  std::string kind = button.Path();
  // "Row 3/Buy" and "Row 12/Buy" both become "Row /Buy" and share one count of taps. Places that
  // Interest looks for must be written without digits for the same reason.
  std::erase_if(kind, [](unsigned char letter) { return std::isdigit(letter); });
  return kind;
}

bool IsUp() { return *Core::alreadyInit && !*Core::isQuitting; }
SceneObject* OpenWindow() { return IsUp() ? Windows().CurrentActiveWindow() : nullptr; }
// The order matters: Core is asked only when it is up, and the dialogues only when no scene is
// loading.
bool SomebodySpeaks() { return IsUp() && !Core::Instance()->isLoadingScene && Dialogues().IsShowing(); }

int Pieces(const PrivateData& player) {
  int count = 0;
  for (const std::vector<int>& room : player.decorItemBought)
    count += static_cast<int>(std::ranges::count_if(room, [](int looks) { return looks != 0; }));
  return count;
}

void PrintDay(const std::string& greetings) {
  const PlayerData& player = SaveManager::playerData();
  std::printf("%s  level %d, %.0f coins, %d gems, %d pieces:%s\n", Clock::UtcNow().Iso().substr(0, 10).c_str(),
              player.publicData.currentLevelPlayed + 1, player.privateData.totalCoins, player.privateData.totalGems,
              Pieces(player.privateData), greetings.c_str());
  std::fflush(stdout);  // a year takes its time
}

}  // namespace

DailyPlayer::DailyPlayer(Pilot& pilot, std::uint64_t seed) : pilot(pilot), seed(seed), monkey(pilot, seed) {
  // Only keeps the text; Watch makes a failure of it in a later frame.
  listener = Log::AddListener([this](Log::Level level, std::string_view text) {
    // What was under way when the game ended fails.
    if (level == Log::Level::Error && !*Core::isQuitting) lastError = text;
  });
  pilot.eachFrame = [this] { Watch(); };
  monkey.Begin();
  Random::Seed(seed);
}

DailyPlayer::~DailyPlayer() {
  // The hook and the listener both hold this object, so they have to go before it does.
  pilot.eachFrame = nullptr;
  Log::RemoveListener(listener);
}

// --- Days

void DailyPlayer::Live(int days) {
  for (; days > 0; --days) {
    // Drawn before coming home, since the acts on the way there can already play levels.
    levelsToday = Random::Range(0, 8);
    ComeHome();
    Greet();
    for (int acts = Random::Range(60, 200); acts > 0; --acts) Act();
    StartTomorrow();
  }
  std::printf("windows that were open:\n");
  for (const auto& [name, times] : pilot.windows) std::printf("%5d %s\n", times, name.c_str());
}

void DailyPlayer::LookIn(int days) {
  for (; days > 0; --days) {
    ComeHome();
    Greet();
    // Leaves right after the greeting, without any acts of its own.
    StartTomorrow();
  }
}

void DailyPlayer::ComeHome() {
  while (!DecorSceneController::Find()) Act();
}

// What the player opens from there doesn't count, nor what was paid before.
void DailyPlayer::Greet() {
  constexpr std::size_t most = 4;
  std::vector<Ref<SceneObject>> greetings;
  std::string names;
  const auto isOver = [] {
    // Over when the player has left home, or when home has finished its popups and nothing is
    // open.
    const DecorSceneController* home = DecorSceneController::Find();
    return !home || (home->HasCompleteCheckPopup() && !OpenWindow());
  };
  for (; !isOver(); pilot.Wait(0.1f)) {
    monkey.CheckThatItGoesOn();
    SceneObject* open = OpenWindow();
    if (SomebodySpeaks()) {
      pilot.Listen();
      monkey.Begin();
    } else if (open && !open->Get<WindowController>()->IsTweening()) {
      // Counted only while no earlier greeting is still active, so the same window isn't counted
      // again at the next look, nor one that lies over it.
      const bool isNew = open->name != "WPurchaseSuccess" &&
                         std::ranges::none_of(greetings, [](const auto& one) { return one && one->IsActive(); });
      if (isNew) greetings.emplace_back(open);
      if (isNew) names += " " + open->name;
      Answer(*open);
    }
  }
  PrintDay(names);
  // They can't wait for another visit.
  const bool hasDoor = names.find("WCalendarEvent") != names.npos, hasDeal = names.find("WLuckyDeal1") != names.npos;
  // Each of the two raises the limit by one: with both in the list six windows pass and a seventh
  // throws.
  if (greetings.size() > most + hasDoor + hasDeal) throw std::runtime_error("too much comes up by itself:" + names);
}

// Takes what is given, and leaves.
void DailyPlayer::Answer(const SceneObject& window) {
  // A window that this answer brings up is then put down to the player by WatchWindows.
  lastAct = Clock::RealTime();
  // The first such button ends the answer; only without one is the window left by Escape, or by a
  // tap where Escape doesn't close it.
  for (const SceneObject* button : Monkey::ButtonsInReach())
    if (button->Get<Button>()->answers && (button->name.starts_with("Claim") || button->name == "Collect")) {
      Tap(*button);
      return pilot.Wait(1.5f);
    }
  if (window.Get<WindowController>()->closableByPressingBack) return pilot.Press("Escape");
  TapSomething();
}

void DailyPlayer::StartTomorrow() {
  // On about one day in six there is no cloud, and CheckMoney then has nothing to compare. Set
  // before the restart, so that the new run begins with it.
  Setup::TakeArgument(Random::IsOneIn(6) ? "cloud.address=" : "cloud.address=own");
  // Between 5:00 and 22:00 of the next day, as Date drops the hours of today.
  const DateTime morning = Clock::UtcNow().Date().AddDays(1).AddMinutes(Random::Range(5 * 60, 22 * 60));
  pilot.TurnClock(morning.Iso());
  Restart();
}

// Chance begins anew with each run, and would lead the same way for ever.
void DailyPlayer::Restart() {
  monkey.Note("restart");
  pilot.Restart();
  monkey.Begin();
  // Another seed for each run, yet the same row of seeds when the player is made with the same
  // one.
  Random::Seed(++seed);
}

// --- An act

void DailyPlayer::Act() {
  constexpr int rarely = 30;
  lastAct = Clock::RealTime();
  // The cases are asked in turn, so each chance applies only to what the earlier ones left over.
  if (Random::IsOneIn(rarely)) {
    monkey.Note("away for a moment");
    Engine::Pause(true);
    Engine::Pause(false);
  } else if (Random::IsOneIn(rarely)) {
    monkey.Note("Escape");
    pilot.Press("Escape");
  } else if (OpenWindow() && Random::IsOneIn(10)) {
    Swipe();
  } else if (SomebodySpeaks()) {
    pilot.Listen();
    monkey.Begin();
  } else if (!OpenWindow() && Monkey::CanMove() && !Random::IsOneIn(4)) {
    // With a move to make and no window open, three times in four the level is played; otherwise
    // something is tapped.
    PlayLevel();
  } else {
    TapSomething();
    pilot.Wait(Random::IsOneIn(5) ? Random::Range(0.f, 4.f) : Random::Range(0.f, 0.6f));
  }
  monkey.CheckThatItGoesOn();
  if (!Breakdown::Reason().empty()) monkey.Fail("the game can't go on: " + Breakdown::Reason());
  // An act may have ended the game, and the next one needs it running.
  if (Engine::WantsToQuit()) Restart();
}

// Lists have more than fits the screen.
void DailyPlayer::Swipe() {
  constexpr int steps = 12;
  static const std::vector<Vector2> ways{{700, 0}, {-700, 0}, {0, 350}, {0, -350}};
  const Vector2 way = Random::Choice(ways);
  monkey.Note("swipe");
  for (int i = 0; i <= steps; ++i) {
    // The pointer goes from half the way before the middle to half behind it, for 700 from -350 to
    // 350, and is let go at the last step. Without the cast the division would give 0 until the
    // end.
    Input::FeedPointer(way * (static_cast<float>(i) / steps - 0.5f), i < steps);
    pilot.Wait(0.01f);
  }
}

// Some are left, or disturbed, after a few moves.
void DailyPlayer::PlayLevel() {
  // One in six stops after a few moves; of the rest a quarter is played badly, which is 5 in 24 of
  // all.
  const char* way = Random::IsOneIn(6) ? "3" : Random::IsOneIn(4) ? "badly" : "well";
  monkey.Note(std::string("play ") + way);
  // May fall below 0, since Act doesn't ask for it; Interest only looks whether it is above.
  --levelsToday;
  pilot.PlayLevel(way);
  monkey.Begin();
}

void DailyPlayer::TapSomething() {
  const SceneObject* open = OpenWindow();
  if (open && open->name == "WChangeName") pilot.Type("Mia");
  std::vector<SceneObject*> buttons = Monkey::ButtonsInReach();
  // Some screens go on wherever they are tapped.
  if (buttons.empty()) return pilot.TapAt({Random::Range(-500.f, 500.f), Random::Range(-300.f, 300.f)});
  std::vector<double> sums;
  // Running sums make a button's chance as large as its interest: 1, 0.5 and 0.25 give 1, 1.5 and
  // 1.75, and a draw of 0.6 * 1.75 = 1.05 falls to the second.
  for (const SceneObject* button : buttons) sums.push_back((sums.empty() ? 0 : sums.back()) + Interest(*button));
  if (sums.back() <= 0) return;  // something will come
  const auto chosen = std::ranges::lower_bound(sums, Random::Value() * sums.back());
  // The limit keeps a draw past the last sum, as rounding could give, on the last button.
  Tap(*buttons.at(std::min<std::size_t>(chosen - sums.begin(), buttons.size() - 1)));
}

void DailyPlayer::Tap(const SceneObject& button) {
  ++taps[KindOf(button)];
  monkey.TapOn(button);
}

// The first rule that fits decides, so their order counts; what none of them names loses interest
// with each tap.
double DailyPlayer::Interest(const SceneObject& button) const {
  // What leads on is tapped each day.
  static const std::set<std::string_view> habits{"Background", "Accept", "Claim",       "Collect",
                                                 "Confirm",    "Equal",  "Choose Left", "Quit Backdrop"};
  if (habits.contains(button.name)) return 1;
  const PlayerData& player = SaveManager::playerData();
  // Once the day's levels are used up, Play isn't ruled out but falls to the count of taps below.
  if (button.name == "Play" && levelsToday > 0) return 1;
  const std::string kind = KindOf(button);
  const auto isIn = [&kind](const char* place) { return kind.find(place) != kind.npos; };
  // Money leads into a client's room, and becomes furniture.
  constexpr double wealth = 400;
  // A fixed interest that doesn't fade with taps, as long as there are more than 400 coins.
  if (player.privateData.totalCoins > wealth &&
      (isIn(" Marker") || isIn("WChangeRoom/Safe Area/Tabs/Regular") || isIn("Regular/Enter") ||
       (button.name == "Rooms" && player.privateData.isFreeDecorRoom)))
    return 0.5;
  if (isIn("Test Purchase/")) return button.name == "Buy" ? 0.03 : 0.3;
  // Votes count once all were given.
  if (isIn("WVotingDecision/") && button.name == "CloseButton") return 0;
  // Others belong to another account.
  if (isIn("WSettings/Accounts/") || button.name == "Apple") return 0;
  const auto known = taps.find(kind);
  // 1 for a kind not tapped yet, 0.25 after three taps; it shrinks but doesn't reach 0, so no
  // button is given up.
  return 1. / (1 + (known == taps.end() ? 0 : known->second));
}

// --- What must not be

void DailyPlayer::Watch() {
  if (!IsUp()) return;
  if (!lastError.empty()) monkey.Fail("the log has an error: " + lastError);
  // Comes before the money, because CheckMoney excuses some windows by the one that is noted here.
  WatchWindows();
  CheckMoney();
  if (const std::string missing = promises.Check(); !missing.empty()) monkey.Fail(missing);
}

void DailyPlayer::CheckMoney() {
  // Without a cloud nobody is signed in, and nothing is reported.
  if (Setup::Text("cloud.address").empty()) {
    // Forgets the balances, so that the first ones seen with a cloud are accepted as they are.
    books = {};
    return;
  }
  static const std::set<std::string> withoutReports{"WTask", "WCalendarEvent"};
  // Asked even when the window is excused, as Check also moves the balances on and clears the
  // reports.
  const std::string wrong = books.Check();
  if (!wrong.empty() && !(window && withoutReports.contains(window->name))) monkey.Fail(wrong);
}

void DailyPlayer::WatchWindows() {
  constexpr double reaction = 1.5;
  SceneObject* open = OpenWindow();
  if (open == window) return;
  // A window that is already closing or still moving may be followed by another.
  const bool isCovered = window && window->IsActive() && !window->Get<WindowController>()->IsTweening();
  // One that opens 0.5 seconds after an act is taken as its result; after more than 1.5 seconds
  // nobody asked for it.
  if (open && isCovered && Clock::RealTime() - lastAct > reaction)
    monkey.Fail(open->name + " came by itself over " + window->name);
  window = open;
}
