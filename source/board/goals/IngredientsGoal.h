#pragma once

#include "board/goals/ILevelGoal.h"

class CollectionEffect;
class ISlotContent;

// Asks to bring ingredients down to the slots that take them.
class IngredientsGoal final : public ILevelGoal {
 public:
  void Describe(Fields& f) override;
  bool IsComplete() override { return *targetCount < 1; }
  int GetCurrentTargetLeft() override { return *targetCount; }
  std::vector<TargetCounter*> GetCurrentCounters(SessionInfo& session) override;
  std::vector<TargetCounter*> GetPreviewCounters(ILevelGoal& goal, LevelDesign& design, LevelGoalInfo& info,
                                                 PreviewType type) override;
  void SetInfo(LevelGoalInfo& info, SessionInfo& session) override;
  void ShowValue(TargetCounter& counter) override;
  int GetAssess(Slot& slot) override;
  void Serialize(XmlElement element) const override;
  void Deserialize(XmlElement element, LevelGoalInfo& info) override;

  // Still to bring down, and how many may be on the board at once.
  static inline RunState<int> targetCount;
  static inline RunState<int> activeCount;

  Ref<TargetCounter> counter;  // templates
  Ref<CollectionEffect> collectionEffect;

 private:
  void OnContentDestroyed(ISlotContent* content);
  Ref<TargetCounter> liveCounter;
};
