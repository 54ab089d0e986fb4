/*
 * Adds a stored and repaintable colour to NodeBomb, which looks at its own colour first when it
 * chooses what to strike.
 */
#pragma once

#include "board/bombs/NodeBomb.h"

// The colour bomb of the swap rule.
class ColoredNodeBomb : public NodeBomb, public IColored, public INeedToBeSetup {
 public:
  void Serialize(XmlElement element) const override;
  void Deserialize(XmlElement element, SlotContent& setting) override;
  void OnSetupByContentInfo(Slot* slot, SlotContent& info) override;
  void OnSetup(Slot* slot) override;
};
