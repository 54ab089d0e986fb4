/*
 * Plays the saw at the height of the tapped slot and, after a second, hits the slots of that row
 * one by one.
 */
#include "session/boosters/SawBooster.h"

#include <algorithm>

#include "board/Slot.h"
#include "engine/Classes.h"
#include "engine/ClipPlayer.h"
#include "engine/Fields.h"
#include "shell/AudioManager.h"

template struct Registered<SawBooster>;

void SawBooster::Describe(Fields& f) {
  TapBooster::Describe(f);
  f("sawAnim", sawAnim);
}

Routine<> SawBooster::Work() {
  ShowTool(sawAnim, {0, slot->object->Position().y});
  AudioManager::PlayEffect("saw");
  co_await Seconds(1);
  Slots row = SlotsWhere([y = slot->y()](const Slot& hit) { return hit.y() == y; });
  // SlotsWhere keeps the board's order, so the cut from left to right needs its own sort by x.
  std::ranges::sort(row, {}, [](const Ref<Slot>& hit) { return hit->x(); });
  for (const Ref<Slot>& hit : row) {
    hit->HitAndScore();
    co_await Seconds(0.02f);
  }
  co_await PutAway(sawAnim);
}
