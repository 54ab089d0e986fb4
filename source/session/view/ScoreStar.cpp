/*
 * Shows each linked star whose threshold the score has reached. Score and thresholds come from the
 * running session or, without fromCurrentScore, from the selected level and the best score in the
 * kit profile.
 */
#include "session/view/ScoreStar.h"

#include "board/SessionInfo.h"
#include "engine/Classes.h"
#include "engine/ClipPlayer.h"
#include "engine/Fields.h"
#include "engine/SceneObject.h"
#include "foundation/kit/KitProfile.h"

template struct Registered<ScoreStar>;

void ScoreStar::Describe(Fields& f) {
  f("fromCurrentScore", fromCurrentScore)("star1", star1)("star2", star2)("star3", star3)("anim", anim);
}

void ScoreStar::OnEnable() {
  const std::pair<SceneObject*, StarType> stars[] = {
      {star1, StarType::First}, {star2, StarType::Second}, {star3, StarType::Third}};
  for (const auto& [star, type] : stars)
    if (star) star->SetActive(GetStar(type));
}

bool ScoreStar::GetStar(StarType star) {
  // fromCurrentScore needs a running session; a missing selected level just means that no star is
  // reached.
  const LevelDesign* design = fromCurrentScore ? &SessionInfo::current->design : LevelDesign::selected.Get();
  if (!design) return false;
  const int score = fromCurrentScore ? SessionInfo::current->GetScore() : BestScore(design->number);
  const int thresholds[] = {0, design->firstStarScore, design->secondStarScore, design->thirdStarScore};
  // Meeting the threshold exactly is enough: with 100, 200 and 300, a score of 200 shows two
  // stars.
  const bool isReached = score >= thresholds[static_cast<int>(star)];
  if (anim) anim->SetEnabled(isReached);
  return isReached;
}

int ScoreStar::BestScore(int level) { return kitProfile.level(level).bestScore; }
