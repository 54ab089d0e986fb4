/*
 * Holds what the goals share: refreshing counters, making them from templates, flying icons to
 * them and valuing a slot. A goal does its own counting and then calls Control, usually from the
 * callback it gave to SendIcon. Goals with a control event are refreshed by that as well.
 */
#include "board/goals/ILevelGoal.h"

#include "board/BoardContents.h"
#include "board/Slot.h"
#include "board/effects/CollectionEffect.h"
#include "board/goals/PreviewType.h"
#include "foundation/kit/Content.h"
#include "foundation/kit/Utils.h"
#include "session/view/TargetCounter.h"

void ILevelGoal::Initialize() {
  sound = object->Get<ContentSound>();
  control = GetControlEvent();
  if (control) control->Add(this, &ILevelGoal::Control);
}

// --- Counters

void ILevelGoal::SubsribeToUpdate(TargetCounter* counter) { counters.push_back(counter); }

void ILevelGoal::Control() {
  // Counters belong to the screen and may be gone by now, so empty references go before the loop
  // uses them.
  std::erase_if(counters, [](const Ref<TargetCounter>& counter) { return !counter; });
  for (const Ref<TargetCounter>& counter : counters)
    if (!counter->complete) ShowValue(*counter);
  // Once the goal is reached the event has nothing more to refresh, so the goal stops listening.
  if (control && IsComplete()) control->Remove(this, &ILevelGoal::Control);
}

TargetCounter* ILevelGoal::MakeCounter(const TargetCounter* counterTemplate) {
  if (!counterTemplate) return nullptr;
  // The template's object name is the key for the lookup, so it has to match the name of the
  // content.
  auto* counter = Content::GetItem<TargetCounter>(counterTemplate->object->name);
  if (counter) counter->SetGoal(this);
  return counter;
}

std::vector<TargetCounter*> ILevelGoal::MakePreview(const TargetCounter* counterTemplate, ILevelGoal& goal,
                                                    PreviewType type, int target) {
  TargetCounter* counter = MakeCounter(counterTemplate);
  if (!counter) return {};
  switch (type) {
    case PreviewType::Target: counter->ShowValue(target); break;
    // The goal passed in is asked, not this one: a template can make the counter while the live
    // goal knows the value.
    case PreviewType::Current: goal.ShowValue(*counter); break;
    case PreviewType::Complete: counter->Complete(); break;
  }
  return {counter};
}

void ILevelGoal::SendIcon(const Ref<CollectionEffect>& icon, ISlotContent& content, TargetCounter* to,
                          std::function<void()> onLanded) {
  // Counting hangs on this callback, so it must run even when nothing can fly.
  if (!icon || !to || !to->nodeTarget) return onLanded();
  content.leavesWhole = true;
  CollectionEffect* flying = Content::Emit(icon);
  flying->object->SetParent(*BoardContents::sceneFolder);
  Utils::Reset(flying->object);
  flying->object->SetPosition(content.object->Position());
  flying->SetItem(content, ItemColor::Unknown);
  if (const auto* colored = content.As<IColored>()) flying->Repaint(colored->color);
  flying->SetTarget(to->nodeTarget);
  // Each listener is tied to its owner, the goal or the counter.
  flying->onReach.Add(this, std::move(onLanded));
  flying->onReach.Add(to, &TargetCounter::Welcome);
  flying->Play();
}

int ILevelGoal::RewardOf(const Slot& slot) {
  ISlotContent* content = slot.GetCurrentContent();
  const auto* destroyable = content ? content->As<IDestroyable>() : nullptr;
  // An empty slot, or content that can't be destroyed, gives 0.
  return destroyable ? destroyable->DestroyReward() : 0;
}
