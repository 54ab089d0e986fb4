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

  Ref<SceneObject> enter;
  Ref<SceneObject> exit;
  Ref<Slot> target;
  int2 target_postion;
  float delay = 0.15f;

 private:
  static constexpr int colors = 4;
  void ShowPair();

  double lastTime = -10;
};
