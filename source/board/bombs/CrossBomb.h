#pragma once

#include "board/IChip.h"
#include "board/bombs/Blast.h"

// A coloured bomb whose rays run through whole rows and columns.
class CrossBomb final : public IChip, public IColored, public IBomb, public INeedToBeSetup, public BlastLines {
 public:
  void Describe(Fields& f) override;
  void OnCreateDestroyingEffect(IEffect* effect) override;
  void Serialize(XmlElement element) const override;
  void Deserialize(XmlElement element, SlotContent& setting) override;

  void Explode() override;
  Routine<> Destroying() override;
  int DestroyReward() const override { return 3; }
  void OnSetupByContentInfo(Slot* slot, SlotContent& info) override;
  void OnSetup(Slot* slot) override;

  // Its clip may hold the rays back.
  bool animating = false;
};
