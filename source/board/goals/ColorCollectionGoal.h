#pragma once

#include "board/ItemColor.h"
#include "board/goals/ILevelGoal.h"
#include "engine/OrderedMap.h"

class CollectionEffect;
class ISlotContent;
class TargetCounterColor;

// Asks for a number of chips of some colours. A chip counts when its icon has landed.
class ColorCollectionGoal final : public ILevelGoal {
 public:
  void Describe(Fields& f) override;
  bool IsComplete() override;
  int GetCurrentTargetLeft() override;
  std::vector<TargetCounter*> GetCurrentCounters(SessionInfo& session) override;
  std::vector<TargetCounter*> GetPreviewCounters(ILevelGoal& goal, LevelDesign& design, LevelGoalInfo& info,
                                                 PreviewType type) override;
  void SetInfo(LevelGoalInfo& info, SessionInfo& session) override;
  void ShowValue(TargetCounter& counter) override;
  int GetAssess(Slot& slot) override;
  void Serialize(XmlElement element) const override;
  void Deserialize(XmlElement element, LevelGoalInfo& info) override;

  int GetColorVariant() const { return static_cast<int>(colorTarget.size()); }

  Ref<TargetCounterColor> counter;  // templates
  Ref<CollectionEffect> collectionEffect;
  OrderedMap<ItemColor, int> colorTarget;  // still needed, by the colours of this session

 private:
  void OnContentDestroyed(ISlotContent* content);
  TargetCounterColor* MakeColorCounter(ItemColor color);
  OrderedMap<ItemColor, Ref<TargetCounterColor>> colorCounters;
};
