/*
 * Counts as complete when its clip no longer plays, or when there is no animator.
 */
#include "board/effects/AnimationEffect.h"

#include "engine/Classes.h"

template struct Registered<AnimationEffect>;

bool AnimationEffect::IsComplete() { return !animator || !animator->IsPlaying(); }

void AnimationEffect::Launch() {
  if (!animator) Initialize();
  if (animator) animator->Play(clipName);
}
