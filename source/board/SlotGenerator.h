#pragma once

#include <deque>

#include "board/ISlotModifier.h"
#include "board/levels/GeneratedChips.h"

// Refills the board: makes a new chip above its slot whenever that is empty. A mask on it hides chips
// until they come out from behind the frame.
class SlotGenerator final : public ISlotModifier, public IDefaultSlotContent, public INeedToBeSetup {
 public:
  void Describe(Fields& f) override;
  void Serialize(XmlElement element) const override;
  void Deserialize(XmlElement element, SlotContent& setting) override;

  bool CanBeSetInNewSlot(const LevelDesign& design, const SlotSettings& slot) const override;
  void OnSetupByContentInfo(Slot* slot, SlotContent& info) override;

  // The template of the plain chip that it makes.
  static IChip* MainChip() { return GeneratedChips::Get().mainChip; }
  // Colours of the next plain chips.
  std::deque<ItemColor> charge;
  float delay = 0;  // seconds between two tries; at least a frame

 private:
  Routine<> Refill();
  bool CanRefill() const;
  Vector2 PlaceOfNextChip() const;
  void MakeChip();
};
