/*
 * Lets a star grow and spin at its source, then fly to its target and destroy itself. Play sets
 * the place and a scale of zero before the routine starts, so the star isn't seen at full size
 * first.
 */
#include "vaza/home/EarnStarAnim.h"

#include "engine/Classes.h"
#include "engine/ClipPlayer.h"
#include "engine/SceneObject.h"
#include "engine/Tween.h"
#include "shell/AudioManager.h"

template struct Registered<EarnStarAnim>;

void EarnStarAnim::Play(Vector2 source, Vector2 target, bool withBonus) {
  object->SetPosition(source);
  object->SetLocalScale(0);
  StartRoutine(PlayAnim(target, withBonus));
}

Routine<> EarnStarAnim::PlayAnim(Vector2 target, bool withBonus) {
  AudioManager::PlayEffect("generate_star");
  // Not awaited, so the spin runs together with the growth, which takes equally long.
  TweenRotation(object, 360, 0.8f).Ease(Ease::InExpo);
  co_await TweenScale(object, 1, 0.8f).Ease(Ease::InExpo);
  co_await Seconds(0.25f);

  AudioManager::PlayEffect("tween_star");
  if (withBonus) object->Get<ClipPlayer>()->Play("EarnBonusStar");
  constexpr float speed = 25;  // world units a second
  // The time follows from the distance, which keeps the speed the same: 50 units take 2 seconds.
  co_await TweenWorldPosition(object, target, Distance(object->Position(), target) / speed).Ease(Ease::Linear);
  co_await Seconds(0.05f);
  object->Destroy();
}
