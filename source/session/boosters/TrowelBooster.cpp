/*
 * Shows the scraper over the tapped column and hits its slots 1.5 seconds later.
 */
#include "session/boosters/TrowelBooster.h"

#include "board/Slot.h"
#include "engine/Classes.h"
#include "engine/ClipPlayer.h"
#include "engine/Fields.h"
#include "shell/AudioManager.h"

template struct Registered<TrowelBooster>;

void TrowelBooster::Describe(Fields& f) {
  TapBooster::Describe(f);
  f("trowelAnim", trowelAnim);
}

Routine<> TrowelBooster::Work() {
  ShowTool(trowelAnim, {slot->object->Position().x, 0});
  co_await Seconds(0.5f);
  AudioManager::PlayEffect("scraper");
  co_await Seconds(1);
  // No wait between the hits, unlike the saw: the column goes in one step.
  for (const Ref<Slot>& hit : SlotsWhere([x = slot->x()](const Slot& one) { return one.x() == x; })) hit->HitAndScore();
  co_await PutAway(trowelAnim);
}
