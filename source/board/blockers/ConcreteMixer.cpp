/*
 * Plays the hit, lets the base class carry it out, and destroys all mixers together once the goal
 * asks for no more.
 */
#include "board/blockers/ConcreteMixer.h"

#include "board/SessionInfo.h"
#include "board/goals/HitCollectionGoal.h"
#include "engine/Classes.h"

template struct Registered<ConcreteMixer>;

// The goal counts within the hit, so it is asked after that.
int ConcreteMixer::Hit(HitReason reason) {
  if (sound) sound->Play("Flashing");
  if (animator) animator->Play("MixerShoot");
  const int score = IChip::Hit(reason);
  if (GetTargetCount() <= 0) DestroyAll();
  return score;
}

int ConcreteMixer::GetTargetCount() {
  // Stays 0 when no goal collects from mixers, so CanDestroy is then true and the first hit breaks
  // them all. If several goals match, the last one counts.
  int left = 0;
  for (ILevelGoal* goal : SessionInfo::current->goals)
    if (auto* hits = goal->As<HitCollectionGoal>(); hits && hits->target && hits->target->As<ConcreteMixer>())
      left = hits->GetCurrentTargetLeft();
  return left;
}

void ConcreteMixer::DestroyAll() {
  // The mixer that was hit is in this list too, so Hit doesn't destroy it separately.
  for (ConcreteMixer* mixer : GetAll<ConcreteMixer>()) mixer->StartRoutine(mixer->_Destroying(false));
}

Routine<> ConcreteMixer::Destroying() {
  PlayCue("Destroying");
  co_return;
}
