/*
 * Shows the loss of layers by moving the nut up, and mirrors the flying cap at random.
 */
#include "board/blockers/BoltNut.h"

#include "board/effects/IEffect.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Random.h"
#include "engine/Tween.h"

template struct Registered<BoltNut>;

void BoltNut::Describe(Fields& f) {
  LayeredBlocker::Describe(f);
  f("boltNut", boltNut);
}

void BoltNut::OnChangeLayer(int newLayer) {
  LayeredBlocker::OnChangeLayer(newLayer);
  constexpr float step = 0.125f, jumpDuration = 0.2f;
  // The height is measured from the first layer and not from the last step: going from 3 layers to
  // 1 gives 0.125 * 2 = 0.25, even if a hit takes two at once.
  if (newLayer > 0)
    TweenY(boltNut, step * static_cast<float>(startLayer - newLayer), jumpDuration).Ease(Ease::Linear);
  else
    EmitEffect(layerEffect, *object, ItemColor::Unknown);
}

// It flies to either side.
void BoltNut::OnCreateDestroyingEffect(IEffect* cap) {
  cap->object->SetLocalScale({Random::Range(0, 2) == 0 ? -1.f : 1.f, 1});
}
