#pragma once

#include "board/blockers/DamagedBeside.h"
#include "board/blockers/OneHitBlocker.h"

// A present on the way. New ones come as long as the goal wants more.
class GiftBox final : public OneHitBlocker,
                      public DamagedBeside,
                      public IGeneratedWithProbability,
                      public IGeneratedWithCondition {
 public:
  bool GenerationCondition() const override;
};
