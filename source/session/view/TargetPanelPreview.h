#pragma once

#include "board/goals/PreviewType.h"
#include "session/view/TargetPanel.h"

// The same row on other screens, for the selected level or the running one.
class TargetPanelPreview final : public TargetPanel {
 public:
  void Describe(Fields& f) override;

  PreviewType type = PreviewType::Target;

 protected:
  std::vector<TargetCounter*> EmitCounters() override;
};
