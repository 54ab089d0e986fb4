/*
 * Throws collectables onto the board until there are as many as needed. A direct hit arrives
 * through OnHit and a match through OnMatchBeside, and both lead to Shoot, which starts a routine.
 * That routine counts what lies on the board and what is still flying, disables all generators
 * alike once that is enough, and sends its shot to a random free cell. Each generator lists its
 * targets in targetedSlot until the shot arrives, and those alike read each other's lists, so they
 * do not aim at the same cell.
 */
#include "board/blockers/ShootingGenerator.h"

#include <algorithm>

#include "board/BoardContents.h"
#include "board/Project.h"
#include "board/SessionInfo.h"
#include "board/Slot.h"
#include "board/effects/CollectionEffect.h"
#include "engine/Fields.h"
#include "foundation/kit/Collections.h"
#include "foundation/kit/Content.h"
#include "foundation/kit/Utils.h"

void ShootingGenerator::Describe(Fields& f) {
  IChip::Describe(f);
  f("bubbleEffect", bubbleEffect);
}

void ShootingGenerator::Initialize() {
  IChip::Initialize();
  Project::onUndestroyableContentHit.Add(this, &ShootingGenerator::OnHit);
}

void ShootingGenerator::OnKill() {
  IChip::OnKill();
  // Undoes the subscription of Initialize, or the event would go on calling a generator that is
  // gone.
  Project::onUndestroyableContentHit.Remove(this);
}

void ShootingGenerator::Serialize(XmlElement element) const { element.Set("direction", static_cast<int>(Direction)); }

void ShootingGenerator::Deserialize(XmlElement element, SlotContent& setting) {
  setting["direction"].Direction = static_cast<::Direction>(element.Get<int>("direction"));
}

void ShootingGenerator::OnSetupByContentInfo(Slot*, SlotContent& info) { Direction = info["direction"].Direction; }

// --- What makes it shoot

// Each direct hit does, and then no match beside it in the same turn.
void ShootingGenerator::OnHit(ISlotContent* content) {
  // The event is shared by all contents, so most calls may be meant for others.
  if (content != this) return;
  const SessionInfo& session = *SessionInfo::current;
  // This is the date that IsDue compares, so it has to be chosen by the same rule as there: the
  // move for OnceAMove, otherwise the match.
  layerDecreasedDate = DamagedHowOften() == HowOften::OnceAMove ? session.MoveDate() : session.MatchDate();
  Shoot();
}

void ShootingGenerator::OnMatchBeside(Slot&, ISlotContent&) { Shoot(); }

void ShootingGenerator::Shoot() {
  // Shots already flying still land after the generator is disabled, as only new ones are stopped
  // here.
  if (!disabled) StartRoutine(ShootOne());
}

// --- A shot

std::vector<ShootingGenerator*> ShootingGenerator::Alike() const {
  return GetAll<ShootingGenerator>([this](ShootingGenerator* other) { return other->EqualContent(this); });
}

bool ShootingGenerator::IsAimedAt(const Slot& cell) const {
  // Each generator knows only its own targets, so all that are alike have to be asked.
  return std::ranges::any_of(Alike(), [&cell](const ShootingGenerator* other) {
    return std::ranges::find(other->targetedSlot, &cell) != other->targetedSlot.end();
  });
}

// The shot that makes enough is the last one of all its kind.
Routine<> ShootingGenerator::ShootOne() {
  ShowShot();
  // Nothing below waits again, so counting, choosing and marking the target happen in one go. When
  // two shots begin in the same frame, the second one already counts the first as flying.
  co_await EndOfFrame();
  const ISlotContent* collectable = Collectable();
  // Starts at 1 for the shot being made. With 3 needed, one on the board and one in flight, the
  // total is 3: the generators are disabled and this shot still flies. With two on the board and
  // one in flight it is 4, and nothing is thrown.
  int total = 1;
  std::vector<Slot*> free;
  for (Slot* cell : *Slot::all) {
    const std::vector<ISlotContent*> contents = cell->Content();
    const bool isThere =
        std::ranges::any_of(contents, [=](ISlotContent* content) { return content->EqualContent(collectable); });
    const bool isAimedAt = IsAimedAt(*cell);
    total += isThere + isAimedAt;
    if (!isThere && !isAimedAt && CanLandIn(*cell)) free.push_back(cell);
  }
  const int needed = Needed();
  if (total >= needed)
    for (ShootingGenerator* other : Alike())
      if (!std::exchange(other->disabled, true)) other->ShowEnd();
  if (total <= needed && !free.empty()) Fly(*Utils::GetRandom(free));
}

void ShootingGenerator::Fly(Slot& cell) {
  const ItemColor color = ColorOfShot();
  if (!bubbleEffect) return Land(cell, ItemColor::Unknown);
  // Marked until the shot arrives, so that other shots count it and choose another cell.
  targetedSlot.push_back(&cell);
  const Ref<ISlotContent> held = Hold(cell);
  CollectionEffect* shot = Content::Emit(bubbleEffect);
  shot->object->SetParent(*BoardContents::sceneFolder);
  Utils::Reset(shot->object);
  shot->object->SetPosition(object->Position());
  shot->SetItem(*Collectable(), color);
  // Aims at the placeholder where there is one, and at the cell itself otherwise.
  shot->SetTarget(held ? held->object : cell.object);
  shot->onReach.Add(this, [this, aim = Ref<Slot>(&cell), held, color] {
    // The mark goes first, whichever way the landing ends, or the cell would count as aimed at for
    // good. If nothing was held, the gift lands in the cell that was chosen. If the placeholder
    // still has a slot, it lands there, even if that is another cell by now. If the placeholder
    // was lost on the way, nothing lands.
    std::erase(targetedSlot, aim);
    if (!held.WasSet())
      Land(*aim, color);
    else if (held && held->slot)
      Land(*held->slot, color);
  });
  shot->Play();
}
