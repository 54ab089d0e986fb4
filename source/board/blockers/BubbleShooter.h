/*
 * Declares the overrides that make a ShootingGenerator shoot bubbles: Needed and CanLandIn answer
 * how many and where, Land places one, and ShowShot and ShowEnd make it visible.
 */
#pragma once

#include "board/blockers/ShootingGenerator.h"

// Blows bubbles over chips all over the board.
class BubbleShooter final : public ShootingGenerator {
 public:
  void OnSetupByContentInfo(Slot* slot, SlotContent& info) override;

 protected:
  ISlotContent* Collectable() const override;
  int Needed() const override;
  bool CanLandIn(const Slot& cell) const override;
  void Land(Slot& cell, ItemColor color) override;
  void ShowShot() override;
  void ShowEnd() override;
  HowOften DamagedHowOften() const override { return HowOften::OnceAMatch; }
};
