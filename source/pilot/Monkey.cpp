/*
 * Drives the running game with random acts through Pilot and throws when it breaks. Play loops:
 * Act taps, moves or disturbs, then CheckThatItGoesOn looks for faults and for too long a time
 * without anything to do, and a game that wants to quit is restarted. Two fields tie this
 * together: lastButton says when something could last be done, and lastActs feeds the text of
 * Fail.
 */
#include "pilot/Monkey.h"

#include <stdexcept>
#include <vector>

#include "board/SessionInfo.h"
#include "engine/Button.h"
#include "engine/Camera.h"
#include "engine/Clock.h"
#include "engine/Engine.h"
#include "engine/Input.h"
#include "engine/Log.h"
#include "engine/Random.h"
#include "engine/Screen.h"
#include "engine/Setup.h"
#include "engine/World.h"
#include "foundation/SaveManager.h"
#include "pilot/CasualPlayer.h"
#include "pilot/Pilot.h"
#include "session/SessionAssistant.h"

namespace {

constexpr float frame = 1 / 60.f;

void TapAt(Vector2 place) {
  Input::FeedPointer(place, true);
  Input::FeedPointer(place, false);
}

}  // namespace

std::vector<SceneObject*> Monkey::ButtonsInReach() {
  std::vector<SceneObject*> buttons;
  for (const Button* button : World::FindAll<Button>())
    if (Pilot::CanBeTapped(*button->object)) buttons.push_back(button->object);
  return buttons;
}

// Nobody reaches the board through a page that covers it.
bool Monkey::CanMove() { return SessionInfo::IsIn(PlayingMode::Wait) && !SessionAssistant::main->paused; }

void Monkey::Begin() { lastButton = Clock::RealTime(); }

void Monkey::Play(int acts) {
  Random::Seed(seed);
  lastButton = Clock::RealTime();
  for (; acts > 0; --acts) {
    Act();
    CheckThatItGoesOn();
    if (!Engine::WantsToQuit()) continue;
    Note("restart");
    // The restart seeds Random itself, so the new seed has to be set after it; acts counts down,
    // which makes that seed differ from one restart to the next.
    pilot.Restart();
    Random::Seed(seed + static_cast<std::uint64_t>(acts));  // else it would do the same again
    lastButton = Clock::RealTime();
  }
}

void Monkey::Act() {
  if (Random::IsOneIn(15)) return Disturb();
  if (CanMove() && Random::IsOneIn(2)) {
    Note("move " + CasualPlayer().Move());
    lastButton = Clock::RealTime();
    return pilot.Wait(Random::Range(0.f, 1.f));
  }
  TapSome();
  pilot.Wait(Random::IsOneIn(5) ? Random::Range(0.f, 5.f) : Random::Range(0.f, 0.3f));
}

void Monkey::TapSome() {
  for (int taps = Random::IsOneIn(3) ? 3 : 1; taps > 0; --taps) {
    // Looked up anew for each tap, since the one before may have changed the page.
    const std::vector<SceneObject*> buttons = ButtonsInReach();
    // This tap doesn't renew lastButton, so a screen that stays without buttons still runs into
    // the patience of CheckThatItGoesOn.
    if (buttons.empty()) return TapAt({});  // somebody may be talking
    TapOn(*Random::Choice(buttons));
  }
}

void Monkey::TapOn(const SceneObject& button) {
  lastButton = Clock::RealTime();
  // Place and path are taken before the first tap, as that tap may remove the button. A second one
  // hits the same point, whatever lies there by then.
  const Vector2 place = Camera::OnScreen(button).Center();
  Note("tap " + button.Path());
  for (int again = Random::IsOneIn(3) ? 2 : 1; again > 0; --again) {
    TapAt(place);
    pilot.Wait(2 * frame);
  }
}

void Monkey::Disturb() {
  static constexpr const char* turns[] = {"+1d", "-1d", "+30m", "-30m", "+365d", "-365d"};
  switch (Random::Range(0, 6)) {
    case 0:
      Note("background");
      Engine::Pause(true);
      Engine::Pause(false);
      break;
    case 1: {
      const int width = Random::Range(300, 2500), height = Random::Range(300, 1500);
      Note("screen " + std::to_string(width) + " " + std::to_string(height));
      pilot.Resize(width, height);
      break;
    }
    case 2: {
      const char* turn = turns[Random::Range(0, static_cast<int>(std::size(turns)))];
      Note(std::string("clock ") + turn);
      pilot.TurnClock(turn);
      break;
    }
    case 3:
      Note("type Mia");  // without a name nobody gets past the title
      pilot.Type("Mia");
      break;
    default: Note("Escape"); pilot.Press("Escape");
  }
}

void Monkey::CheckThatItGoesOn() {
  constexpr double patience = 40;
  if (World::Faults()) Fail("a fault in the game, see the log");
  if (Clock::RealTime() - lastButton > patience) Fail("nothing can be tapped any more");
}

void Monkey::Fail(std::string reason) const {
  reason += ". The last acts:";
  for (const std::string& act : lastActs) reason += "\n  " + act;
  throw std::runtime_error(reason);
}

// Taps, disturbances and restarts are noted before they happen, so that one which breaks the game
// stands last in the list. Only the latest 20 are kept.
void Monkey::Note(std::string act) {
  Log::Debug("[Monkey] " + act);
  constexpr std::size_t most = 20;
  lastActs.push_back(std::move(act));
  if (lastActs.size() > most) lastActs.pop_front();
}
