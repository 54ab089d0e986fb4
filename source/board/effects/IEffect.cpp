/*
 * Starts an effect once and removes it when its subclass reports it complete. Launch comes before
 * the timer, since completion may depend on what Launch sets.
 */
#include "board/effects/IEffect.h"

#include "board/BoardContents.h"
#include "board/SetSpriteColor.h"
#include "board/effects/Trail.h"
#include "engine/Fields.h"

void IEffect::Describe(Fields& f) {
  f("killAfterLifetime", killAfterLifetime)("shouldWaitForAwakeAnim", shouldWaitForAwakeAnim);
}

void IEffect::Initialize() {
  sound = object->Get<ContentSound>();
  animator = object->Get<ContentAnimator>();
}

// Copies that an effect makes of its own parts start by themselves.
void IEffect::OnFirstFrame() { Play(); }

void IEffect::Play() {
  // OnFirstFrame calls this as well, so an effect that was started by hand comes here a second
  // time.
  if (isStarted) return;
  object->SetActive(true);
  if (auto* trail = object->Get<Trail>()) trail->Clear();
  isStarted = true;
  // Only an effect without a parent moves to the scene's folder; a part of another effect stays
  // with it.
  if (!object->Parent()) object->SetParent(*BoardContents::sceneFolder);
  Launch();
  if (killAfterLifetime) StartRoutine(KillTimer());
}

Routine<> IEffect::KillTimer() {
  co_await Until([this] { return IsComplete(); });
  Kill();
}

void IEffect::Repaint(ItemColor color) { SetSpriteColor::SetColorBelow(*object, color); }
