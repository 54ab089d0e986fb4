/*
 * Fills in the hooks through which ShootingGenerator throws its gifts. The setting canMultiColored
 * decides which box is thrown, how many are wanted and whether a shot has a colour. When a shot
 * leaves, Hold puts an invisible chip in the target cell, and when it arrives, Land puts the gift
 * there.
 */
#include "board/blockers/SantaClausBag.h"

#include <algorithm>

#include "board/BoardContents.h"
#include "board/InvisibleChip.h"
#include "board/Project.h"
#include "board/SessionInfo.h"
#include "board/SimpleChip.h"
#include "board/Slot.h"
#include "board/blockers/ColorGiftBox.h"
#include "board/blockers/GiftBox.h"
#include "engine/Classes.h"
#include "foundation/kit/Content.h"
#include "shell/AudioAssistant.h"

template struct Registered<SantaClausBag>;

// --- Its setting

void SantaClausBag::Serialize(XmlElement element) const {
  ShootingGenerator::Serialize(element);
  // Deserialize and the setup read the same key, so a new name has to be given in all three.
  element.Set("CanMultiColored", canMultiColored);
}

void SantaClausBag::Deserialize(XmlElement element, SlotContent& setting) {
  ShootingGenerator::Deserialize(element, setting);
  setting["CanMultiColored"].SetBool(element.Get<bool>("CanMultiColored"));
}

void SantaClausBag::OnSetupByContentInfo(Slot* slot, SlotContent& info) {
  ShootingGenerator::OnSetupByContentInfo(slot, info);
  canMultiColored = info["CanMultiColored"].Bool();
}

// --- Its gifts

ISlotContent* SantaClausBag::Collectable() const {
  if (canMultiColored) return Content::GetTemplate<ColorGiftBox>();
  return Content::GetTemplate<GiftBox>();
}

int SantaClausBag::Needed() const {
  const SessionInfo& session = *SessionInfo::current;
  // Has to ask for the same kind as Collectable, because ShootOne compares this number with the
  // boxes of that kind on the board.
  return canMultiColored ? session.ChipCompleteTargetLeft<ColorGiftBox>() : session.ChipCompleteTargetLeft<GiftBox>();
}

namespace {

// One on its way out still has to be counted.
bool HoldsSimpleChip(const Slot* cell) {
  ISlotContent* content = cell->GetCurrentContent();
  return content && content->As<SimpleChip>() && !content->destroying;
}

}  // namespace

// Empty cells are taken only when no plain chip is left.
bool SantaClausBag::CanLandIn(const Slot& cell) const {
  // A cell with content is taken only if that is a plain chip not yet being destroyed, so blockers
  // are refused. An empty cell is refused as long as a single such chip lies in any active slot.
  if (cell.GetCurrentContent()) return HoldsSimpleChip(&cell);
  return std::none_of(Slot::allActive->begin(), Slot::allActive->end(), HoldsSimpleChip);
}

// The chip goes as soon as the gift is on its way.
ISlotContent* SantaClausBag::Hold(Slot& cell) {
  // Fly keeps what this returns and lands the gift in the slot where that placeholder is by then.
  return BoardContents::Add(Content::GetTemplate<InvisibleChip>(), &cell, ItemColor::Unknown, true, true, true);
}

void SantaClausBag::Land(Slot& cell, ItemColor color) {
  BoardContents::Add(Collectable(), &cell, color, true, true, true);
}

ItemColor SantaClausBag::ColorOfShot() const {
  // Drawn once for each shot, as Fly gives the same colour to the flying item and to the box that
  // lands.
  return canMultiColored ? SessionInfo::current->RandomColor() : ItemColor::Unknown;
}

// Watch subscribes through this, so matches are heard of by this event instead of the default one,
// which announces a destruction still to come.
Event<ISlotContent*>& SantaClausBag::HeardFrom() const { return Project::onSlotContentDestroyed; }

void SantaClausBag::ShowShot() {
  AudioAssistant::Shot("generate_giftbox");
  if (animator) animator->Play("SantaShoot");
}

void SantaClausBag::ShowEnd() {
  // Played once for each bag, since ShootOne calls it only for those not yet disabled.
  if (animator) animator->Play("SantaDisable");
}
