/*
 * Plays the goal banner in stages. SetInitialAnimation closes the mask at the left edge and picks
 * the words, ShowPreview opens it across the screen, Wipe closes it towards the right, and End
 * hands over to the TargetPanel. Skip shortens this, and its flag stays set, so that a later
 * ShowPreview goes straight to End.
 */
#include "session/view/GoalPreview.h"

#include <utility>

#include "board/SessionInfo.h"
#include "engine/CanvasGroup.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/LayoutGroup.h"
#include "engine/Rectangle.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "foundation/Outside.h"
#include "session/FieldAssistant.h"
#include "session/rules/LevelRule.h"
#include "session/view/TargetPanel.h"
#include "shell/AudioAssistant.h"

template struct Registered<GoalPreview>;

void GoalPreview::Describe(Fields& f) {
  f("mask", mask)("horLayoutGroup", horLayoutGroup)("howToPlay", howToPlay);
  f.Operation<&GoalPreview::Skip>("Skip", this);
}

namespace {

// What is to be said about a level that is played in a way of its own.
std::string KeyOfWords() {
  // The first words found win: the rule's, then those of the first goal that has some, then the
  // deep level's. An empty key means that there is nothing to explain.
  const SessionInfo& level = *SessionInfo::current;
  if (!level.rule->howToPlay.empty()) return level.rule->howToPlay;
  for (const ILevelGoal* goal : level.goals)
    if (!goal->howToPlay.empty()) return goal->howToPlay;
  return level.design.deep ? "deep_level" : "";
}

}  // namespace

void GoalPreview::SetInitialAnimation() {
  object->SetActive(true);
  for (SceneObject* counter : horLayoutGroup->object->Children()) counter->SetActive(false);
  horLayoutGroup->SetEnabled(true);
  mask->anchorMin = mask->anchorMax = {0, 0.5f};
  const std::string key = KeyOfWords();
  howToPlay->object->SetActive(!key.empty());
  if (key.empty()) return;
  howToPlay->SetText(outside->translate(key, ""));
  constexpr float roomForWords = 110;
  // The mask grows by 110 and the row moves up by half of that, 55, to make room for the words.
  mask->sizeDelta.y += roomForWords;
  horLayoutGroup->object->Get<Rectangle>()->anchoredPosition.y += roomForWords / 2;
}

void GoalPreview::ShowPreview() {
  if (isSkipped) return End();
  IsShowing = true;
  SceneObject* row = horLayoutGroup->object;
  row->GetOrAdd<CanvasGroup>()->alpha = 0;
  for (SceneObject* counter : row->Children()) counter->SetActive(true);
  TweenAlpha(row, 1, 0.55f).Ease(Ease::OutBack);
  AudioAssistant::Shot("goal_preview");
  TweenAnchors(mask->object, {0, 0.5f}, {1, 0.5f}, 0.6f).Ease(Ease::OutBack).OnDone(this, [this] {
    // The wait before the wipe is longer when there are words to read.
    constexpr float timeToSee = 2, timeToRead = 4;
    Wipe(0.8f).Delay(howToPlay->object->IsActive() ? timeToRead : timeToSee);
  });
}

Tween GoalPreview::Wipe(float seconds) {
  return TweenAnchors(mask->object, {1, 0.5f}, {1, 0.5f}, seconds).Ease(Ease::OutBack).OnDone(this, &GoalPreview::End);
}

void GoalPreview::Skip() {
  // The flag is set even before the preview shows, while a second tap finds it set and changes
  // nothing.
  if (std::exchange(isSkipped, true) || !IsShowing) return;
  // The opening or the waiting wipe has to stop first, or it would move the same anchors as the
  // quick one.
  Tweens::Kill(mask->object);
  Wipe(0.2f);
}

void GoalPreview::End() {
  // After a skip the counters appear at once instead of fading in.
  if (TargetPanel* panel = FieldAssistant::main->uiTargetPanel) panel->ShowCounters(isSkipped);
  object->SetActive(false);
  IsShowing = false;
}
