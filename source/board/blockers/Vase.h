#pragma once

#include "board/blockers/DamagedBeside.h"
#include "board/blockers/LayeredBlocker.h"

// White until a match beside it gives it its colour. Only that colour then breaks it.
class Vase final : public LayeredBlocker, public IColored, public DamagedBeside {
 public:
  void Initialize() override;
  void OnSetupByContentInfo(Slot* slot, SlotContent& info) override;
  void OnChangeLayer(int newLayer) override;

 private:
  bool IsWhite() const { return layer >= 2; }
  void OnContentDestroyed(ISlotContent* content) override;
  bool IsDamagedBy(ISlotContent& matched) const override;
  void OnMatchBeside(Slot& cell, ISlotContent& matched) override;
  Routine<> TakeColor(int newLayer, ItemColor newColor);

  ItemColor getHitBy = ItemColor::Unknown;  // what it turns to with the next hit
};
