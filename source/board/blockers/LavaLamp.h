#pragma once

#include "board/blockers/CountedPieces.h"
#include "board/blockers/DamagedBeside.h"
#include "board/blockers/LayeredBlocker.h"
#include "board/blockers/TwoByTwo.h"

// A stand with up to six lamps. A match beside it breaks one of its colour.
class LavaLamp final : public LayeredBlocker,
                       public TwoByTwo,
                       public CountedPieces,
                       public DamagedBeside,
                       public IAntiGravity,
                       public IColored {
 public:
  void Serialize(XmlElement element) const override;
  void Deserialize(XmlElement element, SlotContent& setting) override;
  void OnSetupByContentInfo(Slot* slot, SlotContent& info) override;
  void OnChangeLayer(int newLayer) override;
  Routine<> Destroying() override;
  bool CanChangeLayer() const override { return true; }
  bool CountAsASlot() const override { return true; }
  int Pieces() const override { return static_cast<int>(lampColors.size()); }

 private:
  bool IsLayerShown(int, int) const override { return true; }
  HowOften DamagedHowOften() const override { return HowOften::Always; }
  bool IsDamagedBy(ISlotContent& matched) const override;
  void OnMatchBeside(Slot& cell, ISlotContent& matched) override;

  void SetLampPosition();
  void SetupLampColor();
  Routine<> PlayIdleAnimation();
  std::size_t ChooseLamp() const;

  std::vector<ItemColor> lampColors;    // of those that are left, in the order of layerObjects
  std::size_t indexOfLayerObjects = 0;  // the lamp that breaks next
};
