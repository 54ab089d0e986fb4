/*
 * Supplies what ShootingGenerator needs to shoot bubbles: the template to collect, the number the
 * level still wants, the cells that can take one, the landing itself, and the sound and animation
 * of a shot and of the end.
 */
#include "board/blockers/BubbleShooter.h"

#include "board/BoardContents.h"
#include "board/SessionInfo.h"
#include "board/Slot.h"
#include "board/blockers/Bubble.h"
#include "board/blockers/ConcreteMixer.h"
#include "board/blockers/WoodConveyor.h"
#include "engine/Classes.h"
#include "foundation/kit/Content.h"
#include "shell/AudioAssistant.h"

template struct Registered<BubbleShooter>;

// It is drawn looking to the left.
void BubbleShooter::OnSetupByContentInfo(Slot* slot, SlotContent& info) {
  ShootingGenerator::OnSetupByContentInfo(slot, info);
  // A scale of -1 in x mirrors the picture for shots to the right; any other direction keeps it as
  // drawn.
  object->SetLocalScale({Direction == ::Direction::Right ? -1.f : 1.f, 1});
}

ISlotContent* BubbleShooter::Collectable() const { return Content::GetTemplate<Bubble>(); }
int BubbleShooter::Needed() const { return SessionInfo::current->ChipCompleteTargetLeft<Bubble>(); }

bool BubbleShooter::CanLandIn(const Slot& cell) const {
  ISlotContent* content = cell.GetCurrentContent();
  // A cell without content takes a bubble too.
  if (!content) return true;
  if (cell.chip && cell.chip->As<IMultiSlot>()) return false;
  // The rest must be destroyable. Refusing every IBlock also keeps a second bubble off a cell
  // whose content is one already, as Bubble is an IBlock itself.
  return content->As<IDestroyable>() && !content->As<IBlock>() && !content->As<ConcreteMixer>() &&
         !content->As<WoodConveyor>();
}

void BubbleShooter::Land(Slot& cell, ItemColor) { BoardContents::Add<Bubble>(&cell, ItemColor::Unknown, true); }

void BubbleShooter::ShowShot() {
  AudioAssistant::Shot("bubble_shoot");
  if (animator) animator->Play("Shoot");
}

void BubbleShooter::ShowEnd() {
  if (animator) animator->Play("Disable");
}
