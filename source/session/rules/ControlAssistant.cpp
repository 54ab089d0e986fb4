/*
 * Passes touches on by currentMode: Regular sends the finger's way to the rule, Click raises
 * onClick for a tapped object, and Autopilot matches neither, so touches lead nowhere.
 * ControlRoutine lasts as long as the session and works only while IsControl holds.
 */
#include "session/rules/ControlAssistant.h"

#include "board/SessionInfo.h"
#include "board/Slot.h"
#include "engine/BoxCollider.h"
#include "engine/Camera.h"
#include "engine/Classes.h"
#include "engine/Clock.h"
#include "engine/Fields.h"
#include "engine/Input.h"
#include "foundation/kit/WaitWithDelay.h"
#include "session/rules/LevelRule.h"
#include "shell/Core.h"
#include "vaza/dialogues/DialogueManager.h"

template struct Registered<ControlAssistant>;

void ControlAssistant::Describe(Fields& f) { f("controlCamera", controlCamera); }

bool ControlAssistant::IsControl() {
  return Clock::Speed() != 0 && SessionInfo::current && SessionInfo::current->isPlaying;
}

Routine<> ControlAssistant::ControlRoutine(Ref<LevelRule> rule) {
  while (SessionInfo::current) {
    co_await WaitWithDelay(IsControl, 0);
    for (; IsControl(); co_await NextFrame()) {
      if (currentMode == ControlMode::Regular) FollowFinger(*rule);
      if (currentMode == ControlMode::Click) ClickControl();
    }
    co_await NextFrame();
  }
}

// The rule hears of each press once: Input::Path has a single place in the frame in which the finger goes down.
void ControlAssistant::FollowFinger(LevelRule& rule) const {
  // One frame can bring several places; each is passed on in order, so that a fast finger leaves
  // none out.
  for (const Vector2 place : Input::Path())
    rule.Control(Input::WentDown(), true, Input::IsOverUI(), controlCamera->ToWorld(place));
  // With the finger up, the rule still gets a call in each frame, which is how it learns of a
  // release.
  if (!Input::IsDown()) rule.Control(false, false, Input::IsOverUI(), {});
}

void ControlAssistant::ClickControl() {
  if (!Input::WentDown()) return;
  if (const SceneObject* hit = ObjectAt(Point())) onClick(hit->Get<Slot>());
}

Vector2 ControlAssistant::Point() const { return controlCamera->ToWorld(Input::Position()); }

SceneObject* ControlAssistant::ObjectAt(Vector2 point) {
  const Core* core = Core::Instance();
  const bool isTutorial = core && core->dialogueManager && core->dialogueManager->IsShowing();
  // While a dialogue shows, only "Unblockable" colliders are asked for. Of several hits the first
  // one counts.
  const std::vector<BoxCollider*> hits = BoxCollider::At(point, isTutorial ? "Unblockable" : "");
  return hits.empty() ? nullptr : hits.front()->object;
}
