/*
 * Declares a generator whose overrides plug into ShootingGenerator. The base class runs the whole
 * shot and asks the protected hooks what to throw, how many are wanted, where one may land and
 * what is seen meanwhile.
 */
#pragma once

#include "board/blockers/ShootingGenerator.h"

// Throws gift boxes among the chips, plain ones or such that open by their colour.
class SantaClausBag final : public ShootingGenerator, public IMultiColored {
 public:
  void Serialize(XmlElement element) const override;
  void Deserialize(XmlElement element, SlotContent& setting) override;
  void OnSetupByContentInfo(Slot* slot, SlotContent& info) override;

 protected:
  ISlotContent* Collectable() const override;
  int Needed() const override;
  bool CanLandIn(const Slot& cell) const override;
  ISlotContent* Hold(Slot& cell) override;
  void Land(Slot& cell, ItemColor color) override;
  ItemColor ColorOfShot() const override;
  void ShowShot() override;
  void ShowEnd() override;
  // Matches beside the bag give one shot in a move, however many there are. Direct hits are not
  // held back by this, but they use up the shot that a later match in that move would give.
  HowOften DamagedHowOften() const override { return HowOften::OnceAMove; }
  Event<ISlotContent*>& HeardFrom() const override;
};
