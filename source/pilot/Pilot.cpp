/*
 * Steers the whole game from a script: it looks up scene objects by name and text, feeds pointer
 * and keys, and waits until the game answers. Time passes only through Frame, which steps the
 * engine, counts windows and feeds a running film; Wait and WaitUntil call it, and the other
 * methods build on those. A wait that outlasts pilotPatience ends in an exception that tells what
 * was found instead. Restart renews the engine under the same Pilot, so what must outlive it is
 * kept in members or carried over there.
 */
#include "pilot/Pilot.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <set>
#include <stdexcept>

#include "backend/http/HttpClient.h"
#include "board/Capabilities.h"
#include "board/IChip.h"
#include "board/SessionInfo.h"
#include "board/Slot.h"
#include "developer/CheatMode.h"
#include "engine/Button.h"
#include "engine/Camera.h"
#include "engine/Clock.h"
#include "engine/Engine.h"
#include "engine/EnumNames.h"
#include "engine/Fields.h"
#include "engine/Input.h"
#include "engine/Preferences.h"
#include "engine/Random.h"
#include "engine/Renderer.h"
#include "engine/Scenes.h"
#include "engine/Screen.h"
#include "engine/Templates.h"
#include "engine/Text.h"
#include "engine/Texture.h"
#include "engine/World.h"
#include "foundation/DataTexts.h"
#include "foundation/RewardTexts.h"
#include "foundation/Rewards.h"
#include "foundation/SaveManager.h"
#include "pilot/CasualPlayer.h"
#include "pilot/Film.h"
#include "pilot/Packages.h"
#include "pilot/Sample.h"
#include "services/Screenshot.h"
#include "session/FieldAssistant.h"
#include "session/rules/MatchClickRule.h"
#include "shell/Constants.h"
#include "shell/Core.h"
#include "shell/SceneID.h"
#include "shell/title/StartGame.h"
#include "shell/windows/WindowController.h"
#include "shell/windows/WindowManager.h"
#include "vaza/decoration/DecorData.h"
#include "vaza/dialogues/DialogueManager.h"
#include "vaza/home/DecorSceneController.h"
#include "vaza/rooms/ClientRoomData.h"

namespace {

constexpr float pilotPatience = 20;  // seconds of game time; a finished room shows itself for longer than 15
constexpr float rest = 0.2f;         // seconds in which nothing may change

// At least 1, as Drag divides by it. 0.05 s gives 3, and anything under half a sixtieth still
// gives 1.
int SixtiethsIn(float seconds) { return std::max(static_cast<int>(std::lround(seconds * 60)), 1); }

using Objects = std::vector<SceneObject*>;

// --- Finding

bool IsCalled(const SceneObject& object, std::string_view name) {
  return object.name == name || (object.name.starts_with(name) && object.name.substr(name.size()) == "(Clone)");
}

// A path such as "WDownloadBundle/Download" needn't be complete: each part may lie at any depth
// below the one before it. Once a part matches, the search below goes on with the rest; the last
// part stays in force, so nested matches are found too, parents first. An inactive or doomed
// object hides all that is below it.
void Collect(const Objects& objects, std::string_view path, Objects& found) {
  const std::size_t slash = path.find('/');
  for (SceneObject* object : objects) {
    if (!object->IsActive() || object->IsDoomed()) continue;
    const bool matches = IsCalled(*object, path.substr(0, slash));
    if (matches && slash == std::string_view::npos) found.push_back(object);
    Collect(object->Children(), matches && slash != std::string_view::npos ? path.substr(slash + 1) : path, found);
  }
}

bool Shows(const SceneObject& object, std::string_view text) {
  for (const Text* shown : object.GetAllBelow<Text>())
    if (Utilities::Replace(shown->text, "\n", " ") == text) return true;
  return false;
}

Objects Find(std::string_view name, std::string_view text) {
  Objects found;
  Collect(World::Roots(), name, found);
  if (!text.empty()) std::erase_if(found, [text](const SceneObject* object) { return !Shows(*object, text); });
  return found;
}

std::string Phrase(std::string_view name, std::string_view text) {
  return std::string(name) + (text.empty() ? "" : " \"" + std::string(text) + "\"");
}

// --- Places

// The object's middle, in canvas units.
Vector2 ScreenPlace(const SceneObject& object) { return Camera::OnScreen(object).Center(); }

bool IsOnScreen(Vector2 place) { return Box::Around({}, Screen::Size()).Contains(place); }

std::string WhatIsBefore(const SceneObject& object) {
  const Vector2 place = ScreenPlace(object);
  if (!IsOnScreen(place)) return " lies outside the screen";
  const SceneObject* hit = Input::ObjectAt(place);
  return hit ? " lies behind " + hit->Path() : " takes no taps";
}

std::string WhyNot(std::string_view name, std::string_view text) {
  const Objects found = Find(name, text);
  return Phrase(name, text) + (found.empty() ? " is not there" : WhatIsBefore(*found.front()));
}

void OpenRenderer() {
  std::string error;
  if (!Renderer::IsOpen() && !Renderer::Open(false, 1600, 900, error)) throw std::runtime_error("no picture: " + error);
}

// Seconds of "+1d" and the like.
double ReadSpan(std::string_view text) {
  constexpr std::pair<char, double> units[] = {{'s', 1}, {'m', 60}, {'h', 3600}, {'d', 86400}};
  double number = 0;
  // The first character is taken for the sign and the last for the unit: "-30m" leaves "30" and
  // gives -30 * 60 = -1800.
  for (const auto [unit, seconds] : units)
    if (text.ends_with(unit) && types::ReadNumber(text.substr(1, text.size() - 2), number))
      return (text[0] == '-' ? -number : number) * seconds;
  throw std::runtime_error("no span of time: " + std::string(text));
}

}  // namespace

bool Pilot::CanBeTapped(const SceneObject& object) {
  const Vector2 place = ScreenPlace(object);
  // Only the object's middle is tried. What the pointer would hit there has to belong to the
  // object, so a page in front of the middle makes it untappable even if an edge still shows.
  const SceneObject* hit = IsOnScreen(place) ? Input::ObjectAt(place) : nullptr;
  return hit && hit->IsBelow(&object);
}

Pilot::Pilot(std::string dataFolder, std::string pictureFolder)
    : dataFolder(std::move(dataFolder)), pictureFolder(std::move(pictureFolder)) {
  StartEngine();
  Clock::SetUtcNow(DateTime(2026, 3, 2, 9, 0, 0));
}

Pilot::~Pilot() { Engine::Stop(); }

// Restart comes through here too, so Random is back at seed 1 after it; a caller who wants another
// course has to seed anew.
void Pilot::StartEngine() {
  Engine::Start({.dataFolder = dataFolder, .width = width, .height = height});
  Random::Seed(1);
  Clock::SetZone(0);
}

void Pilot::Frame() {
  const int scene = Scenes::ActiveIndex();
  Engine::Frame(step);
  NoteWindow();
  if (eachFrame) eachFrame();
  if (!film || Scenes::ActiveIndex() != scene) return;  // a scene that has just come is seen in the next frame
  OpenRenderer();                                       // a restart has closed it
  film->Watch(SixtiethsIn(step));
  if (!film->IsFull()) return;
  // The member is emptied before the file is written, so that FinishFilm's loop ends and a failed
  // Save leaves no full film behind.
  const std::unique_ptr<Film> full = std::move(film);
  if (!full->Save()) throw std::runtime_error("can't write the film");
}

void Pilot::NoteWindow() {
  const bool isUp = *Core::alreadyInit && !*Core::isQuitting;
  const SceneObject* open = isUp ? Windows().CurrentActiveWindow() : nullptr;
  const std::string name = open ? open->name : "";
  // A window counts when its name comes to the top, not on each frame it stays there. With none
  // open the name becomes empty, so the same window counts again when it returns.
  if (std::exchange(topWindow, name) != name && open) ++windows[name];
}

void Pilot::PlayGame(bool isNewcomer) {
  playsGame = true;
  // For a player who isn't new, dialogues, name and consent are filled in before StartGame, so
  // that the game finds them when it begins.
  if (!isNewcomer) {
    constexpr int allDialogues = 200;
    SaveManager::privateData().dialogueShowed.assign(allDialogues, true);
    SaveManager::publicData().playerName = "Robin";
    Preferences::SetInt(Constants::PP_PASSED_GDPR, 1);
  }
  StartGame();
}

void Pilot::Show(std::string_view templatePath) {
  Templates::Make(templatePath);
  Frame();
}

void Pilot::Wait(float seconds) {
  for (int frames = static_cast<int>(std::ceil(seconds / step)); frames > 0; --frames) Frame();
}

// The condition is checked before any frame runs, so if it already holds, no frame is added here.
// The message is made only when patience runs out, and so describes the state at that moment.
void Pilot::WaitUntil(const std::function<bool()>& holds, const std::function<std::string()>& otherwise) {
  for (const double end = Clock::RealTime() + pilotPatience; !holds(); Frame())
    if (Clock::RealTime() > end) throw std::runtime_error(otherwise());
}

SceneObject* Pilot::WaitForRest(std::string_view name, std::string_view text,
                                const std::function<bool(const SceneObject&)>& isFit,
                                const std::function<std::string()>& otherwise) {
  SceneObject* known = nullptr;
  Vector2 knownPlace;
  double since = 0;
  WaitUntil(
      [&] {
        const Objects found = Find(name, text);
        const auto first =
            std::find_if(found.begin(), found.end(), [&](SceneObject* object) { return isFit(*object); });
        SceneObject* object = first == found.end() ? nullptr : *first;
        const Vector2 place = object ? ScreenPlace(*object) : Vector2();
        // The time of rest starts again when another object turns up or this one moves faster than
        // 60 units a second, which is 60 * step within one frame. Slower drift counts as rest.
        if (object != known || Distance(place, knownPlace) > 60 * step) since = Clock::RealTime();
        known = object;
        knownPlace = place;
        return known && Clock::RealTime() - since >= rest;
      },
      otherwise);
  return known;
}

void Pilot::Tap(std::string_view name, std::string_view text) {
  TapAt(ScreenPlace(*WaitForRest(name, text, CanBeTapped, [&] { return WhyNot(name, text); })));
}

// Unlike Tap, this neither waits nor asks whether the object takes taps: it must be there now, and
// the tap goes to its middle even if something covers it.
void Pilot::Poke(std::string_view name) {
  const Objects found = Find(name, {});
  if (found.empty()) throw std::runtime_error(WhyNot(name, {}));
  TapAt(ScreenPlace(*found.front()));
}

void Pilot::TapAt(Vector2 place) {
  Input::FeedPointer(place, true);
  Wait(0.05f);
  Input::FeedPointer(place, false);
  Wait(0.05f);
}

void Pilot::Drag(std::string_view from, std::string_view to) {
  const Vector2 start = ScreenPlace(*See(from)), end = ScreenPlace(*See(to));
  constexpr int steps = 15;
  // The finger goes through 16 points, a sixtieth of a second apart. With a step of 1/30 a frame
  // runs at every second point, so the drag takes about the same game time.
  for (int i = 0; i <= steps; ++i) {
    Input::FeedPointer(Lerp(start, end, static_cast<float>(i) / steps), true);
    if (i % SixtiethsIn(step) == 0) Frame();  // the finger is as quick as ever
  }
  Input::FeedPointer(end, false);
  Wait(0.05f);
}

void Pilot::Type(std::string_view text) {
  Input::FeedText(text);
  Wait(0.05f);
}

void Pilot::Press(std::string_view name) {
  for (const auto [number, keyName] : EnumMembers<Input::Key>()) {
    if (keyName != name) continue;
    const auto key = static_cast<Input::Key>(number);
    Input::FeedKey(key, true);
    Wait(0.05f);
    Input::FeedKey(key, false);
    return Wait(0.05f);
  }
  throw std::runtime_error("there is no key " + std::string(name));
}

// The object has to be at rest but needn't take taps. On failure the answer lists the texts that
// objects of this name do show, each once, to tell a wrong text from a missing object.
SceneObject* Pilot::See(std::string_view name, std::string_view text) {
  const auto isAny = [](const SceneObject&) { return true; };
  return WaitForRest(name, text, isAny, [&] {
    std::string answer = Phrase(name, text) + " is not there";
    std::set<std::string> texts;
    for (const SceneObject* object : Find(name, {}))
      for (const Text* shown : object->GetAllBelow<Text>()) texts.insert(shown->text);
    for (const std::string& shown : texts) answer += ", but \"" + shown + "\"";
    return answer;
  });
}

// Find skips inactive and doomed objects, so a hidden one counts as gone.
void Pilot::SeeGone(std::string_view name, std::string_view text) {
  WaitUntil([&] { return Find(name, text).empty(); }, [&] { return Phrase(name, text) + " is still there"; });
}

void Pilot::Fumble(int taps) {
  const auto anywhere = [] { return Screen::Size() * Vector2{Random::Range(-0.5f, 0.5f), Random::Range(-0.5f, 0.5f)}; };
  for (; taps > 0; --taps) {
    const Vector2 place = anywhere();
    Input::FeedPointer(place, true);
    Wait(0.05f);
    if (Random::Range(0, 5) == 0) Input::FeedPointer(Lerp(place, anywhere(), 0.1f), true);
    Frame();
    Input::FeedPointer(place, false);
    Wait(Random::Range(0.f, 1.f));
    if (Random::Range(0, 20) == 0) Press("Escape");
    if (!Engine::WantsToQuit()) continue;
    Restart();
    Random::Seed(static_cast<std::uint64_t>(taps));  // else it would do the same again
  }
}

void Pilot::Rest() {
  OpenRenderer();
  Wait(20);  // so long endless movement may take until it rests (Ambience.h)
  const auto isStill = [] { return Renderer::DrawFrame(), Renderer::IsStill(); };
  WaitUntil(isStill, [] { return std::string("something on the screen moves for ever"); });
}

// The way is "badly" for the Losing manner, a number of moves after which to stop, or empty to
// play to the end with gifts of moves. "5" returns at the first turn after five moves; a text that
// isn't a number sets no limit.
void Pilot::PlayLevel(std::string_view way) {
  CasualPlayer player;
  if (way == "badly") player.manner = CasualPlayer::Manner::Losing;
  player.beforeMove = [this](const Slot& slot) {
    WaitUntil([&] { return CanBeTapped(*slot.object); },
              [&] { return slot.object->name + WhatIsBefore(*slot.object); });
  };
  double moves = 0;
  if (!types::ReadNumber(way, moves)) moves = std::numeric_limits<double>::infinity();
  const auto isPlaying = [] { return SessionInfo::current && SessionInfo::current->isPlaying; };
  const auto isOver = [&] {
    return SessionInfo::current->rule->targetIsReached || SessionInfo::IsIn(PlayingMode::YouLose);
  };
  const auto tellStuck = [] { return std::string("the level doesn't go on"); };
  WaitUntil(isPlaying, tellStuck);
  const int before = SessionInfo::current->MoveDate();
  int gifts = 100;
  for (; !isOver(); Frame()) {
    // A cascade may go on for long, but it brings points all the while.
    const auto isDue = [&] { return isOver() || FieldAssistant::IsPlayersTurn(); };
    while (!isDue()) {
      const int score = SessionInfo::current->GetScore();
      // Each change of the score starts a new wait with full patience, so only a board that brings
      // no points for pilotPatience seconds fails.
      WaitUntil([&] { return isDue() || SessionInfo::current->GetScore() != score; }, tellStuck);
    }
    if (isOver() || SessionInfo::current->MoveDate() - before >= moves) return;
    // What follows a win shall not hang on luck.
    constexpr int few = 3;
    // The count of gifts stands last in the condition, so one is used up only when a move is
    // really given. Its limit of 100 keeps a level that isn't being won from going on for ever.
    if (way.empty() && SessionInfo::current->GetMovesCount() < few && gifts-- > 0) SessionInfo::current->AddMove();
    player.Move();
  }
}

namespace {

// What a line wants to be tapped. Of the board that is a slot with neighbours of its colour, else a power-up.
SceneObject* MarkedObject() {
  // The order decides: the dialogue's own tap area first, then a group or a power-up on the board,
  // and buttons on the "Unblockable" layer only when those give nothing.
  const Objects ground = Find("DialogueManager/Tap", {});
  if (!ground.empty()) return ground.front();
  if (SessionInfo::current && SessionInfo::current->rule)
    if (auto* rule = SessionInfo::current->rule->As<MatchClickRule>())
      for (const MatchClickRule::Group& group : rule->FindMoves())
        if (Pilot::CanBeTapped(*group.front()->object)) return group.front()->object;
  if (SessionInfo::current && SessionInfo::current->isPlaying)
    for (const Slot* slot : *Slot::allActive)
      if (slot->chip && slot->chip->As<IBomb>() && Pilot::CanBeTapped(*slot->object)) return slot->object;
  SceneObject* marked = nullptr;
  for (SceneObject* root : World::Roots())
    root->ForEachBelow(
        [&](const SceneObject& object) {
          if (object.layer != "Unblockable" || object.name == "DialogueManager") return;
          // Of several buttons the last one agrees.
          for (const Button* button : object.GetAllBelow<Button>())
            if (Pilot::CanBeTapped(*button->object)) marked = button->object;
        },
        false);
  return marked;
}

}  // namespace

void Pilot::Listen() {
  const DialogueManager& dialogues = Dialogues();
  WaitUntil([&] { return dialogues.IsShowing(); }, [] { return std::string("nobody speaks"); });
  while (dialogues.IsShowing()) {
    const int dialogue = dialogues.currentDialogueId, line = dialogues.currentDialogueCounter;
    WaitUntil(
        [&] {
          // Tapping is part of the condition, so it is repeated until the dialogue or its line
          // changes, with a pause after each try. When nothing is marked, this just waits.
          if (SceneObject* marked = MarkedObject()) TapAt(ScreenPlace(*marked));
          Wait(0.3f);
          return dialogues.currentDialogueId != dialogue || dialogues.currentDialogueCounter != line;
        },
        [&] { return "dialogue " + std::to_string(dialogue) + " doesn't go on after line " + std::to_string(line); });
  }
}

// A leading sign makes it a shift from the current date; anything else is read as an ISO date. If
// neither can be read, it throws before the clock is touched.
void Pilot::TurnClock(std::string_view change) {
  DateTime date = Clock::UtcNow();
  if (change.starts_with('+') || change.starts_with('-'))
    date = date.AddSeconds(ReadSpan(change));
  else if (!DateTime::ParseIso(change, date))
    throw std::runtime_error("no date: " + std::string(change));
  Clock::SetUtcNow(date);
  Frame();
}

void Pilot::Resize(int newWidth, int newHeight) {
  // Kept in the members so that StartEngine uses the same size after a restart.
  width = newWidth;
  height = newHeight;
  Screen::SetPixels(width, height);
  Frame();
}

void Pilot::Restart() {
  // Date and network trouble are read before Stop and put back after the engine's start but before
  // StartGame, so the game begins under the same conditions as before.
  const DateTime date = Clock::UtcNow();
  const auto network = *HttpClient::trouble;
  Engine::Stop();
  StartEngine();
  Clock::SetUtcNow(date);
  *HttpClient::trouble = network;
  if (playsGame) StartGame();
}

void Pilot::TakePicture(std::string_view file) {
  const std::string path = pictureFolder + "/" + std::string(file);
  OpenRenderer();
  Renderer::DrawFrame();
  if (pictures != Pictures::None && !Renderer::SavePicture(path)) throw std::runtime_error("can't write " + path);
  if (pictures == Pictures::Shots && path.ends_with(".png"))  // for TestLooks
    Screenshot::MakeSmall(*Renderer::Capture(), 25).SavePng(pictureFolder + "/small/" + std::string(file));
}

void Pilot::TakeFilm(std::string_view file, float seconds, std::string_view around, float units) {
  // An older film has to be filled up first, or the new one would replace it unsaved.
  FinishFilm();
  OpenRenderer();
  const Box screen = Box::Around({}, Screen::Size());
  // With a name given, this is a square of that many units around the object once it rests, cut
  // where it would reach over the screen's edge.
  const Box part = around.empty() ? screen : Box::Around(ScreenPlace(*See(around)), {units, units}).Cut(screen);
  film = std::make_unique<Film>(pictureFolder + "/" + std::string(file), seconds, part, pictures == Pictures::All);
}

// Runs the game on until Frame has taken the full film away.
void Pilot::FinishFilm() {
  while (film) Frame();
}

// --- Short cuts

void Pilot::WaitForScene() {
  WaitUntil([] { return *Core::alreadyInit && !Core::Instance()->isLoadingScene; },
            [] { return std::string("no scene comes"); });
}

void Pilot::Open(std::string_view sample) {
  WaitForScene();
  Sample::Open(sample);
  Frame();
}

void Pilot::Give(std::string_view rewards) {
  WaitForScene();
  Utilities::AddRegular(Utilities::ParseRegular(rewards), false);
  SaveManager::SaveGame();
  Frame();
}

void Pilot::ReachLevel(int level) {
  WaitForScene();
  CheatMode::ReachLevel(level);
  ShowHomeAnew();
}

void Pilot::Download() {
  Tap("WDownloadBundle/Download");
  See("WInfo");
  Press("Escape");
  SeeGone("WInfo");
}

void Pilot::HearNews(std::string_view window) {
  // One patience covers all the windows: each check closes at most one, and none while it is
  // tweening. The wanted window is left open; with an empty name the wait ends once no window is
  // open and HasCompleteCheckPopup holds.
  WaitUntil(
      [window] {
        const DecorSceneController* home = DecorSceneController::Find();
        const Core& core = *Core::Instance();
        if (!home || core.isLoadingScene) return false;
        const SceneObject* open = Windows().CurrentActiveWindow();
        if (!open) return window.empty() && home->HasCompleteCheckPopup();
        if (open->Get<WindowController>()->IsTweening()) return false;
        if (open->name == window) return true;
        Windows().CloseActiveWindow();
        return false;
      },
      [window] {
        return window.empty() ? "the news at home don't end" : std::string(window) + " isn't among the news";
      });
}

void Pilot::Furnish(std::string_view room, int pieces) {
  WaitForScene();
  // The packages are opened only when the room isn't known yet, and the index is looked up again
  // because they may have brought it.
  if (ClientRoomData::Instance().IndexOf(room) < 0) Packages::Open();
  const int index = ClientRoomData::Instance().IndexOf(room);
  if (index < 0) throw std::runtime_error("There is no room " + std::string(room));
  PlayerData& player = SaveManager::playerData();
  player.publicData.currentRoom = index;
  for (int i = 0; i <= index; ++i) player.publicData.roomUnlocked.at(i) = true;
  for (int category = 0; category < pieces && category < DecorData::Instance().CategoryCount(index); ++category) {
    // The looks go round by category: 0, 1, 2, 3 want 1, 2, 3, 1. Where DecorData finds no such
    // look, 1 is taken.
    const int wanted = 1 + category % 3;
    const int look = DecorData::Instance().Find(index, category, wanted) ? wanted : 1;
    // Bought looks are kept as bits, so look 2 adds 1 << 2 = 4 and those bought before stay.
    player.privateData.decorItemBought.at(index).at(category) |= 1 << look;
    player.privateData.decorItemLevel.at(index).at(category) = look;
  }
  player.privateData.prestigeRewardClaimed.at(index).assign(10, true);
  ShowHomeAnew();
}

void Pilot::ShowHomeAnew() {
  SaveManager::SaveGame();
  if (DecorSceneController::Find()) Core::Instance()->LoadScene(SceneID::DecorScene);
  WaitForScene();
}
