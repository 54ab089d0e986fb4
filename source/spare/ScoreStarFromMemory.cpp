/*
 * Turns the profile's best score of a level into a number of stars and shows the sprite for it,
 * each time the component is enabled. Resresh has to be called again if the level or the score
 * changes while it is shown.
 */
#include "spare/ScoreStarFromMemory.h"

#include "board/levels/LevelAssistant.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Sprite.h"
#include "engine/SpriteRenderer.h"
#include "spare/CurrentUser.h"

template struct Registered<ScoreStarFromMemory>;

void ScoreStarFromMemory::Describe(Fields& f) {
  f("level", level)("oneStar", oneStar)("twoStar", twoStar)("threeStar", threeStar);
  f("image", image)("srenderer", srenderer);
}

int ScoreStarFromMemory::HowManyStars(int level) {
  const auto design = LevelAssistant::main ? LevelAssistant::main->GetDesign(level) : nullptr;
  const User* player = CurrentUser::main();
  // Without a design there are no limits to compare with, so the level counts as having no stars.
  if (!design || !player) return 0;
  const int best = player->GetScore(level);
  // Each limit that is passed adds one star. With limits of 100, 200 and 300, a score of 250 gives
  // 2 stars, and exactly 200 gives only 1.
  return (best > design->firstStarScore) + (best > design->secondStarScore) + (best > design->thirdStarScore);
}

void ScoreStarFromMemory::Resresh() {
  // The number of stars is the index, so the empty first place stands for no stars.
  const ::Sprite* const sprites[] = {nullptr, oneStar, twoStar, threeStar};
  const ::Sprite* sprite = sprites[HowManyStars()];
  if (image) {
    image->SetEnabled(sprite != nullptr);
    image->sprite = sprite;
  }
  if (srenderer) srenderer->sprite = sprite;
}
