/*
 * Runs a mix from its sound and effect through Destroying to its own end, holding gravity locked
 * in between.
 */
#include "board/bombs/IChipMix.h"

#include "board/ISlotContent.h"
#include "board/effects/IEffect.h"
#include "engine/Fields.h"
#include "foundation/kit/Content.h"

void IChipMix::Describe(Fields& f) { f("mixEffect", mixEffect); }

void IChipMix::Initialize() {
  animator = object->Get<ContentAnimator>();
  sound = object->Get<ContentSound>();
}

Routine<> IChipMix::Process() {
  if (sound) sound->Play("OnAwake");
  ISlotContent::gravityLockers->Add(this);
  if (mixEffect) {
    IEffect* effect = Content::Emit(mixEffect);
    effect->object->SetPosition(object->Position());
    // The subclass adapts the effect after it is placed and before it starts, so rays and colours
    // are there from the beginning.
    OnCreateDestroyingEffect(effect);
    effect->Play();
  }
  co_await StartRoutine(Destroying());  // by itself: should it fail, the level still goes on
  ISlotContent::gravityLockers->Remove(this);
  Kill();
}
