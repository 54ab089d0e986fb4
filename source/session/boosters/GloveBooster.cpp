/*
 * Marks the slots that can be tapped, then swings the hammer clip on the chosen one and hits it.
 */
#include "session/boosters/GloveBooster.h"

#include "board/Slot.h"
#include "engine/Classes.h"
#include "engine/ClipPlayer.h"
#include "engine/Fields.h"
#include "shell/AudioManager.h"

template struct Registered<GloveBooster>;

void GloveBooster::Describe(Fields& f) {
  TapBooster::Describe(f);
  f("hammerAnim", hammerAnim);
}

void GloveBooster::ShowTargets(bool shown) {
  if (shown) hammerAnim->object->SetActive(false);
  for (Slot* target : *Slot::allActive) shown ? target->Highlight() : target->Unlight();
}

Routine<> GloveBooster::Work() {
  constexpr float swing = 0.91f;
  ShowTool(hammerAnim, slot->object->Position());
  // The clip starts with ShowTool, so sound and hit wait 0.91 seconds into the swing.
  co_await Seconds(swing);
  AudioManager::PlayEffect("Hammer");
  slot->HitAndScore();
  co_await PutAway(hammerAnim);
}
