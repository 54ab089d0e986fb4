#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Callback.h"
#include "engine/Color.h"
#include "engine/Ease.h"
#include "engine/Vector2.h"

class SceneObject;

// A value on its way, or a delayed call. Options are added in the same statement:
//   TweenScale(object, 1.1f, 0.2f).Delay(0.1f).Ease(Ease::OutBack).OnDone(this, &WShop::Grow);
//   co_await TweenAlpha(object, 0, 0.3f);      // also ends when the tween is killed
// The start is read when the delay is over. Its last step lands exactly on the target. A tween ends
// silently with its target, unless it finishes in the very frame of the removal.
class Tween {
 public:
  struct State;

  Tween() = default;
  explicit Tween(std::shared_ptr<State> state) : state(std::move(state)) {}

  Tween& Delay(float seconds);
  Tween& Ease(Ease ease);
  // Endless; `backAndForth` returns each time instead of starting over. Count 0 is endless.
  Tween& Loop(bool backAndForth = false, int count = 0);
  // Goes on while the game's speed is 0.
  Tween& RealTime();
  // To kill or find it by: a text or an object. Its target can be used without being named.
  Tween& Id(std::string_view id);
  Tween& Id(const Object* id);
  Tween& OnStep(Callback<> call);
  // Each time that a loop is through.
  Tween& OnLoop(Callback<> call);
  Tween& OnDone(Callback<> call);
  template <class Owner, class Code>
  Tween& OnStep(Owner* owner, Code code) {
    return OnStep(Callback<>(owner, std::move(code)));
  }
  template <class Owner, class Code>
  Tween& OnLoop(Owner* owner, Code code) {
    return OnLoop(Callback<>(owner, std::move(code)));
  }
  template <class Owner, class Code>
  Tween& OnDone(Owner* owner, Code code) {
    return OnDone(Callback<>(owner, std::move(code)));
  }

  // Ended, killed or never made.
  bool Done() const;
  // Never runs the completion.
  void Kill();

 private:
  std::shared_ptr<State> state;
};

// --- Values. Positions are local unless the name says otherwise.
Tween TweenPosition(SceneObject* object, Vector2 to, float seconds);
Tween TweenWorldPosition(SceneObject* object, Vector2 to, float seconds);
Tween TweenX(SceneObject* object, float to, float seconds);
Tween TweenY(SceneObject* object, float to, float seconds);
Tween TweenWorldX(SceneObject* object, float to, float seconds);
Tween TweenWorldY(SceneObject* object, float to, float seconds);
Tween TweenAnchored(SceneObject* object, Vector2 to, float seconds);
Tween TweenAnchoredX(SceneObject* object, float to, float seconds);
Tween TweenAnchoredY(SceneObject* object, float to, float seconds);
Tween TweenSize(SceneObject* object, Vector2 to, float seconds);
Tween TweenAnchors(SceneObject* object, Vector2 min, Vector2 max, float seconds);
Tween TweenScale(SceneObject* object, Vector2 to, float seconds);
Tween TweenScale(SceneObject* object, float to, float seconds);
// Degrees; as given, not the shortest way.
Tween TweenRotation(SceneObject* object, float to, float seconds);
// A canvas group, an image, a text or a sprite on the object, the first that is there.
Tween TweenAlpha(SceneObject* object, float to, float seconds);
Tween TweenColor(SceneObject* object, Color to, float seconds);
// Any number, handed on at each step.
Tween TweenValue(Object* target, float from, float to, float seconds, std::function<void(float)> step);
// Shakes and ends where it began. Vibrato: swings a second; elasticity: how far it swings back, 0 to 1.
Tween PunchScale(SceneObject* object, Vector2 strength, float seconds, int vibrato = 10, float elasticity = 1);
Tween PunchRotation(SceneObject* object, float degrees, float seconds, int vibrato = 10, float elasticity = 1);
// A call after some time, on behalf of an object.
Tween After(Object* owner, float seconds, std::function<void()> call);
// The same in real time, and no change of scene ends it: for the next try to reach the cloud, for example.
Tween Later(Object* owner, float seconds, std::function<void()> call);
// A call again and again: first after `first` seconds, then each `period` seconds.
Tween Repeat(Object* owner, float first, float period, std::function<void()> call);

// The engine's list of running tweens.
namespace Tweens {

// Kill by id or by target; give how many there were. An object counts as both.
int Kill(std::string_view id);
int Kill(const Object* target);
bool IsRunning(std::string_view id);
bool IsRunning(const Object* target);
// Kills all but those whose id or target is listed.
void KillAllBut(const std::vector<std::string>& ids, const std::vector<const Object*>& targets);

// The general way to make one: `step` gets the eased part of the way and is called first with 0.
Tween Make(Object* target, float seconds, std::function<void(float part)> step);

void StepAll();
void Clear();

}  // namespace Tweens
