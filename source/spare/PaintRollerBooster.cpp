/*
 * Shows the tool at the height of the tapped slot, hits that row and the ones next to it in a
 * sweep, and puts the tool away.
 */
#include "spare/PaintRollerBooster.h"

#include <algorithm>
#include <cstdlib>

#include "board/Slot.h"
#include "engine/Classes.h"
#include "engine/ClipPlayer.h"
#include "engine/Fields.h"

template struct Registered<PaintRollerBooster>;

void PaintRollerBooster::Describe(Fields& f) {
  TapBooster::Describe(f);
  f("sawAnim", sawAnim);
}

Routine<> PaintRollerBooster::Work() {
  ShowTool(sawAnim, {0, slot->object->Position().y});
  co_await Seconds(1);
  // Takes slots at most one row away; at the edge of the board there are simply fewer.
  Slots rows = SlotsWhere([y = slot->y()](const Slot& hit) { return std::abs(hit.y() - y) <= 1; });
  // Sorting by x makes the hits run column by column instead of row by row.
  std::ranges::stable_sort(rows, {}, [](const Ref<Slot>& hit) { return hit->x(); });
  for (std::size_t before = 0; before < rows.size(); ++before) {
    rows[before]->HitAndScore();
    // A short pause after every third index lets the hits follow one another visibly.
    if (before > 0 && before % 3 == 0) co_await Seconds(0.02f);
  }
  co_await PutAway(sawAnim);
}
