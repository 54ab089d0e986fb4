/*
 * Fills the panel with counters for the current session's goals and fades them in and out.
 * OnEnable empties the row, takes new counters from EmitCounters and then calls LinkDependencies,
 * which searches allCounter and so must come after it. Hiding and showing work on the counters of
 * the present row through their CanvasGroup.
 */
#include "session/TargetPanel.h"

#include <algorithm>

#include "board/ILevelGoal.h"
#include "engine/CanvasGroup.h"
#include "engine/Classes.h"
#include "engine/Tween.h"
#include "foundation/kit/Utils.h"
#include "session/SessionInfo.h"
#include "session/TargetCounter.h"

static const Registered<TargetPanel> registered;

void TargetPanel::OnEnable() {
  object->DestroyChildren();
  counters.clear();
  for (TargetCounter* counter : EmitCounters()) {
    counter->object->SetParent(object, SceneObject::Keeping::Local);
    Utils::Reset(counter->object);
    counters.push_back(counter);
  }
  LinkDependencies();
}

std::vector<TargetCounter*> TargetPanel::EmitCounters() {
  std::vector<TargetCounter*> emitted;
  // Without a session the row stays empty.
  if (!SessionInfo::current) return emitted;
  for (const Ref<ILevelGoal>& goal : SessionInfo::current->goals) {
    const std::vector<TargetCounter*> made = goal->GetCurrentCounters(*SessionInfo::current);
    for (TargetCounter* counter : made) goal->SubsribeToUpdate(counter);
    emitted.insert(emitted.end(), made.begin(), made.end());
    const bool isKnown =
        std::any_of(allCounter.begin(), allCounter.end(), [&](const auto& entry) { return entry.first == goal; });
    if (!isKnown) allCounter.emplace_back(goal, std::vector<Ref<TargetCounter>>(made.begin(), made.end()));
    // After subscribing, so that the new counters receive the current values at once instead of at
    // the next change.
    goal->ForceUpdateCounters();
  }
  return emitted;
}

// Goals that wait for other counters know them by their templates; the live ones take their place.
void TargetPanel::LinkDependencies() {
  // Cuts a name at the first mark: "Stone (Target Counter)(Clone)" gives "Stone". A mark that
  // isn't found yields the largest position, so min ignores it, and a name with neither stays
  // whole.
  const auto kindOf = [](std::string_view name) {
    return name.substr(0, std::min(name.find(" (Target Counter)"), name.find("(Clone)")));
  };
  const auto find = [&](std::string_view templateName) -> TargetCounter* {
    for (const auto& [goal, made] : allCounter)
      for (TargetCounter* counter : made)
        if (counter && kindOf(counter->object->name) == kindOf(templateName)) return counter;
    return nullptr;
  };
  for (const auto& [goal, made] : allCounter) {
    auto* waiting = goal ? goal->As<IDependable>() : nullptr;
    if (!waiting) continue;
    std::vector<Ref<TargetCounter>> live;
    for (TargetCounter* counter : waiting->dependency)
      if (TargetCounter* found = counter ? find(counter->object->name) : nullptr) live.push_back(found);
    // Replaces the whole list, so an entry without a matching live counter drops out.
    waiting->dependency = std::move(live);
  }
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

void TargetPanel::ShowCounters() {
  float delay = 0;
  for (TargetCounter* counter : counters) {
    if (!counter) continue;
    // The fade needs a group to work on, so one is added where it is missing.
    counter->object->GetOrAdd<CanvasGroup>();
    TweenAlpha(counter->object, 1, 1.5f).Delay(delay).Ease(Ease::OutBack);
    // Counters start at 0, 0.2, 0.4 and so on. One that has been destroyed is skipped before this
    // line and leaves no gap.
    delay += 0.2f;
  }
}
