/*
 * Moves a chip from its own slot to a target slot while the board is falling. Setup looks up the
 * target and hangs the exit picture there; after that OnFrame checks on each frame whether a chip
 * can go and has come close enough to the middle of its cell. lastTime spaces out the attempts,
 * and IsBusy tells others to wait while one is possible or has just been made.
 */
#include "board/Teleport.h"

#include <algorithm>

#include "board/Project.h"
#include "board/SessionInfo.h"
#include "board/Slot.h"
#include "engine/Classes.h"
#include "engine/Clock.h"
#include "engine/Fields.h"
#include "engine/Sprite.h"
#include "engine/SpriteRenderer.h"

template struct Registered<Teleport>;

void Teleport::Describe(Fields& f) {
  ISlotModifier::Describe(f);
  f("enter", enter)("exit", exit)("delay", delay);
}

void Teleport::OnSetupByContentInfo(Slot* at, SlotContent& info) {
  if (info.HasParameter("target")) target = Slot::HasSlot(info["target"].Coordinate);
  if (!target) {
    at->DetachContent(this);
    return Kill();
  }
  // Kept as a plain coordinate because Serialize writes this and not the slot.
  target_postion = target->position;
  if (!exit) return;
  // The exit becomes a child of the target's object, and the zero local position below puts it
  // right on that cell.
  exit->SetParent(target->object, SceneObject::Keeping::Local);
  exit->SetLocalPosition({});
  ShowPair();
}

// Both ends have one colour, and no other way has it.
void Teleport::ShowPair() {
  // The index among all teleports picks the colour and wraps round after four: index 2 takes
  // "teleport_2", and index 5 takes "teleport_1".
  const std::vector<Teleport*> ways = GetAll<Teleport>();
  const auto number = std::find(ways.begin(), ways.end(), this) - ways.begin();
  for (SceneObject* end : {enter.Get(), exit.Get()})
    end->GetBelow<SpriteRenderer>()->sprite = Sprite::Find("teleport_" + std::to_string(number % colors));
}

bool Teleport::CanBring() const {
  // The target has to be empty, neither end may have a block, and a chip with IAntiGravity stays
  // where it is.
  return target && slot && slot->chip && !slot->chip->As<IAntiGravity>() && !target->chip && !slot->block &&
         !target->block;
}

bool Teleport::IsResting() const { return Clock::Time() - lastTime < delay; }

bool Teleport::IsBusy() const { return IsResting() || CanBring(); }

void Teleport::OnFrame() {
  if (!SessionInfo::IsIn(PlayingMode::Gravity) || !CanBring() || IsResting()) return;
  // The rest begins with the attempt, even if the chip is still too far away, so the next look
  // comes only after the delay.
  lastTime = Clock::Time();
  const float cell = Project::main->slot_offset;
  // Compares squares to do without a root: a sixth of the squared cell means within about 0.41 of
  // a cell from the middle.
  if (slot->chip->object->LocalPosition().SquaredLength() <= cell * cell / 6) TeleportChip(slot->chip, target);
}

void Teleport::TeleportChip(IChip* chip, Slot* to) {
  // Checks again for itself, as it can be called from outside. Unlike CanBring it accepts a block
  // on the target, if that can hold a chip.
  if (!chip->slot || chip->destroying || to->chip || (to->block && !to->block->CanItContainChip())) return;
  to->SetChip(chip);
  chip->object->SetLocalPosition({});
  chip->SetSorting();
}

void Teleport::Serialize(XmlElement element) const { element.Set("target", target_postion.ToString()); }

void Teleport::Deserialize(XmlElement element, SlotContent& setting) {
  setting["target"].Coordinate = int2::Parse(element.Get<std::string>("target"));
}
