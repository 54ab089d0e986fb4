// Where classes of the game would show the kit's profile.

#include "board/SessionInfo.h"
#include "economy/boosters/ItemCounter.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "session/view/ScoreStar.h"
#include "spare/CurrentUser.h"

// Shows how many of its item the current profile has, or 0 while there is no profile. The text
// must be on the same object.
void ItemCounter::Refresh() {
  CurrentUser* const user = CurrentUser::main();
  object->Get<Text>()->SetText(std::to_string(user ? user->Item(itemID) : 0));
}

// A level that was never played and a missing profile both give 0.
int ScoreStar::BestScore(int level) {
  const User* player = CurrentUser::main();
  return player ? player->GetScore(level) : 0;
}

// Builds lines of a label and a number about this session and about the player's history with its
// level. Without a profile the history is all from an empty statistic.
std::vector<std::string> SessionInfo::SessionEventKeys() const {
  CurrentUser* player = CurrentUser::main();
  // The statistic is a copy. For a level that isn't in the map yet, the square brackets add an
  // empty entry to the profile.
  const User::LevelStatistic statistic = player ? player->sessions[Level()] : User::LevelStatistic();
  const std::pair<const char*, int> numbers[] = {
      {"Level Number:", Level()},
      {"Score:", score},
      {"Best Score:", statistic.bestScore},
      {"Total Session Count:", player ? player->sessionCount : 0},
      {"Session Count:", statistic.totalCount},
      {"Successed Count:", statistic.successedCount},
      {"Failed Count:", statistic.failedCount},
      {"Escaped Count:", statistic.escapedCount},
  };
  std::vector<std::string> lines;
  // The number follows its label without a space, as in "Score:120".
  for (const auto& [name, number] : numbers) lines.push_back(name + std::to_string(number));
  return lines;
}
