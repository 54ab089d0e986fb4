/*
 * Fills one row of the achievements from two sources: the table gives the texts, goals and
 * rewards, the player's save gives the steps reached and the count. Init sets which achievement it
 * is, and UpdateView can then be called again whenever the save has changed.
 */
#include "social/achievements/AchievementItemController.h"

#include <algorithm>

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/SceneObject.h"
#include "engine/Slider.h"
#include "engine/Text.h"
#include "foundation/DataTexts.h"
#include "foundation/SaveManager.h"
#include "foundation/Utilities.h"
#include "shell/Core.h"
#include "social/achievements/Achievements.h"

template struct Registered<AchievementItemController>;

namespace {
// A save may hold fewer entries than the table has rows; what is missing counts as 0. The index
// must not be negative.
int At(const std::vector<int>& values, int index) {
  return index < static_cast<int>(values.size()) ? values[static_cast<std::size_t>(index)] : 0;
}
}  // namespace

void AchievementItemController::Describe(Fields& f) {
  f("title", title)("description", description)("picture", picture)("lock", lock)("stars", stars);
  f("progress", progress)("prize", prize)("prizeAmount", prizeAmount);
}

void AchievementItemController::Init(int index) {
  idx = index;
  UpdateView();
}

void AchievementItemController::UpdateView() {
  const Core& core = *Core::Instance();
  const PrivateData& player = SaveManager::privateData();
  // GetRow gives null for an unknown index, so idx has to be a row of the table.
  const AchievementsRow& row = *Achievements::Instance().GetRow(idx);
  const int reached = At(player.achievementState, idx), count = At(player.achievementCounter, idx);
  picture->SetActive(reached >= 1);
  lock->SetActive(reached < 1);
  for (int i = 0; SceneObject * star : stars->Children())
    star->Get<Image>()->sprite = core.PictureOf(i++ < reached ? "star_active" : "star_inactive");

  // The next goal is shown, and after the last step the last one stays: with five targets, reached
  // 5 gives step 4. Target must not be empty, or size() - 1 would wrap.
  const auto step = std::min<std::size_t>(static_cast<std::size_t>(reached), row.Target.size() - 1);
  const std::string goal = std::to_string(row.Target[step]);
  picture->Get<Image>()->sprite = core.PictureOf(Utilities::TitleCaseToSnakeCase(row.TextureName));
  title->SetText(row.TextureName);
  description->SetText(Utilities::Replace(row.Description, "{0}", goal));
  // Divided as floats, since whole numbers would give 0 until the goal is reached.
  progress->SetValue(static_cast<float>(count) / static_cast<float>(row.Target[step]));
  progress->object->GetBelow<Text>()->SetText(std::to_string(count) + "/" + goal);
  // "gem:3" gives the picture "gem" and the amount "3"; at() throws if the colon is missing.
  const std::vector<std::string> reward = Utilities::Split(row.Reward[step], ":");
  prize->sprite = core.PictureOf(reward.at(0));
  prizeAmount->SetText(reward.at(1));
}
