#pragma once

#include <vector>

#include "board/IChip.h"
#include "board/bombs/Blast.h"

class SortingGroup;
class SpriteMask;
class SpriteRenderer;

// The rocket of the tap rule: rays like the coloured one, and a second form that flies the other way.
class CrossGrayBomb final : public IChip,
                            public IBomb,
                            public ILevelRuleExclusive,
                            public IRandomBomb,
                            public INeedToBeSetup,
                            public BlastLines {
 public:
  void Describe(Fields& f) override;
  void OnCreate() override;
  void OnFirstFrame() override;
  void OnCreateDestroyingEffect(IEffect* effect) override;
  void OnLand() override;
  void SetSorting() override;

  void Explode() override;
  Routine<> Destroying() override;
  int DestroyReward() const override { return 3; }
  bool IsCompatibleWith(const LevelRule* rule) const override;
  void OnSetupByContentInfo(Slot*, SlotContent&) override { SetSorting(); }
  void OnSetup(Slot*) override { SetSorting(); }

  Ref<IChip> randomizeChip;  // template of the other form
  Ref<SpriteRenderer> startSorting;
  Ref<SpriteMask> maskSpriteAnim;
  Ref<SpriteRenderer> lowSorting;
  Ref<SortingGroup> midAnimSortingGroup;
  std::vector<Ref<SpriteRenderer>> topSorting;
  std::vector<Ref<SceneObject>> additionalObjects;  // hidden when it goes off
  bool animating = false;

 private:
  Routine<> SetIdleAnim();
};
