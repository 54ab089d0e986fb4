/*
 * Fills the achievements window on its first frame, with one copy of row for each achievement in
 * the table.
 */
#include "social/achievements/WAchievement.h"

#include <numeric>
#include <vector>

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Rows.h"
#include "social/achievements/AchievementItemController.h"
#include "social/achievements/Achievements.h"

template struct Registered<WAchievement>;

void WAchievement::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("row", row);
}

void WAchievement::OnFirstFrame() {
  std::vector<int> all(Achievements::Instance().Rows().size());
  // The numbers 0, 1, 2 and so on are the indexes that GetRow takes, so each copy's Init finds its
  // own achievement.
  std::iota(all.begin(), all.end(), 0);
  FillRows(*row, all, [](SceneObject& copy, int index) { copy.Get<AchievementItemController>()->Init(index); });
}
