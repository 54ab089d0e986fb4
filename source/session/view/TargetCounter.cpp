/*
 * Shows what is left of a goal, told by direct calls or by Project's events, which it picks by its
 * object's name at creation. Complete hides the number and plays its clip; Welcome and ShowMissing
 * play theirs only before that.
 */
#include "session/view/TargetCounter.h"

#include <algorithm>

#include "board/Project.h"
#include "board/SessionInfo.h"
#include "board/goals/ILevelGoal.h"
#include "engine/Classes.h"
#include "engine/Clock.h"
#include "engine/Fields.h"
#include "engine/Text.h"
#include "shell/AudioAssistant.h"

template struct Registered<TargetCounter>;

void TargetCounter::Describe(Fields& f) { f("counter", counter)("nodeTarget", nodeTarget); }

void TargetCounter::OnCreate() {
  animator = object->Get<ContentAnimator>();

  // True when the name holds at least one of the kinds, so the name must be set before this runs.
  const auto isFor = [this](auto... kinds) { return ((object->name.find(kinds) != std::string::npos) || ...); };
  if (isFor("Foam")) Project::onChipMultiply.Add(this, &TargetCounter::UpdateMultiplyCounter);
  if (isFor("Cup", "LavaLamp", "Bubble", "Conveyor", "Wallpaper"))
    Project::onChipDestroyLayer.Add(this, &TargetCounter::UpdateDestroyLayerCounter);
  if (isFor("Sand", "ChainLink")) Project::onChipEndDestroy.Add(this, &TargetCounter::UpdateDestroyLayerCounter);
}

void TargetCounter::SetGoal(ILevelGoal* goal) { mode = goal; }

void TargetCounter::ShowValue(std::string_view text) {
  if (counter) counter->SetText(text);
}

void TargetCounter::ShowValue(int value) {
  left = value;
  // Showing 12 and then 9 gives 9 left and 12 asked.
  asked = std::max(asked, value);
  ShowValue(std::to_string(value));
}

void TargetCounter::ShowLeft(int number) {
  if (number < 1)
    Complete();
  else
    ShowValue(number);
}

void TargetCounter::Complete() {
  // Outside of play neither the flag nor the number changes.
  if (!SessionInfo::current || !SessionInfo::current->isPlaying) return;
  complete = true;
  left = 0;
  if (counter) counter->object->SetActive(false);
  if (animator) animator->Play("Complete");
}

void TargetCounter::Welcome() {
  constexpr int highest = 8;
  constexpr double pause = 0.5;  // after which the notes begin anew
  // Arrivals less than half a second apart climb up to note 8 and stay there. At 10.0, 10.3 and
  // 11.0 seconds the notes are 1, 2 and 1.
  note = Clock::Time() - lastArrival < pause ? std::min(note + 1, highest) : 1;
  lastArrival = Clock::Time();
  AudioAssistant::Shot("collect_" + std::to_string(note));
  if (animator && !complete) animator->Play("Welcome");
}

void TargetCounter::ShowMissing() {
  if (animator && !complete) animator->Play("Missing");
}

void TargetCounter::UpdateDestroyLayerCounter(int number, std::string kind) {
  // One event serves several kinds, so each counter takes only those that its name holds.
  if (object->name.find(kind) == std::string::npos) return;
  ShowValue(number);
  if (number <= 0) Complete();
}
