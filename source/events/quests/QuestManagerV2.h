#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/DateTime.h"
#include "engine/RunState.h"

// Quests of the weekdays: won levels in a row bring more and more boosters to the start of the next ones. The booster
// jars (VivuzuDedidu) are climbed on Monday and Tuesday, shelf by shelf; the cookie jar (DivevidUzaziruvu) fills on
// Wednesday and Thursday, and a lost level empties it.
class QuestManagerV2 {
 public:
  enum class QuestType { VivuzuDedidu, DivevidUzaziruvu };

  static QuestManagerV2& Instance() { return OneARun<QuestManagerV2>(); }

  // It's the quest's day, and players see it: some still have to reach its level.
  bool IsQuestAvailable(QuestType quest) const;
  // This player takes part.
  bool IsActive(QuestType quest) const;
  std::optional<QuestType> CurrentQuestType() const;
  static int LevelToUnlock(QuestType quest);
  // Midnight after its last day.
  static DateTime EndDate(QuestType quest);

  int CurrentStep(QuestType quest) const;
  static int TotalStep(QuestType quest) { return static_cast<int>(Rewards(quest).size()); }
  // For each step what it brings, such as "bomb:1".
  static const std::vector<std::vector<std::string>>& Rewards(QuestType quest);

  // Remembers how a level went: 0 nothing, 1 won, 2 lost. One that was started counts as lost until it is won.
  void UpdateQuestStatus(int value);
  // Moves on by that, at home or with the next level.
  void UpdateStep(QuestType quest);

  // For developers: whatever the cloud says, until it is asked again.
  static void ForceSetActivation(QuestType quest, bool isActive);

 private:
  static void CheckResetStep(QuestType quest);
};
