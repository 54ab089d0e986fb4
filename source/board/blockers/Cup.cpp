/*
 * Announces the number of pieces at setup and after each layer change, and makes the cups that are
 * left tremble.
 */
#include "board/blockers/Cup.h"

#include "engine/Classes.h"
#include "engine/ClipPlayer.h"
#include "engine/Random.h"

template struct Registered<Cup>;

void Cup::OnSetupByContentInfo(Slot* at, SlotContent& info) {
  LayeredBlocker::OnSetupByContentInfo(at, info);
  AnnouncePieces();
}

void Cup::OnChangeLayer(int newLayer) {
  layer = newLayer;
  LayeredBlocker::OnChangeLayer(newLayer);
  // Empty references are skipped. The upper bound of Range is exclusive, so the clip is one of
  // "CupTremble1" to "CupTremble3".
  for (const Ref<SceneObject>& cup : layerObjects)
    if (cup) cup->Get<ClipPlayer>()->Play("CupTremble" + std::to_string(Random::Range(1, 4)));
  AnnouncePieces();
}

Routine<> Cup::Destroying() {
  // Going through the layer change sends out one last announcement as the stack goes.
  OnChangeLayer(0);
  PlayCue("Destroying");
  co_return;
}
