/*
 * Takes in chips of its colour through CanFill and Fill, which raises the count at once but moves
 * the bar only when the chip arrives. At MaxFill CanDestroy allows Destroying, which waits for the
 * chips in flight, blows, hits the cells in front and flies off. Direction decides the second cell
 * that it covers, the turn of its picture, the line that it sweeps and the way it leaves.
 */
#include "board/blockers/VacuumCleaner.h"

#include "board/SessionInfo.h"
#include "board/SimpleChip.h"
#include "board/Slot.h"
#include "engine/Canvas.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/ParticleSystem.h"
#include "engine/SpriteRenderer.h"
#include "engine/Tween.h"
#include "shell/AudioAssistant.h"

template struct Registered<VacuumCleaner>;

void VacuumCleaner::Describe(Fields& f) {
  IChip::Describe(f);
  f("fillCanvas", fillCanvas)("fillBarImage", fillBarImage)("explosion", explosion);
}

void VacuumCleaner::Serialize(XmlElement element) const {
  element.Set("color", static_cast<int>(color));
  element.Set("direction", static_cast<int>(Direction));
  element.Set("fill", MaxFill);
  element.Set("priority", Priority);
}

// The values go into the setting and not into the cleaner. They take effect in
// OnSetupByContentInfo, which reads the same four keys, so a new one has to be added there and in
// Serialize too.
void VacuumCleaner::Deserialize(XmlElement element, SlotContent& setting) {
  setting["color"].ItemColor = static_cast<ItemColor>(element.Get<int>("color"));
  setting["direction"].Direction = static_cast<::Direction>(element.Get<int>("direction"));
  setting["fill"].SetInt(element.Get<int>("fill"));
  setting["priority"].SetInt(element.Get<int>("priority"));
}

// --- Its place

void VacuumCleaner::OnSetupByContentInfo(Slot*, SlotContent& info) {
  Repaint(info["color"].ItemColor);
  SetDirection(info["direction"].Direction);
  MaxFill = info["fill"].Int();
  Priority = info["priority"].Int();
  fillBarImage->fillAmount = 0;
}

// Set up this way, only the colour is drawn anew; direction, MaxFill and Priority stay as they
// are.
void VacuumCleaner::OnSetup(Slot*) {
  Repaint(SessionInfo::current->RandomColor());
  SetDirection(Direction);
}

Side VacuumCleaner::Facing() const {
  switch (Direction) {
    case ::Direction::Left: return Side::Left;
    case ::Direction::Top: return Side::Top;
    case ::Direction::Bottom: return Side::Bottom;
    default: return Side::Right;
  }
}

void VacuumCleaner::SetDirection(::Direction newDirection) {
  Direction = newDirection;
  // Left is mirrored and not turned by 180 degrees, which would put the picture on its head. The
  // upright directions turn the picture that faces right by 90 or -90 degrees.
  object->SetLocalScale({Direction == ::Direction::Left ? -1.f : 1.f, 1});
  const bool isUpright = Direction == ::Direction::Top || Direction == ::Direction::Bottom;
  object->SetLocalRotation(!isUpright ? 0.f : Direction == ::Direction::Top ? 90.f : -90.f);
}

// It takes its cells before its set-up, so the level is asked where it looks.
std::vector<Slot*> VacuumCleaner::GetFilledSlot(Slot* anchor) {
  // The entry is found by position and object name, so slot must be set even when an anchor is
  // passed. This call may change Direction; if no entry fits, it stays as it was.
  for (SlotSettings& settings : SessionInfo::current->design.slots)
    if (settings.position == slot->position)
      if (SlotContent* own = settings.GetSlotContent(object->name)) Direction = (*own)["direction"].Direction;
  Slot* first = anchor ? anchor : slot.Get();
  return {first, (*first)[Facing()]};
}

// --- Filling

namespace {
constexpr float flight = 0.5f, shrinking = 0.5f;  // of a chip that it takes
}

bool VacuumCleaner::CanFill(ISlotContent* content) {
  const auto* chip = content->As<SimpleChip>();
  // CurrentFill includes chips still in flight: with a MaxFill of 10, 8 arrived and 2 on their
  // way, the next one is refused.
  return chip && chip->color == color && CurrentFill < MaxFill;
}

Routine<> VacuumCleaner::Fill(Ref<ISlotContent> content) {
  AudioAssistant::Shot("vacuumcleaner_fill");
  ++CurrentFill;
  ++onTheirWay;
  content->StartRoutine(Swallow(content));
  // Lasts as long as the flight in Swallow, so that the count falls and the bar moves when the
  // chip arrives.
  co_await Seconds(flight);
  --onTheirWay;
  // Read after the flight, so chips taken meanwhile count too: if this was the second of 10 and a
  // third has been taken since, the bar goes to 0.3.
  const float filled = static_cast<float>(CurrentFill) / static_cast<float>(MaxFill);
  // The earlier tween has to stop, or two would pull at the bar. The new one goes on from the
  // amount reached so far.
  Tweens::Kill(fillBarImage);
  TweenValue(fillBarImage, fillBarImage->fillAmount, filled, shrinking, [bar = fillBarImage](float amount) {
    bar->fillAmount = amount;
  }).Ease(Ease::OutQuad);
}

// The chip's own way, so that it ends also when the cleaner has left meanwhile.
Routine<> VacuumCleaner::Swallow(Ref<ISlotContent> content) {
  for (SpriteRenderer* picture : content->object->GetAllBelow<SpriteRenderer>(true))
    picture->sortingLayer = SortingLayer::SlotFront;
  co_await TweenWorldPosition(content->object, object->Position(), flight).Ease(Ease::Linear);
  co_await TweenScale(content->object, 0, shrinking);
  content->StartRoutine(content->As<IDestroyable>()->Destroying());
  content->Kill();
}

void VacuumCleaner::SetCanvasSorting(SortingLayer layer, int order) {
  fillCanvas->sortingLayer = layer;
  fillCanvas->sortingOrder = order;
}

// --- Its start

// The last chip arrives first, and is gone when it has drawn breath.
Routine<> VacuumCleaner::Destroying() {
  constexpr float blow = 0.5f, leaving = 0.5f, farAway = 15;
  // CurrentFill runs ahead of the flights, so a full cleaner can still have chips on their way to
  // it.
  co_await While([this] { return onTheirWay > 0; });
  AudioAssistant::Shot("vacuumcleaner_activate");
  SessionInfo::current->AddScorePoint(1);
  explosion->Play();
  co_await Seconds(blow);
  explosion->StopEmitting();
  Sweep();
  const int2 way = Utils::ToInt2(Facing());
  const Vector2 target = object->Position() + Vector2{static_cast<float>(way.x), static_cast<float>(way.y)} * farAway;
  co_await TweenWorldPosition(object, target, leaving).Ease(Ease::InQuad);
}

void VacuumCleaner::Sweep() {
  // A copy, so that a hit that changes the active slots can't upset the loop.
  const std::vector<Ref<Slot>> slots(Slot::allActive->begin(), Slot::allActive->end());
  for (Slot* one : slots) {
    const int2 way = one->position - slot->position, facing = Utils::ToInt2(Facing());
    // Facing right, a slot 3 cells to the right has way (3, 0), which equals (1, 0) * 3. One at
    // (2, 1) never fits, since its second part isn't 0. Nothing ends the line early, so cells
    // behind a gap are hit as well.
    const bool isInFront = way == facing * slot->position.FourSideDistanceTo(one->position);
    if (isInFront && one->chip && one->chip->As<IDestroyable>()) one->Hit(HitReason::Vacuum);
  }
}
