/*
 * Puts a star's mark on the ring when enabled, at the angle that matches its share of the third
 * star's score.
 */
#include "session/view/ScoreBarNotch.h"

#include "board/SessionInfo.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Rectangle.h"
#include "engine/SceneObject.h"

template struct Registered<ScoreBarNotch>;

void ScoreBarNotch::Describe(Fields& f) { f("star", star); }

void ScoreBarNotch::OnEnable() {
  if (!SessionInfo::current) return;
  const LevelDesign& design = SessionInfo::current->design;
  const int thresholds[] = {0, design.firstStarScore, design.secondStarScore, design.thirdStarScore};
  // With 600 for the second star and 1000 for the third, the part is 0.6 and the turn -216 degrees
  // from the top.
  const float part = static_cast<float>(thresholds[static_cast<int>(star)]) / static_cast<float>(design.thirdStarScore);
  const float radius = object->Parent()->Rect()->Size().x / 2 * 0.95f;
  object->Rect()->anchoredPosition = Vector2{0, radius}.Rotated(-360 * part);
}
