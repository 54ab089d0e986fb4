#include "board/effects/AnimationEffect.h"

#include "engine/Classes.h"

static const Registered<AnimationEffect> registered;

bool AnimationEffect::IsComplete() { return !animator || !animator->IsPlaying(); }

void AnimationEffect::Launch() {
  if (!animator) Initialize();
  if (animator) animator->Play(clipName);
}
