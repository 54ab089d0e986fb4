#pragma once

#include "board/blockers/DamagedBeside.h"
#include "board/blockers/OneHitBlocker.h"

// Base of the blockers that only a match of their own colour breaks, besides direct hits.
class ColoredBlocker : public OneHitBlocker, public IColored, public INeedToBeSetup, public DamagedBeside {
 public:
  void Serialize(XmlElement element) const override;
  void Deserialize(XmlElement element, SlotContent& setting) override;
  void OnSetupByContentInfo(Slot* slot, SlotContent& info) override;
  void OnSetup(Slot* slot) override;

 protected:
  bool IsDamagedBy(ISlotContent& matched) const override;
};
