/*
 * Moves an object through named states by playing their clips on its ClipPlayer. OnEnable starts
 * the first state, OnFrame goes on to `next` once a clip has ended, and SetTrigger jumps when a
 * trigger fits. All of them go through Play, which alone sets `current`.
 */
#include "engine/StateAnimator.h"

#include "engine/Classes.h"
#include "engine/Clip.h"
#include "engine/ClipPlayer.h"
#include "engine/Fields.h"
#include "engine/SceneObject.h"

template struct Registered<StateAnimator>;

void StateAnimator::State::Describe(Fields& f) { f("name", name)("clip", clip)("next", next); }
void StateAnimator::Trigger::Describe(Fields& f) { f("name", name)("from", from)("to", to); }
void StateAnimator::Describe(Fields& f) { f("states", states)("triggers", triggers); }

void StateAnimator::OnEnable() {
  if (!states.empty()) Play(states.front().name);
}

void StateAnimator::OnFrame() {
  const State* state = Find(current);
  if (state && !state->next.empty() && NormalizedTime() >= 1) Play(state->next);
}

bool StateAnimator::Play(std::string_view name) {
  const State* state = Find(name);
  if (!state) return false;
  current = state->name;
  // Comes before the test for a clip, so that a state without one also ends the clip of the state
  // before.
  Player().Stop();
  if (!state->clip) return true;
  Player().Add(state->clip);
  Player().Play(state->clip->name);
  return true;
}

float StateAnimator::NormalizedTime() const {
  const State* state = Find(current);
  // Whatever has no running clip counts as ended, so a state without a clip goes on to its `next`
  // in the following OnFrame. The test of the length also keeps the division below from dividing
  // by zero.
  if (!state || !state->clip || !Player().IsPlaying(state->clip->name) || state->clip->length <= 0) return 1;
  return Player().time / state->clip->length;
}

void StateAnimator::SetTrigger(std::string_view name) {
  // The first trigger that fits wins, so their order matters. Returning at once keeps a later one
  // of the same name from firing from the new state.
  for (const Trigger& trigger : triggers)
    if (trigger.name == name && (trigger.from.empty() || trigger.from == current)) {
      Play(trigger.to);
      return;
    }
}

const StateAnimator::State* StateAnimator::Find(std::string_view name) const {
  for (const State& state : states)
    if (state.name == name) return &state;
  return nullptr;
}

// Adds a player to the object when it has none, even when only NormalizedTime asks.
ClipPlayer& StateAnimator::Player() const { return *object->GetOrAdd<ClipPlayer>(); }
