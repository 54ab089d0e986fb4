/*
 * A piece's first layer change marks it broken and lifts its layer out of reach of further hits,
 * so it stays on the board. When no piece of the region is whole any more, CheckGraph sets them
 * all to layer 1 and hits them.
 */
#include "board/blockers/WoodConveyor.h"

#include "board/SessionInfo.h"
#include "board/Slot.h"
#include "engine/Classes.h"

template struct Registered<WoodConveyor>;

void WoodConveyor::OnChangeLayer(int newLayer) {
  constexpr int moreThanAnyoneHits = 99999999;
  const bool breaks = !std::exchange(isBroken, true);
  if (breaks || newLayer == 0) LayeredBlocker::OnChangeLayer(newLayer);
  if (breaks) {
    layer = moreThanAnyoneHits;
    AnnouncePieces();
  }
  // Leave comes through here too, with 0, and a piece on its way out must not start the check
  // again.
  if (!destroying) CheckGraph();
}

Routine<> WoodConveyor::Destroying() {
  Leave();
  co_return;
}

void WoodConveyor::CheckGraph() {
  const std::vector<UnitedBlocker*> pieces = Region();
  const auto isWhole = [](UnitedBlocker* piece) { return piece->As<WoodConveyor>()->Pieces() > 0; };
  if (std::any_of(pieces.begin(), pieces.end(), isWhole)) return;
  for (UnitedBlocker* piece : pieces) {
    piece->layer = 1;
    piece->layerDecreasedDate = SessionInfo::current->MatchDate();
    piece->slot->HitAndScore();
  }
}
