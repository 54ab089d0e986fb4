#include "board/blockers/BoosterChest.h"

#include "board/BoardContents.h"
#include "board/levels/SlotSettings.h"
#include "engine/Classes.h"
#include "engine/Random.h"
#include "foundation/kit/Content.h"

template struct Registered<BoosterChest>;

namespace {
// The templates of what it can hold, by the kinds of boosters.
constexpr std::string_view bombs[]{"BatteryBomb", "Bomb", "HorizontalRocket", "VerticalRocket"};
}  // namespace

void BoosterChest::OnSetupByContentInfo(Slot* at, SlotContent& info) {
  Booster = info["booster"].Booster;
  if (Booster == ::Booster::Random) Booster = static_cast<::Booster>(Random::Range(0, std::size(bombs)));
  LayeredBlocker::OnSetupByContentInfo(at, info);
}

// Goals have counted it already.
Routine<> BoosterChest::Destroying() {
  OnChangeLayer(0);
  auto* bomb = Content::GetTemplate<ISlotContent>(bombs[static_cast<std::size_t>(Booster)]);
  BoardContents::Add(bomb, slot, ItemColor::Unknown, false, true, true);
  co_return;
}
