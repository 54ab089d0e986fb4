/*
 * Keeps the layer objects in step with the number of hits that are left. Setup removes surplus
 * objects without a burst and then shows the rest. Each later change goes through OnChangeLayer,
 * which answers with sound and cue before ShowLayers bursts what is lost and shows what remains.
 * Derived kinds alter the picture through IsLayerShown and LoseLayer.
 */
#include "board/blockers/LayeredBlocker.h"

#include <algorithm>

#include "board/effects/IEffect.h"
#include "board/levels/SlotSettings.h"
#include "engine/Fields.h"
#include "shell/AudioAssistant.h"

void LayeredBlocker::Describe(Fields& f) {
  IChip::Describe(f);
  f("layerObjects", layerObjects)("layerEffect", layerEffect)("startLayer", startLayer);
  f("layerSound", layerSound)("lastLayerSound", lastLayerSound);
}

void LayeredBlocker::Serialize(XmlElement element) const { element.Set("layer", layer); }

void LayeredBlocker::Deserialize(XmlElement element, SlotContent& setting) {
  setting["layer"].SetInt(element.Get<int>("layer"));
}

// --- Its start

void LayeredBlocker::OnSetupByContentInfo(Slot*, SlotContent& info) {
  SetUpLayers(startLayer ? startLayer : info["layer"].Int());
}

void LayeredBlocker::SetUpLayers(int start) {
  layer = start;
  // A template with 6 objects and a start of 4 drops two from the back. The max makes a negative
  // start count as zero, so the loop ends when the list is empty.
  while (std::ssize(layerObjects) > std::max(layer, 0)) {
    layerObjects.back()->Destroy();
    layerObjects.pop_back();
  }
  ShowLayers(layer);
}

// --- Hits

void LayeredBlocker::OnChangeLayer(int newLayer) {
  AnswerHit(newLayer);
  ShowLayers(newLayer);
}

void LayeredBlocker::AnswerHit(int left) {
  // Without a lastLayerSound the last layer sounds like the others.
  const std::string& effect = left == 0 && !lastLayerSound.empty() ? lastLayerSound : layerSound;
  if (!effect.empty()) AudioAssistant::Shot(effect);
  PlayCue("LayerDown");
}

Routine<> LayeredBlocker::Destroying() {
  // A virtual call, so a kind that overrides OnChangeLayer also gets to handle the end, with 0.
  OnChangeLayer(0);
  co_return;
}

void LayeredBlocker::ShowLayers(int left) {
  for (int i = static_cast<int>(layerObjects.size()) - 1; i >= 0; --i) {
    Ref<SceneObject>& part = layerObjects[static_cast<std::size_t>(i)];
    // Lost parts stay in the list as null, so that the index still tells the layer. Of three parts
    // with one left, 2 and 1 burst unless already gone, and 0 is shown.
    if (!part) continue;
    if (i < left)
      part->SetActive(IsLayerShown(i, left));
    else
      LoseLayer(part);
  }
}

void LayeredBlocker::LoseLayer(Ref<SceneObject>& part) {
  EmitEffect(layerEffect, *part, ItemColor::Unknown);
  part->Destroy();
  part = nullptr;
}
