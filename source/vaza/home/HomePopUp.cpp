/*
 * Keeps one sorted list of everything that may come up by itself at home, and works through it on
 * each visit. HomePopUp objects enter themselves as they are constructed. ShowAll asks the entries
 * in turn and waits after each until home is quiet. Those that aren't ready go to a second routine
 * on the home's controller, which asks them again later in the visit. Read counts windows and
 * HasRoom compares the count with the limit, so the loop and the features' own shows share one
 * allowance.
 */
#include "vaza/home/HomePopUp.h"

#include <algorithm>
#include <utility>

#include "engine/Callback.h"
#include "engine/Log.h"
#include "engine/RunState.h"
#include "engine/SceneObject.h"
#include "engine/Scenes.h"
#include "engine/Setup.h"
#include "engine/Templates.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "shell/Core.h"
#include "shell/PanelController.h"
#include "shell/SceneID.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WindowManager.h"
#include "vaza/dialogues/DialogueManager.h"
#include "vaza/home/DecorSceneController.h"

namespace {

// A name's position here is its rank. A name that's missing ranks behind all of these; it's still
// asked, but each time with an error in the log.
constexpr std::string_view order[]{
    // News of the player's own, and presents
    "two games", "left level", "wheel", "contest", "season's room", "black friday", "account", "weekend chest",
    "late prizes", "daily cards", "daily rewards", "login bonus", "social page",
    // Offers, and what the player came for
    "special offer", "ads removal", "notification",
    // Events
    "weekend", "level of the day", "moves collector", "cookie jar", "booster jars", "tasks", "calendar",
    // What waited for the player to be at home
    "queue", "owed purchases", "owed furniture", "announcements",
    // Later, when others had their say
    "treasure chest", "prestige", "season", "more rooms", "lucky deal", "room deal", "loyalty", "contest hints",
    "review"};

// What the player came for or has paid, today's door, which is lost tomorrow, and the deal of this very level.
constexpr std::string_view cannotWait[]{"notification", "owed purchases", "calendar", "lucky deal"};

struct Seen {
  int visit = 0, windows = 0;
};
RunState<Seen> seen;

// The count resets itself: when the visit's number has moved on, `{visit}` sets it and leaves
// `windows` at 0. The reference lets Read add to the count.
int& SeenInThisVisit() {
  const int visit = *DecorSceneController::decorSessionCount;
  if (seen->visit != visit) *seen = {visit};
  return seen->windows;
}

// Exactly one of `show` and `showSeveral` is set, depending on the constructor. Without `isReady`
// an entry counts as ready at any time.
struct Entry {
  std::string_view name;
  void (*show)() = nullptr;
  Routine<> (*showSeveral)() = nullptr;
  bool (*isReady)() = nullptr;
};
// A static inside a function, since entries come from static objects in other files, whose order
// of construction isn't fixed. The first one to add itself creates the list.
std::vector<Entry>& All() {
  static std::vector<Entry> all;
  return all;
}

// Journeys that follow one feature leave out the others.
bool IsWanted(std::string_view name) {
  if (!HomePopUp::HasRoom() && std::ranges::find(cannotWait, name) == std::end(cannotWait)) return false;
  const std::string only = Setup::Text("home.only");
  // The commas on both sides make only whole names match: "season" looks for ", season," and so
  // isn't found in ", season's room,". The setting needs a comma and one space between names.
  return only.empty() || (", " + only + ",").find(", " + std::string(name) + ",") != only.npos;
}

auto Place(std::string_view name) { return std::find(std::begin(order), std::end(order), name); }
// The files' own order is one of chance.
void Add(const Entry& entry) {
  // upper_bound keeps the list sorted and puts equal ranks behind those already there.
  const auto place = std::upper_bound(All().begin(), All().end(), entry,
                                      [](const Entry& a, const Entry& b) { return Place(a.name) < Place(b.name); });
  All().insert(place, entry);
}

// Taps count, and nobody speaks.
bool IsFree() {
  const Core& core = *Core::Instance();
  return !core.isLoadingScene && !core.BlockInput() && !Dialogues().IsShowing();
}

// Whoever chooses furniture or looks at the room has no buttons there.
bool HasButtons(const DecorSceneController& home) {
  return home.isUIAnimatingIn || (home.bottomPanel->IsIn() && !home.bottomPanel->IsTweening());
}

bool IsQuiet() {
  const DecorSceneController* home = DecorSceneController::Find();
  return home && !home->transformInProgress && HasButtons(*home) && !Windows().CurrentActiveWindow() && IsFree();
}

bool IsReady(const Entry& entry) { return !entry.isReady || entry.isReady(); }

// Returns those to ask again later in this visit: the ones that aren't ready now.
Routine<std::vector<Entry>> AskInTurn(std::vector<Entry> entries) {
  // Entries that aren't wanted are dropped for this round without being kept for later, so what
  // finds no room waits for the next visit.
  std::vector<Entry> later;
  for (const Entry& entry : entries) {
    if (!IsWanted(entry.name)) continue;
    if (Place(entry.name) == std::end(order))
      Log::Error("[HomePopUp] \"" + std::string(entry.name) + "\" has no place in the order");
    if (IsReady(entry)) {
      if (entry.showSeveral)
        co_await entry.showSeveral();
      else
        Guard(nullptr, "pop-up", entry.show);
    }
    // Asked anew after the show: one that is no longer ready goes on the list too, and can come up
    // again in this visit. One that still is ready has had its turn.
    if (!IsReady(entry)) later.push_back(entry);
    co_await HomePopUp::Read();
  }
  co_return later;
}

Routine<> AskLater(std::vector<Entry> entries) {
  while (!entries.empty()) {
    // One ready entry is enough to start a round; AskInTurn hands back the others. The lambda may
    // refer to `entries`, because the parameter lives as long as this routine.
    co_await Until([&entries] { return IsQuiet() && std::ranges::any_of(entries, &IsReady); });
    entries = co_await AskInTurn(entries);
  }
}

Routine<> TellInTime(std::string message) {
  // Being free isn't enough, as a level is no place for the message. Outside a level it doesn't
  // wait for another window to close.
  if (!IsFree() || SceneID::IsLevel(Scenes::ActiveIndex())) co_await HomePopUp::Quiet();
  Windows().ShowInfo({.message = message});
}

}  // namespace

HomePopUp::HomePopUp(std::string_view name, void (*show)(), bool (*isReady)()) { Add({name, show, nullptr, isReady}); }
HomePopUp::HomePopUp(std::string_view name, Routine<> (*show)(), bool (*isReady)()) {
  Add({name, nullptr, show, isReady});
}

Routine<> HomePopUp::ShowAll() {
  const std::vector<Entry> later = co_await AskInTurn(All());
  DecorSceneController::Find()->StartRoutine(AskLater(later));
}

Until HomePopUp::Quiet() { return Until(&IsQuiet); }

Until HomePopUp::Read(int windows) {
  // The count is added at the call, not when the wait ends, and only if a window is really open. A
  // feature that had nothing to show uses up no room.
  if (Windows().CurrentActiveWindow()) SeenInThisVisit() += windows;
  return Quiet();
}

// With three windows seen there is room for one more (3 + 1 <= 4), but not for two.
bool HomePopUp::HasRoom(int windows) { return SeenInThisVisit() + windows <= 4; }

void HomePopUp::Tell(const std::string& key, const std::string& text) { Tell(outside->translate(key, text)); }
void HomePopUp::Tell(const std::string& message) { Core::Instance()->StartRoutine(TellInTime(message)); }

bool HomePopUp::Open(const std::string& window, std::any data) {
  return Templates::Find("Windows/" + window) && Windows().ShowWindow(window, std::move(data));
}

bool HomePopUp::IsCalm() { return Setup::Number("home.popups") == 1; }
bool HomePopUp::IsVisit(int calm, int otherwise) {
  return *DecorSceneController::decorSessionCount >= (IsCalm() ? calm : otherwise);
}

void HomePopUp::NoLongerNew(bool& isNew) {
  isNew = false;
  SaveManager::SaveGame();
}
