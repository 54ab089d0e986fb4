#pragma once

#include "board/IChip.h"
#include "board/blockers/DamagedBeside.h"

// Each hit shoots a lump of concrete at the goal. When that has enough, all mixers go together.
class ConcreteMixer final : public IChip,
                            public IDestroyable,
                            public IHitCollectDestroyable,
                            public DamagedBeside,
                            public IAntiGravity,
                            public IUnited {
 public:
  int Hit(HitReason reason) override;
  bool CanCollect() const override { return GetTargetCount() > 0; }
  bool CanDestroy() const override { return !CanCollect(); }
  Routine<> Destroying() override;
  int DestroyReward() const override { return 3; }

 private:
  HowOften DamagedHowOften() const override { return HowOften::OnceAMatch; }
  // What the level still asks for.
  static int GetTargetCount();
  static void DestroyAll();
};
