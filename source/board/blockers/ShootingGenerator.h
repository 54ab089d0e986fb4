#pragma once

#include <vector>

#include "board/IChip.h"
#include "board/blockers/DamagedBeside.h"

class CollectionEffect;

// Base of what shoots things onto the board that a goal asks for, with each hit and each match beside
// it, until there are enough. Nothing destroys it.
class ShootingGenerator : public IChip,
                          public IAntiGravity,
                          public INeedToBeSetup,
                          public IDirection,
                          public DamagedBeside {
 public:
  void Describe(Fields& f) override;
  void Initialize() override;
  void OnKill() override;
  void Serialize(XmlElement element) const override;
  void Deserialize(XmlElement element, SlotContent& setting) override;
  void OnSetupByContentInfo(Slot* slot, SlotContent& info) override;

  Ref<CollectionEffect> bubbleEffect;  // flies there; without one it is there at once

 protected:
  // --- What kinds say of themselves
  virtual ISlotContent* Collectable() const = 0;
  // How many of it the goal still asks for.
  virtual int Needed() const = 0;
  virtual bool CanLandIn(const Slot& cell) const = 0;
  // What keeps the place until the shot arrives, if anything has to. It may fall meanwhile.
  virtual ISlotContent* Hold(Slot& /*cell*/) { return nullptr; }
  virtual void Land(Slot& cell, ItemColor color) = 0;
  // What the shot shows and brings; Unknown for its own.
  virtual ItemColor ColorOfShot() const { return ItemColor::Unknown; }
  virtual void ShowShot() = 0;
  virtual void ShowEnd() = 0;

  void OnMatchBeside(Slot& cell, ISlotContent& matched) override;
  void Shoot();

 private:
  void OnHit(ISlotContent* content);
  Routine<> ShootOne();
  void Fly(Slot& cell);
  // All of this kind on the board.
  std::vector<ShootingGenerator*> Alike() const;
  bool IsAimedAt(const Slot& cell) const;

  bool disabled = false;
  std::vector<Ref<Slot>> targetedSlot;  // where its shots are on their way to
};
