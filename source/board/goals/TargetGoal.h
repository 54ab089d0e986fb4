#pragma once

#include "board/goals/ILevelGoal.h"

class CollectionEffect;
class ISlotContent;

// Base of the goals that count contents of one kind. Without a number they ask for all on the board.
class TargetGoal : public ILevelGoal {
 public:
  void Describe(Fields& f) override;
  bool IsComplete() override;
  int GetCurrentTargetLeft() override { return realCount; }
  std::vector<TargetCounter*> GetCurrentCounters(SessionInfo& session) override;
  std::vector<TargetCounter*> GetPreviewCounters(ILevelGoal& goal, LevelDesign& design, LevelGoalInfo& info,
                                                 PreviewType type) override;
  void ShowValue(TargetCounter& counter) override;
  int GetAssess(Slot& slot) override;
  void Serialize(XmlElement element) const override;
  void Deserialize(XmlElement element, LevelGoalInfo& info) override;

  // Templates: its counter, the icon that flies there, and what counts.
  Ref<TargetCounter> counter;
  Ref<CollectionEffect> collectionEffect;
  Ref<ISlotContent> target;
  bool toDestroyAllTargets = false;

  int count = 0;      // still to be counted, as shown: falls when an icon lands
  int realCount = 0;  // falls at once

 protected:
  void ReadCount(LevelGoalInfo& info);
  // An event brought this content: counts it if it is one of the goal's.
  void OnContent(ISlotContent* content);
  // Whether a live target still has to be counted.
  virtual bool IsLeft(const ISlotContent& content) const;
  // How far the window of a deep level has to go until the highest target stands in its third row; 0
  // while it shows one.
  int RowsToTarget() const;

  Ref<TargetCounter> liveCounter;

 private:
  int CountLeft() const;
};
