/*
 * Ties the gravity of its slot to its layers: a change that leaves some turns it off, zero turns
 * it on.
 */
#include "board/blockers/PaintBucket.h"

#include "board/Slot.h"
#include "engine/Classes.h"

template struct Registered<PaintBucket>;

void PaintBucket::OnChangeLayer(int newLayer) {
  LayeredBlocker::OnChangeLayer(newLayer);
  slot->gravity = newLayer == 0;
}

// What replaces it has to fall.
void PaintBucket::OnKill() {
  LayeredBlocker::OnKill();
  // Skipped when the bucket is in no slot.
  if (slot) slot->gravity = true;
}
