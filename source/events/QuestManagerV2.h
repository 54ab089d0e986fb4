#pragma once

#include <string>
#include <vector>

#include "engine/RunState.h"

// Quests of the weekdays: won levels in a row fill a jar and give boosters. None are held yet.
class QuestManagerV2 {
 public:
  enum class QuestType { VivuzuDedidu, DivevidUzaziruvu };

  static QuestManagerV2& Instance() { return OneARun<QuestManagerV2>(); }
  bool IsActive(QuestType) const { return false; }
  int CurrentStep(QuestType) const { return 0; }
  int TotalStep(QuestType) const { return 0; }
  // For each step its rewards, such as "bomb:1".
  std::vector<std::vector<std::string>> Rewards(QuestType) const { return {}; }
  void UpdateStep(QuestType) {}
  // For developers: whatever the cloud says.
  void ForceSetActivation(QuestType, bool /*isActive*/) {}
  // 0 nothing, 1 won, 2 a level was started.
  void UpdateQuestStatus(int) {}
};
