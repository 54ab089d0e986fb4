#pragma once

#include "board/IChip.h"

// The ordinary coloured chip. Groups of one colour make a match.
class SimpleChip : public IChip,
                   public IColored,
                   public IDestroyable,
                   public IDefaultSlotContent,
                   public INeedToBeSetup,
                   public IShuffled,
                   public IMatchable {
 public:
  void Describe(Fields& f) override;
  void Serialize(XmlElement element) const override;
  void Deserialize(XmlElement element, SlotContent& setting) override;

  Routine<> Destroying() override;
  int DestroyReward() const override { return 1; }
  bool CanBeSetInNewSlot(const LevelDesign&, const SlotSettings&) const override { return true; }
  void OnSetupByContentInfo(Slot* slot, SlotContent& info) override;
  void OnSetup(Slot* slot) override;
  bool CanMatch(ISlotContent* content) override;

  // One of the session's colours by their weights. A colour that was asked for stays, unless the
  // player is being helped.
  static ItemColor RandomColorValue(ItemColor customColor);
  // The answer to a tap on a group that is too small.
  void PlayCantMatchAnim();
};
