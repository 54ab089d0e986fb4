/*
 * Starts, ends and queues clips on the clip player of the same object. Requests for a clip that
 * the player doesn't have are dropped before they reach it. Complete and CompleteAndPlay work over
 * several frames through routines, and share the name of the one clip that waits for its turn.
 */
#include "board/ContentAnimator.h"

#include <cmath>
#include <set>
#include <utility>

#include "engine/Classes.h"
#include "engine/ClipPlayer.h"
#include "engine/Fields.h"
#include "engine/SceneObject.h"

template struct Registered<ContentAnimator>;

void ContentAnimator::Describe(Fields& f) { f("ignoreTimeScale", ignoreTimeScale); }

// Templates are asked without ever having been started, so the player is looked up when it is needed.
ClipPlayer* ContentAnimator::Player() const {
  if (!anim) anim = object->Get<ClipPlayer>();
  return anim;
}

void ContentAnimator::Play(std::string_view name) {
  ClipPlayer* player = Player();
  if (!player || !player->Find(name)) return;
  player->realTime = ignoreTimeScale;
  player->Play(name);
}

While ContentAnimator::PlayAndWait(std::string_view name) {
  Play(name);
  // The condition owns a copy of the name, since it outlives this call, and ends the wait if the
  // animator is gone. Without such a clip the wait is over at once.
  return While(
      [self = Ref<const ContentAnimator>(this), name = std::string(name)] { return self && self->IsPlaying(name); });
}

void ContentAnimator::Stop(std::string_view name) {
  if (IsPlaying(name)) Player()->Stop();
}

void ContentAnimator::Complete(std::string_view name) {
  // A clip that still waits in the queue is dropped as well.
  if (next == name) next.clear();
  if (IsPlaying(name)) StartRoutine(FinishRound(std::string(name)));
}

Routine<> ContentAnimator::FinishRound(std::string name) {
  // Waits for the first 0.1 seconds of a round: with a length of 0.5 and a time of 1.3 the rest is
  // 0.3, so it goes on until the time passes 1.5.
  const float length = Player()->Length(name);
  while (IsPlaying(name) && length > 0 && std::fmod(Player()->time, length) > 0.1f) co_await NextFrame();
  // Another clip may have taken over during the wait.
  if (!IsPlaying(name)) co_return;
  // The first pose is shown for one frame before the stop, so the object rests in it.
  Player()->time = 0;
  Player()->ApplyPose();
  co_await NextFrame();
  Stop(name);
}

void ContentAnimator::CompleteAndPlay(std::string_view name) {
  if (!Player() || !Player()->Find(name)) return;
  // There is one place in the queue: a later call replaces the name.
  next = name;
  StartRoutine(PlayNext());
}

Routine<> ContentAnimator::PlayNext() {
  co_await While([this] { return IsPlaying(); });
  Play(std::exchange(next, {}));
}

bool ContentAnimator::IsPlaying(std::string_view name) const {
  const ClipPlayer* player = Player();
  return player && player->Find(name) && player->IsPlaying(name);
}

bool ContentAnimator::IsPlaying() const { return Player() && Player()->IsPlaying(); }

void ContentAnimator::RemoveClip(std::string_view name) {
  if (ClipPlayer* player = Player()) std::erase(player->clips, player->Find(name));
}

std::vector<std::string> ContentAnimator::GetClipNames() const {
  std::set<std::string> names;
  for (const IAnimated* animated : object->GetAll<IAnimated>())
    for (std::string& name : animated->GetAnimationNames()) names.insert(std::move(name));
  return {names.begin(), names.end()};
}
