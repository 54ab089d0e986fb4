/*
 * Changes values of objects over time, and calls functions after a delay or at intervals. The
 * functions for values and timers all end in Tweens::Make, which puts a State into one list and
 * returns a Tween, the handle by which options are set on that State. StepAll adds a frame's time
 * to each running tween, so it has to run once a frame. Killing only marks a State as done;
 * StepAll takes the marked ones out at its end, so callbacks may make and kill tweens while it
 * walks the list.
 */
#include "engine/Tween.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <optional>
#include <utility>

#include "engine/Ambience.h"
#include "engine/Clock.h"
#include "engine/Rectangle.h"
#include "engine/RunState.h"
#include "engine/SceneObject.h"
#include "engine/Tinted.h"

// Owned by the list and the handles together, so Done can still be asked after the list has
// dropped it.
struct Tween::State {
  Ref<Object> target;
  std::string id;
  Ref<Object> idObject;
  // Gets the share of the way that is done, after easing. Null for After, Later and Repeat, which
  // only wait.
  std::function<void(float)> step;
  std::vector<Callback<>> onStep;
  std::vector<Callback<>> onLoop;
  std::vector<Callback<>> onDone;
  float seconds = 0;
  float delay = 0;
  // Includes the delay; each finished round takes its seconds off again.
  float elapsed = 0;
  ::Ease ease = ::Ease::OutQuad;
  int loops = 1;  // 0 is endless
  int loop = 0;
  bool backAndForth = false;
  bool realTime = false;
  bool isPunch = false;
  bool started = false;
  bool rests = false;  // an endless one, between two rounds
  bool done = false;
  std::int64_t frame = 0;  // in which it was made
};

namespace {

using StateList = std::vector<std::shared_ptr<Tween::State>>;
RunState<StateList> tweens;

RunState<double> lastStep;   // by the real time
RunState<float> passedTime;  // since the step before, however long the frame was

// Takes the list by value, so a call may add others to the same tween without disturbing the loop.
void Call(std::vector<Callback<>> calls) {
  for (const Callback<>& call : calls) call();
}

// One step of a running tween; false once it has ended.
bool Step(Tween::State& tween) {
  if (tween.done) return false;
  // The time of this frame passed before the tween was made, so it doesn't count.
  if (tween.frame == Clock::Frame()) return true;
  tween.rests = tween.rests && Ambience::MayRest();
  if (tween.rests) return true;
  // What moves does so step by step, what only waits for its moment counts all time that passed.
  if (tween.realTime)
    tween.elapsed += tween.step ? Clock::RealFrameTime() : *passedTime;
  else
    tween.elapsed += Clock::FrameTime();
  if (!tween.started) {
    if (tween.elapsed < tween.delay) return true;
    // Lets the step read its start value now, after the delay, and not when the tween was made.
    if (tween.step) tween.step(0);
    // Set only after step(0): a punch calls Settle there, which would otherwise find this same
    // tween and call its step again without end.
    tween.started = true;
  }

  float part = tween.seconds > 0 ? std::max((tween.elapsed - tween.delay) / tween.seconds, 0.f) : 1;
  const int loopBefore = tween.loop;
  // With 3 loops of 1 second and 2.5 seconds gone, this moves on to loop 2 and leaves part at 0.5.
  // For endless tweens loops - 1 is -1, which loop doesn't reach. Without a length one round goes
  // by per step, since part wouldn't shrink.
  while (part >= 1 && tween.loop != tween.loops - 1) {
    ++tween.loop;
    if (tween.seconds <= 0) break;
    part -= 1;
    tween.elapsed -= tween.seconds;
  }
  // Back and forth, odd rounds run backwards, so only an even one begins at the start.
  const bool isWhereItBegan = tween.loop != loopBefore && (!tween.backAndForth || tween.loop % 2 == 0);
  // An endless move rests just where it began, so that it goes on later without a jump. Timers
  // have no step and keep counting.
  if (tween.step && tween.loops == 0 && isWhereItBegan && Ambience::MayRest()) {
    tween.rests = true;
    tween.elapsed = tween.delay;
    part = 0;
  }
  const bool ended = part >= 1 && tween.loop == tween.loops - 1;
  if (tween.step) {
    // The end is exactly 1, whatever the ease would give. Two loops back and forth thus end at 1 -
    // 1 = 0, the start.
    const float eased = ended ? 1 : Eased(tween.ease, std::min(part, 1.f));
    tween.step(tween.backAndForth && tween.loop % 2 == 1 ? 1 - eased : eased);
  }
  Call(tween.onStep);
  // A call that repeats comes once a frame, however many were due.
  const int due = tween.loop - loopBefore + (ended ? 1 : 0);
  // The end of the last round counts as well: with a single loop this comes once, before onDone.
  for (int left = tween.step ? due : std::min(due, 1); left > 0 && !tween.done; --left) Call(tween.onLoop);
  // If one of the calls above killed the tween, onDone is left out.
  if (!ended || tween.done) return !tween.done;
  // Marked before the calls, so that IsRunning no longer counts it when they ask.
  tween.done = true;
  Call(tween.onDone);
  return false;
}

// A tween between a start, read when it begins, and an end.
template <class T, class Get, class Set>
Tween Between(SceneObject* object, T to, float seconds, Get get, Set set) {
  // The first call, step(0), only stores the start. At part 1 the end is set just as given, free
  // of rounding. The object is a bare pointer here: StepAll checks the target before each step.
  return Tweens::Make(object, seconds, [object, to, get, set, from = std::optional<T>()](float part) mutable {
    if (!from)
      from = get(*object);
    else
      set(*object, part == 1 ? to : Lerp(*from, to, part));
  });
}

// Ends the swings of other punches, so that a new one starts from where the object belongs.
void Settle(const SceneObject* object) {
  // At part 1 a punch adds nothing to its start value. Those that haven't started have nothing to
  // put back.
  for (const auto& tween : *tweens)
    if (tween->isPunch && tween->started && !tween->done && tween->target == object) tween->step(1);
}

// Swings around the start, weaker and weaker.
template <class T, class Get, class Set>
Tween Punch(SceneObject* object, T strength, float seconds, int vibrato, float elasticity, Get get, Set set) {
  const auto step = [=, start = std::optional<T>()](float part) mutable {
    if (!start) {
      Settle(object);
      start = get(*object);
    }
    // Vibrato counts half waves in a second: 10 over 0.5 seconds gives 5, of which the second and
    // fourth go the other way. These are multiplied by elasticity, so 0 keeps the swing on one
    // side.
    const float swing = std::sin(part * seconds * static_cast<float>(vibrato) * std::numbers::pi_v<float>) * (1 - part);
    set(*object, *start + strength * (part == 1 ? 0 : swing < 0 ? swing * elasticity : swing));
  };
  // Linear, since part stands for time within the sine.
  Tween tween = Tweens::Make(object, seconds, step).Ease(Ease::Linear);
  // Make has just put this tween at the end of the list.
  tweens->back()->isPunch = true;
  return tween;
}

bool Concerns(const Tween::State& tween, const Object* object) {
  // Null concerns no tween; without this check it would match those that have no idObject.
  return object && (tween.target == object || tween.idObject == object);
}

int KillWhere(const std::function<bool(const Tween::State&)>& fits) {
  int killed = 0;
  for (const auto& tween : *tweens)
    if (!tween->done && fits(*tween)) {
      // The value stays where it is, and onDone isn't called.
      tween->done = true;
      ++killed;
    }
  return killed;
}

}  // namespace

// --- Options

Tween& Tween::Delay(float seconds) { return state->delay = seconds, *this; }
Tween& Tween::Ease(::Ease ease) { return state->ease = ease, *this; }
Tween& Tween::Loop(bool backAndForth, int count) {
  state->backAndForth = backAndForth;
  state->loops = count;
  if (count == 0 && state->step) Ambience::Wake();
  return *this;
}
Tween& Tween::RealTime() { return state->realTime = true, *this; }
Tween& Tween::Id(std::string_view id) { return state->id = id, *this; }
// The object is only compared with, so taking off the const changes nothing.
Tween& Tween::Id(const Object* id) { return state->idObject = const_cast<Object*>(id), *this; }
Tween& Tween::OnLoop(Callback<> call) { return state->onLoop.push_back(std::move(call)), *this; }
Tween& Tween::OnStep(Callback<> call) { return state->onStep.push_back(std::move(call)), *this; }
Tween& Tween::OnDone(Callback<> call) { return state->onDone.push_back(std::move(call)), *this; }

// An empty handle counts as done.
bool Tween::Done() const { return !state || state->done; }
void Tween::Kill() {
  if (state) state->done = true;
}

// --- Values

Tween TweenPosition(SceneObject* object, Vector2 to, float seconds) {
  return Between(
      object, to, seconds, [](SceneObject& o) { return o.LocalPosition(); },
      [](SceneObject& o, Vector2 v) { o.SetLocalPosition(v); });
}
Tween TweenWorldPosition(SceneObject* object, Vector2 to, float seconds) {
  return Between(
      object, to, seconds, [](SceneObject& o) { return o.Position(); },
      [](SceneObject& o, Vector2 v) { o.SetPosition(v); });
}
// Takes y as it is at each step, so a TweenY can run beside it.
Tween TweenX(SceneObject* object, float to, float seconds) {
  return Between(
      object, to, seconds, [](SceneObject& o) { return o.LocalPosition().x; },
      [](SceneObject& o, float x) { o.SetLocalPosition({x, o.LocalPosition().y}); });
}
Tween TweenY(SceneObject* object, float to, float seconds) {
  return Between(
      object, to, seconds, [](SceneObject& o) { return o.LocalPosition().y; },
      [](SceneObject& o, float y) { o.SetLocalPosition({o.LocalPosition().x, y}); });
}
Tween TweenWorldX(SceneObject* object, float to, float seconds) {
  return Between(
      object, to, seconds, [](SceneObject& o) { return o.Position().x; },
      [](SceneObject& o, float x) { o.SetPosition({x, o.Position().y}); });
}
Tween TweenWorldY(SceneObject* object, float to, float seconds) {
  return Between(
      object, to, seconds, [](SceneObject& o) { return o.Position().y; },
      [](SceneObject& o, float y) { o.SetPosition({o.Position().x, y}); });
}
// The object must have a Rect(), here and in the tweens of anchors and size below.
Tween TweenAnchored(SceneObject* object, Vector2 to, float seconds) {
  return Between(
      object, to, seconds, [](SceneObject& o) { return o.Rect()->anchoredPosition; },
      [](SceneObject& o, Vector2 v) { o.Rect()->anchoredPosition = v; });
}
Tween TweenAnchoredX(SceneObject* object, float to, float seconds) {
  return Between(
      object, to, seconds, [](SceneObject& o) { return o.Rect()->anchoredPosition.x; },
      [](SceneObject& o, float x) { o.Rect()->anchoredPosition.x = x; });
}
Tween TweenAnchoredY(SceneObject* object, float to, float seconds) {
  return Between(
      object, to, seconds, [](SceneObject& o) { return o.Rect()->anchoredPosition.y; },
      [](SceneObject& o, float y) { o.Rect()->anchoredPosition.y = y; });
}
Tween TweenSize(SceneObject* object, Vector2 to, float seconds) {
  return Between(
      object, to, seconds, [](SceneObject& o) { return o.Rect()->Size(); },
      [](SceneObject& o, Vector2 v) { o.Rect()->SetSize(v); });
}
Tween TweenAnchors(SceneObject* object, Vector2 min, Vector2 max, float seconds) {
  using Anchors = std::pair<Vector2, Vector2>;
  // Two values share one tween, so this does by hand what Between does for one.
  return Tweens::Make(object, seconds, [=, from = std::optional<Anchors>()](float part) mutable {
    Rectangle& rect = *object->Rect();
    if (!from) from = Anchors(rect.anchorMin, rect.anchorMax);
    rect.anchorMin = part == 1 ? min : Lerp(from->first, min, part);
    rect.anchorMax = part == 1 ? max : Lerp(from->second, max, part);
  });
}
Tween TweenScale(SceneObject* object, Vector2 to, float seconds) {
  return Between(
      object, to, seconds, [](SceneObject& o) { return o.LocalScale(); },
      [](SceneObject& o, Vector2 v) { o.SetLocalScale(v); });
}
Tween TweenScale(SceneObject* object, float to, float seconds) { return TweenScale(object, Vector2{to, to}, seconds); }
Tween TweenRotation(SceneObject* object, float to, float seconds) {
  return Between(
      object, to, seconds, [](SceneObject& o) { return o.LocalRotation(); },
      [](SceneObject& o, float v) { o.SetLocalRotation(v); });
}
Tween TweenAlpha(SceneObject* object, float to, float seconds) {
  return Between(
      object, to, seconds, [](SceneObject& o) { return Tinted::On(o).GetTint().a; },
      [](SceneObject& o, float a) {
        // The colour is read anew at each step and only its alpha changed. TweenColor sets the
        // whole colour, so if both run on one object, the later in the list wins.
        Tinted& tinted = Tinted::On(o);
        tinted.SetTint(tinted.GetTint().WithAlpha(a));
      });
}
Tween TweenColor(SceneObject* object, Color to, float seconds) {
  return Between(
      object, to, seconds, [](SceneObject& o) { return Tinted::On(o).GetTint(); },
      [](SceneObject& o, Color c) { Tinted::On(o).SetTint(c); });
}
Tween TweenValue(Object* target, float from, float to, float seconds, std::function<void(float)> step) {
  // The start is given here, so step(0) already passes it on.
  return Tweens::Make(target, seconds, [=](float part) { step(part == 1 ? to : Lerp(from, to, part)); });
}

Tween PunchScale(SceneObject* object, Vector2 strength, float seconds, int vibrato, float elasticity) {
  return Punch(
      object, strength, seconds, vibrato, elasticity, [](SceneObject& o) { return o.LocalScale(); },
      [](SceneObject& o, Vector2 v) { o.SetLocalScale(v); });
}
Tween PunchRotation(SceneObject* object, float degrees, float seconds, int vibrato, float elasticity) {
  return Punch(
      object, degrees, seconds, vibrato, elasticity, [](SceneObject& o) { return o.LocalRotation(); },
      [](SceneObject& o, float v) { o.SetLocalRotation(v); });
}

Tween After(Object* owner, float seconds, std::function<void()> call) {
  // No length and no step: once the delay is over, part is 1 at once and onDone is called.
  return Tweens::Make(owner, 0, nullptr).Delay(seconds).OnDone(owner, std::move(call));
}
Tween Later(Object* owner, float seconds, std::function<void()> call) {
  return After(owner, seconds, std::move(call)).RealTime().Id("global");
}
Tween Repeat(Object* owner, float first, float period, std::function<void()> call) {
  // The delay may be negative: first 1 and period 5 give -4, so the first round begins 4 / 5 done
  // and the call comes after 1 second. First 5 and period 2 wait 3 seconds, then run a round of 2.
  return Tweens::Make(owner, period, nullptr).Delay(first - period).Loop().OnLoop({owner, std::move(call)});
}

// --- The list

namespace Tweens {

int Kill(std::string_view id) {
  return KillWhere([id](const Tween::State& tween) { return tween.id == id; });
}
int Kill(const Object* target) {
  return KillWhere([target](const Tween::State& tween) { return Concerns(tween, target); });
}

bool IsRunning(std::string_view id) {
  // Those still waiting for their delay count; those killed but not yet taken out of the list
  // don't.
  return std::any_of(tweens->begin(), tweens->end(),
                     [id](const auto& tween) { return !tween->done && tween->id == id; });
}
bool IsRunning(const Object* target) {
  return std::any_of(tweens->begin(), tweens->end(),
                     [target](const auto& tween) { return !tween->done && Concerns(*tween, target); });
}

void KillAllBut(const std::vector<std::string>& ids, const std::vector<const Object*>& targets) {
  KillWhere([&](const Tween::State& tween) {
    // A listed id or a listed target is enough to spare a tween.
    return std::find(ids.begin(), ids.end(), tween.id) == ids.end() &&
           std::none_of(targets.begin(), targets.end(), [&](const Object* target) { return Concerns(tween, target); });
  });
}

Tween Make(Object* target, float seconds, std::function<void(float)> step) {
  auto tween = std::make_shared<Tween::State>();
  tween->target = target;
  tween->seconds = seconds;
  tween->step = std::move(step);
  // Step passes over this frame, so options set right after Make hold from the first step on.
  tween->frame = Clock::Frame();
  tweens->push_back(tween);
  return Tween(tween);
}

void StepAll() {
  *passedTime = static_cast<float>(Clock::RealTime() - std::exchange(*lastStep, Clock::RealTime()));
  // Tweens made by calls within this loop wait for a later frame. Adding them may move the list in
  // memory, hence the index and the copied pointer.
  const std::size_t count = tweens->size();
  for (std::size_t i = 0; i < count; ++i) {
    const auto tween = (*tweens)[i];
    // Stays false if the target is gone, which ends the tween without any of its calls.
    bool goesOn = false;
    if (tween->target) Guard(tween->target, "tween", [&] { goesOn = Step(*tween); });
    tween->done |= !goesOn;
  }
  std::erase_if(*tweens, [](const auto& tween) { return tween->done; });
}

void Clear() { tweens->clear(); }

}  // namespace Tweens
