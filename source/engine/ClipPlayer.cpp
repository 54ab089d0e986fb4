/*
 * Plays one clip at a time on an object and its children. Enabled players stand in a shared list
 * that StepAll goes through: a step moves the time on, writes the pose, then makes the calls whose
 * time has come. Pose and calls can stop or replace the clip, so current is looked at again after
 * them. Looping clips can come to rest at the end of a round while Ambience allows it.
 */
#include "engine/ClipPlayer.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/Ambience.h"
#include "engine/Callback.h"
#include "engine/Classes.h"
#include "engine/Clip.h"
#include "engine/Clock.h"
#include "engine/Fields.h"
#include "engine/Log.h"
#include "engine/Operations.h"
#include "engine/Rectangle.h"
#include "engine/RunState.h"
#include "engine/SceneObject.h"
#include "engine/Tinted.h"

template struct Registered<ClipPlayer>;

namespace {

using Property = Clip::Property;

RunState<std::vector<Ref<ClipPlayer>>> players;

Vector2 Place(const SceneObject& object) {
  return object.Rect() ? object.Rect()->anchoredPosition : object.LocalPosition();
}
void SetPlace(SceneObject& object, Vector2 place) {
  if (object.Rect())
    object.Rect()->anchoredPosition = place;
  else
    object.SetLocalPosition(place);
}

float Get(const SceneObject& object, Property property) {
  switch (property) {
    case Property::x: return Place(object).x;
    case Property::y: return Place(object).y;
    // For both axes together x stands in, so a fade of an uneven scale starts from x.
    case Property::scale:
    case Property::scaleX: return object.LocalScale().x;
    case Property::scaleY: return object.LocalScale().y;
    case Property::rotation: return object.LocalRotation();
    case Property::alpha: return Tinted::On(object).GetTint().a;
    case Property::active: return object.IsActive() ? 1.f : 0.f;
  }
  return 0;
}

void Set(SceneObject& object, Property property, float value) {
  switch (property) {
    case Property::x: return SetPlace(object, {value, Place(object).y});
    case Property::y: return SetPlace(object, {Place(object).x, value});
    case Property::scale: return object.SetLocalScale(value);
    case Property::scaleX: return object.SetLocalScale({value, object.LocalScale().y});
    case Property::scaleY: return object.SetLocalScale({object.LocalScale().x, value});
    case Property::rotation: return object.SetLocalRotation(value);
    case Property::alpha: return Tinted::On(object).SetTint(Tinted::On(object).GetTint().WithAlpha(value));
    // A fade passes through values between 0 and 1; above a half counts as on.
    case Property::active: return object.SetActive(value > 0.5f);
  }
}

}  // namespace

void ClipPlayer::Describe(Fields& f) {
  f("clips", clips)("defaultClip", defaultClip)("speed", speed)("realTime", realTime);
  f.Operation<&ClipPlayer::PlayByName>("Play", this);
}

void ClipPlayer::OnEnable() {
  players->push_back(this);
  // Play finds clips by name in the list, so the default one has to be there first.
  Add(defaultClip);
  if (defaultClip) Play(defaultClip->name);
}

void ClipPlayer::OnDisable() {
  std::erase(*players, this);
  Stop();
}

const Clip* ClipPlayer::Find(std::string_view name) const {
  // "Crate/Idle" answers to its full name and to "Idle". Among clips with the same short name the
  // first in the list is taken.
  for (const Clip* clip : clips)
    if (clip && (clip->name == name || std::string_view(clip->name).substr(clip->name.rfind('/') + 1) == name))
      return clip;
  return nullptr;
}

float ClipPlayer::Length(std::string_view name) const {
  const Clip* clip = Find(name);
  return clip ? clip->length : 0;
}

void ClipPlayer::Add(const Clip* clip) {
  if (clip && std::find(clips.begin(), clips.end(), clip) == clips.end()) clips.push_back(clip);
}

bool ClipPlayer::Play(std::string_view name, float fadeSeconds) {
  const Clip* clip = Find(name);
  if (!clip || !IsActiveAndEnabled()) return false;
  // Has to run while current is still the old clip, whose tracks it settles. The new pose shows
  // with the next step.
  FinishFor(*clip);
  current = clip;
  time = 0;
  fadeLeft = fadeSeconds;
  rests = false;
  if (clip->loops) Ambience::Wake();
  return true;
}

void ClipPlayer::FinishFor(const Clip& next) {
  if (!current || current == &next) return;
  const auto isScale = [](Property property) {
    return property == Property::scale || property == Property::scaleX || property == Property::scaleY;
  };
  for (const Clip::Track& track : current->tracks) {
    // The three scale properties count as one: when the old clip moved scaleX and the next moves
    // scale, the part is left to the next.
    const bool isMoved = std::any_of(next.tracks.begin(), next.tracks.end(), [&](const Clip::Track& other) {
      return other.path == track.path &&
             (other.property == track.property || (isScale(other.property) && isScale(track.property)));
    });
    SceneObject* part = track.path.empty() ? object : object->Find(track.path);
    // What the next clip doesn't move would stay stuck halfway. It goes to the old clip's end, or
    // to its start if that one loops.
    if (part && !isMoved) Set(*part, track.property, track.At(current->loops ? 0 : current->length));
  }
}

void ClipPlayer::Stop() { current = nullptr; }

bool ClipPlayer::IsPlaying(std::string_view name) const { return current && (name.empty() || Find(name) == current); }

void ClipPlayer::StepAll() {
  // Goes through a copy, since a step can enable or disable players and so change the list. The
  // references tell which of them are gone by their turn.
  for (const Ref<ClipPlayer>& player : std::vector(*players))
    if (player) Guard(player, "clip", [&] { player->Step(); });
}

void ClipPlayer::Step() {
  if (!current) return;
  const Clip* clip = current;
  const float seconds = realTime ? Clock::RealFrameTime() : Clock::FrameTime(), before = time;
  // Runs on freely, slows down to the end of the round, or, once at rest, leaves pose and calls
  // alone.
  if (!MayRest())
    time += seconds * speed;
  else if (!rests)
    FinishRound(seconds * speed);
  else
    return;
  // The share of the way still to go. With 0.3 seconds left and steps of 0.1 it is a third, then a
  // half, then all of it, which makes an even fade that arrives in full.
  fadeStep = fadeLeft > seconds ? seconds / fadeLeft : 1;
  fadeLeft -= seconds;
  ApplyPose();
  const bool ends = !clip->loops && time >= clip->length;
  // MakeCalls leaves out its upper end, so a call at the very end of a clip needs an open one.
  MakeCalls(before, ends ? std::numeric_limits<float>::infinity() : time);
  // A call may have begun another clip, which must go on.
  if (ends && current == clip) Stop();
}

// In real time runs what tells that the player has to wait: that never rests.
bool ClipPlayer::MayRest() {
  const bool mayRest = current->loops && current->length > 0 && !realTime && Ambience::MayRest();
  // As soon as resting is no longer allowed this turns false, and the clip goes on from where it
  // stopped.
  rests = rests && mayRest;
  return mayRest;
}

// Slower and slower, up to the end.
void ClipPlayer::FinishRound(float seconds) {
  // The end of the present round: with length 2 and time 3 it is (1 + 1) * 2 = 4.
  const float end = (std::floor(time / current->length) + 1) * current->length;
  // Slows down over the last half second: 0.2 before the end it runs at 0.4 of its speed. The
  // floor of 0.1 makes sure that it arrives.
  time += seconds * std::clamp(2 * (end - time), 0.1f, 1.f);
  if (time < end) return;
  // A whole number of rounds shows the pose at time 0. Calls at time 0 are left for the first step
  // after the rest.
  time = end;
  rests = true;
}

void ClipPlayer::ApplyPose() {
  if (!current) return;
  // A loop of length 0 must not reach fmod, which gives no number for it; it stays at time 0.
  const float length = current->length,
              at = current->loops && length > 0 ? std::fmod(time, length) : std::min(time, length);
  for (const Clip::Track& track : current->tracks) {
    SceneObject* part = track.path.empty() ? object : object->Find(track.path);
    if (!part) continue;
    const float value = track.At(at);
    // Blends from the value the part has now, so the fade also starts well from a pose that
    // another clip left behind.
    Set(*part, track.property, fadeStep < 1 ? Lerp(Get(*part, track.property), value, fadeStep) : value);
    if (!current) return;  // the clip hid its own object
  }
}

void ClipPlayer::MakeCalls(float from, float to) {
  // Kept apart from current, which a call may change; the other calls due in this step are still
  // made.
  const Clip* clip = current;
  if (!clip) return;
  const bool repeats = clip->loops && clip->length > 0;
  for (const Clip::Call& call : clip->calls) {
    float at = call.time;
    // Moves the call into the first round where it is not before the step. With length 2, a call
    // at 0.5 and a step from 4.4 to 4.6, it is ceil(1.95) = 2 rounds on, at 4.5, and is made.
    if (repeats) at += std::ceil((from - at) / clip->length) * clip->length;
    // The start belongs to the step and the end to the next one, so a call on the border is made
    // once.
    if (at < from || at >= to) continue;
    if (!Operations::CallFrom(*object, call.operation))
      Log::Error("[ClipPlayer] " + object->Path() + ": nothing has the operation " + call.operation);
  }
}
