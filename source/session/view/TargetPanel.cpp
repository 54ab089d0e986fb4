/*
 * Builds the row anew at each enabling: the old children go, EmitCounters has the session's goals
 * make counters, and these are attached and kept in a list. HideCounters and ShowCounters fade
 * that list. Subclasses override EmitCounters to take the counters from elsewhere.
 */
#include "session/view/TargetPanel.h"

#include <algorithm>

#include "board/SessionInfo.h"
#include "board/goals/ILevelGoal.h"
#include "engine/CanvasGroup.h"
#include "engine/Classes.h"
#include "engine/Tween.h"
#include "foundation/kit/Utils.h"
#include "session/view/TargetCounter.h"

template struct Registered<TargetPanel>;

void TargetPanel::OnEnable() {
  object->DestroyChildren();
  // Emptied together with the children, or hiding and showing would still walk the last row.
  counters.clear();
  for (TargetCounter* counter : EmitCounters()) {
    counter->object->SetParent(object, SceneObject::Keeping::Local);
    Utils::Reset(counter->object);
    counters.push_back(counter);
  }
}

namespace {

std::string_view KindOf(const TargetCounter& counter) {
  const std::string_view name = counter.object->name;
  // A missing suffix gives npos, so the earlier one found is the cut: "Sand (Target
  // Counter)(Clone)" becomes "Sand", and a name with neither stays whole.
  return name.substr(0, std::min(name.find(" (Target Counter)"), name.find("(Clone)")));
}

// Goals that wait for other counters know them by their templates; the live ones take their place.
void LinkDependencies(IDependable& waiting, const std::vector<TargetCounter*>& live) {
  std::vector<Ref<TargetCounter>> linked;
  for (const TargetCounter* original : waiting.dependency) {
    if (!original) continue;
    const auto found = std::find_if(live.begin(), live.end(), [original](const TargetCounter* counter) {
      return KindOf(*counter) == KindOf(*original);
    });
    // An original without a live counter of its kind drops out of the list.
    if (found != live.end()) linked.push_back(*found);
  }
  waiting.dependency = std::move(linked);
}

}  // namespace

std::vector<TargetCounter*> TargetPanel::EmitCounters() {
  std::vector<TargetCounter*> emitted;
  if (!SessionInfo::current) return emitted;
  for (const Ref<ILevelGoal>& goal : SessionInfo::current->goals) {
    const std::vector<TargetCounter*> made = goal->GetCurrentCounters(*SessionInfo::current);
    // The goal must know its new counters before ForceUpdateCounters, so that they can get their
    // first values.
    for (TargetCounter* counter : made) goal->SubsribeToUpdate(counter);
    emitted.insert(emitted.end(), made.begin(), made.end());
    goal->ForceUpdateCounters();
  }
  // This needs a pass of its own, as a goal may wait for counters of one that comes later in the
  // list.
  for (ILevelGoal* goal : SessionInfo::current->goals)
    if (auto* waiting = goal->As<IDependable>()) LinkDependencies(*waiting, emitted);
  return emitted;
}

void TargetPanel::HideCounters(bool immediate) {
  for (TargetCounter* counter : counters) {
    if (!counter) continue;
    auto* group = counter->object->GetOrAdd<CanvasGroup>();
    if (immediate)
      group->alpha = 0;
    else
      TweenAlpha(counter->object, 0, 0.6f).Ease(Ease::OutBack);
  }
}

void TargetPanel::ShowCounters(bool immediate) {
  float delay = 0;
  for (TargetCounter* counter : counters) {
    if (!counter) continue;
    auto* group = counter->object->GetOrAdd<CanvasGroup>();
    if (immediate)
      group->alpha = 1;
    else
      TweenAlpha(counter->object, 1, 1.5f).Delay(delay).Ease(Ease::OutBack);
    // The fades start at 0, 0.2, 0.4 seconds and so on, and overlap as each takes 1.5. An empty
    // reference uses up no delay.
    delay += 0.2f;
  }
}
