#pragma once

#include "board/blockers/DamagedBeside.h"
#include "board/blockers/LayeredBlocker.h"

// Base of the blockers that close again when the player doesn't finish them off. So their lost layers
// are only hidden.
class ClosingBlocker : public LayeredBlocker, public DamagedBeside {
 public:
  void OnChangeLayer(int newLayer) override;
  void AfterMove();

 protected:
  bool IsDamagedBy(ISlotContent& matched) const override;
  void LoseLayer(Ref<SceneObject>& part) override;
  // Asked after each move while it is open.
  virtual bool IsTimeToClose() = 0;
  virtual void Close();

 private:
  bool changeLayer = false;  // it is open
};
