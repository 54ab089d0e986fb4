#pragma once

#include "board/NodeBomb.h"

// The battery of the tap rule: it strikes plain chips of its own colour only.
class NodeGrayBomb final : public NodeBomb, public IColored, public INeedToBeSetup {
 public:
  void Serialize(XmlElement element) const override;
  void Deserialize(XmlElement element, SlotContent& setting) override;
  std::vector<Slot*> GetTargets(IChip* secondChip) override;
  void OnSetupByContentInfo(Slot* slot, SlotContent& info) override;
  void OnSetup(Slot* slot) override;
};
