/*
 * Notes in changeLayer that a layer has changed, and brings all layers back in a later AfterMove
 * when the derived class says it is time.
 */
#include "board/blockers/ClosingBlocker.h"

void ClosingBlocker::OnChangeLayer(int newLayer) {
  LayeredBlocker::OnChangeLayer(newLayer);
  changeLayer = true;
}

void ClosingBlocker::AfterMove() {
  // The flag is tested first because IsTimeToClose may count its calls, as that of CuckooClock
  // does, and must not count while closed.
  if (changeLayer && IsTimeToClose()) Close();
}

void ClosingBlocker::Close() {
  changeLayer = false;
  SetUpLayers(startLayer);
}

bool ClosingBlocker::IsDamagedBy(ISlotContent& matched) const { return matched.As<IChip>() && !matched.As<IBomb>(); }

void ClosingBlocker::LoseLayer(Ref<SceneObject>& part) {
  EmitEffect(layerEffect, *part, ItemColor::Unknown);
  part->SetActive(false);
}
