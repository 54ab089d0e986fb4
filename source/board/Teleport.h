#pragma once

#include "board/ISlotModifier.h"
#include "foundation/kit/int2.h"

// Brings chips from its slot to another one.
class Teleport final : public ISlotModifier, public INeedToBeSetup {
 public:
  void Describe(Fields& f) override;
  void OnFrame() override;
  void Serialize(XmlElement element) const override;
  void Deserialize(XmlElement element, SlotContent& setting) override;

  // Removes itself when the level names no slot to go to.
  void OnSetupByContentInfo(Slot* slot, SlotContent& info) override;
  void TeleportChip(IChip* chip, Slot* to);
  // It can bring on the chip in its slot, or has just brought one and what lies above is yet to follow.
  bool IsBusy() const;

  Ref<SceneObject> enter;
  Ref<SceneObject> exit;
  Ref<Slot> target;
  int2 target_postion;
  float delay = 0.15f;

 private:
  static constexpr int colors = 4;
  bool CanBring() const;
  bool IsResting() const;
  void ShowPair();

  double lastTime = -10;
};
