#pragma once

#include "board/blockers/DamagedBeside.h"
#include "board/blockers/LayeredBlocker.h"

// Two quick hits: the first one switches it on.
class LightBulb final : public LayeredBlocker,
                        public DamagedBeside,
                        public IGeneratedWithProbability,
                        public IGeneratedWithCondition {
 public:
  // New ones come during play, so it is ready from the start.
  void Initialize() override;
  void OnSetupByContentInfo(Slot*, SlotContent&) override {}
  bool GenerationCondition() const override;
};
