#pragma once

#include "board/blockers/CountedPieces.h"
#include "board/blockers/DamagedBeside.h"
#include "board/blockers/LayeredBlocker.h"
#include "board/blockers/TwoByTwo.h"

// Nine cups piled up on a stand. Each chip that is matched beside them knocks one off.
class Cup final : public LayeredBlocker,
                  public TwoByTwo,
                  public CountedPieces,
                  public DamagedBeside,
                  public IAntiGravity {
 public:
  void OnSetupByContentInfo(Slot* slot, SlotContent& info) override;
  void OnChangeLayer(int newLayer) override;
  Routine<> Destroying() override;
  bool CanChangeLayer() const override { return true; }
  bool CountAsASlot() const override { return false; }
  int Pieces() const override { return layer; }

 private:
  HowOften DamagedHowOften() const override { return HowOften::Always; }
  bool IsLayerShown(int, int) const override { return true; }
};
