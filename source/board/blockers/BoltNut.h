#pragma once

#include "board/blockers/DamagedBeside.h"
#include "board/blockers/LayeredBlocker.h"

// A nut that climbs its bolt with each hit. The last one blows off the cap.
class BoltNut final : public LayeredBlocker, public DamagedBeside, public IAntiGravity {
 public:
  void Describe(Fields& f) override;
  void OnChangeLayer(int newLayer) override;
  void OnCreateDestroyingEffect(IEffect* cap) override;

  Ref<SceneObject> boltNut;
};
