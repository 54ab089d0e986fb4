#pragma once

#include <vector>

#include "engine/Component.h"

class TargetCounter;

// The row of goal counters beside the board. It makes new ones each time it is enabled.
class TargetPanel : public Component {
 public:
  void OnEnable() override;

  void HideCounters(bool immediate);
  void ShowCounters(bool immediate = false);

  std::vector<Ref<TargetCounter>> counters;

 protected:
  virtual std::vector<TargetCounter*> EmitCounters();
};
