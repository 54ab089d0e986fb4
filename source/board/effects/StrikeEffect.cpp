/*
 * Runs a strike as one routine: the opening cue, the flight, the work on arrival and what is shown
 * afterwards. Subclasses supply the path through GetNewPosition, and completion is reported when
 * the last animation has ended.
 */
#include "board/effects/StrikeEffect.h"

#include "board/ISlotContent.h"
#include "engine/Camera.h"
#include "engine/Clock.h"
#include "engine/Fields.h"
#include "engine/Log.h"

void StrikeEffect::Describe(Fields& f) {
  IEffect::Describe(f);
  f("gravityLocker", gravityLocker);
}

void StrikeEffect::Launch() { StartRoutine(Logic()); }

Routine<> StrikeEffect::Logic() {
  if (gravityLocker) ISlotContent::gravityLockers->Add(this);
  PlayCue("OnAwake");
  co_await While([this] { return animator && shouldWaitForAwakeAnim && animator->IsPlaying("OnAwake"); });
  LeavePart("OnAwake");
  startPosition = object->Position();
  // Too slow means no flight at all, but the arrival below still runs, so whoever waits for
  // onReach isn't left hanging.
  if (!CanArrive()) Log::Error("[StrikeEffect] " + object->name + " is too slow to arrive anywhere");
  while (CanArrive()) {
    // A target is followed as it moves; without one the last targetPosition stands.
    if (target) targetPosition = Camera::Main() ? Camera::Main()->PlaceOf(*target) : target->Position();
    object->SetPosition(GetNewPosition(targetPosition));
    // Tested before the lift, which adds about 0.017 at 60 frames a second and would keep the gap
    // above this limit.
    if (Distance(object->Position(), targetPosition) < 0.0001f) break;
    constexpr float lift = 1;  // units a second
    object->SetPosition(object->Position() + Vector2{0, lift * Clock::FrameTime()});
    co_await NextFrame();
  }
  LeavePart("OnDeath");
  PlayCue("OnDeath");
  onReach();
  // Hosted by itself, so that its failure can't hold the board for ever.
  if (onReachRoutine) co_await StartRoutine(std::move(onReachRoutine));
  // Released before Death, so the closing show doesn't hold up the board.
  ISlotContent::gravityLockers->Remove(this);
  co_await Death();
  co_await While([this] { return animator && animator->IsPlaying(); });
  isComplete = true;
}

// A child of that name stays behind and shows itself.
void StrikeEffect::LeavePart(std::string_view name) {
  SceneObject* part = object->Find(name);
  if (!part) return;
  part->SetParent(object->Parent());
  part->SetActive(true);
}

void StrikeEffect::PlayCue(std::string_view name) {
  if (sound) sound->Play(name);
  if (animator) animator->Play(name);
}
