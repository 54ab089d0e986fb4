/*
 * Binds touching pieces of equal content into a region at set-up and later finds them again by
 * that mark. The mark is a cell position and is kept as a plain value, so it still holds when the
 * piece that stood there has gone.
 */
#include "board/blockers/UnitedBlocker.h"

#include "board/Slot.h"

void UnitedBlocker::Describe(Fields& f) {
  LayeredBlocker::Describe(f);
  SharedFloor::Describe(f);
}

// --- Regions

// Covered pieces and those below a deep level's window belong to theirs too.
void UnitedBlocker::OnSetupByContentInfo(Slot* at, SlotContent& info) {
  LayeredBlocker::OnSetupByContentInfo(at, info);
  if (!region) FindRegion();
  Rebuild();
}

void UnitedBlocker::OnSetup(Slot*) {
  SetUpLayers(startLayer);
  region = slot->position;
  Rebuild();
}

void UnitedBlocker::FindRegion() {
  region = slot->position;
  std::vector<UnitedBlocker*> found{this};
  // The list grows while it is walked, hence the index: push_back may move the elements. Pieces
  // that already have a region are skipped, so none is added twice.
  for (std::size_t i = 0; i < found.size(); ++i)
    for (const Side side : Utils::straightSides) {
      const Slot* near = (*found[i]->slot)[side];
      auto* piece = near && near->chip ? near->chip->As<UnitedBlocker>() : nullptr;
      if (!piece || piece->region || !piece->EqualContent(this)) continue;
      piece->region = region;
      found.push_back(piece);
    }
}

UnitedBlocker* UnitedBlocker::InRegion(const Slot* near) const {
  auto* piece = near && near->chip ? near->chip->As<UnitedBlocker>() : nullptr;
  return piece && piece->EqualContent(this) && piece->region == region ? piece : nullptr;
}

// Looks through all slots and not from neighbour to neighbour, so a gap doesn't cut the region in
// two.
std::vector<UnitedBlocker*> UnitedBlocker::Region() const {
  std::vector<UnitedBlocker*> pieces;
  for (const Slot* one : *Slot::all)
    if (UnitedBlocker* piece = InRegion(one)) pieces.push_back(piece);
  return pieces;
}

void UnitedBlocker::Leave() {
  OnChangeLayer(0);
  Rebuild();
  AnnouncePieces();
}
