/*
 * Takes a region down as a wave. Destroying removes this piece and starts Follow on those beside
 * it, which wait a frame and then hit their own slots; a piece destroyed by that passes the wave
 * on.
 */
#include "board/blockers/Wallpaper.h"

#include "board/SessionInfo.h"
#include "board/Slot.h"
#include "engine/Classes.h"
#include "session/rules/LevelRule.h"

template struct Registered<Wallpaper>;

Routine<> Wallpaper::Destroying() {
  Leave();
  for (const Ref<Slot>& near : slot->nearSlot)
    if (UnitedBlocker* piece = InRegion(near)) piece->StartRoutine(piece->As<Wallpaper>()->Follow());
  co_return;
}

// What lies over it takes the hit, and the rest stays.
Routine<> Wallpaper::Follow() {
  co_await NextFrame();
  if (destroying) co_return;  // from another side
  auto* layered = slot->GetCurrentContent()->As<ILayered>();
  // Under something without layers the piece isn't hit, and the wave doesn't go on from here.
  if (!layered) co_return;
  layered->layer = 0;
  layerDecreasedDate = SessionInfo::current->rule->moveDate;
  slot->HitAndScore();
  SessionInfo::current->rule->SetMode(PlayingMode::Gravity, false);
}
