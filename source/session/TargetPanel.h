#pragma once

#include <utility>
#include <vector>

#include "engine/Component.h"

class ILevelGoal;
class TargetCounter;

// The row of goal counters beside the board. It makes new ones each time it is enabled.
class TargetPanel : public Component {
 public:
  void OnEnable() override;

  void HideCounters(bool immediate);
  void ShowCounters();

  std::vector<Ref<TargetCounter>> counters;

 protected:
  virtual std::vector<TargetCounter*> EmitCounters();

 private:
  void LinkDependencies();
  // The first counters that each goal got.
  std::vector<std::pair<Ref<ILevelGoal>, std::vector<Ref<TargetCounter>>>> allCounter;
};
