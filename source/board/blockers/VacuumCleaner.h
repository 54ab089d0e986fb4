#pragma once

#include "board/IChip.h"

class Canvas;
class Image;
class ParticleSystem;

// Sucks in every chip of its colour that goes anywhere on the board. Full, it shoots off and sweeps all
// in front of it: whole stacks of layers, and what lies below blocks too.
class VacuumCleaner final : public IChip,
                            public IColored,
                            public INeedToFilled,
                            public IMultiSlot,
                            public IDirection,
                            public INonClickable,
                            public INeedToBeSetup,
                            public IDestroyable,
                            public IAntiGravity {
 public:
  void Describe(Fields& f) override;
  void Serialize(XmlElement element) const override;
  void Deserialize(XmlElement element, SlotContent& setting) override;
  void OnSetupByContentInfo(Slot* slot, SlotContent& info) override;
  void OnSetup(Slot* slot) override;

  // Its own cell and the one that it faces.
  std::vector<Slot*> GetFilledSlot(Slot* anchor = nullptr) override;
  std::map<Side, int> GetFilledSide() override { return {{Facing(), 1}}; }
  bool CanChangeLayer() const override { return false; }
  bool CountAsASlot() const override { return true; }

  bool CanFill(ISlotContent* content) override;
  Routine<> Fill(Ref<ISlotContent> content) override;
  void SetCanvasSorting(SortingLayer layer, int order) override;

  bool CanDestroy() const override { return CurrentFill == MaxFill; }
  int DestroyReward() const override { return 1; }
  Routine<> Destroying() override;

  Ref<Canvas> fillCanvas;
  Ref<Image> fillBarImage;
  Ref<ParticleSystem> explosion;  // blows before it starts

 private:
  Side Facing() const;
  void SetDirection(::Direction newDirection);
  Routine<> Swallow(Ref<ISlotContent> content);
  void Sweep();

  int onTheirWay = 0;  // chips that it took and that haven't arrived
};
