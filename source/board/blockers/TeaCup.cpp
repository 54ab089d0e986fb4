#include "board/blockers/TeaCup.h"

#include "board/Slot.h"
#include "engine/Classes.h"

template struct Registered<TeaCup>;

void TeaCup::OnSetupByContentInfo(Slot* at, SlotContent& info) {
  LayeredBlocker::OnSetupByContentInfo(at, info);
  at->gravity = false;
}

void TeaCup::OnChangeLayer(int newLayer) {
  LayeredBlocker::OnChangeLayer(newLayer);
  slot->gravity = true;
}

// What replaces it in its box has to fall.
void TeaCup::OnKill() {
  LayeredBlocker::OnKill();
  if (slot) slot->gravity = true;
}
