#pragma once

#include "session/boosters/TapBooster.h"

// Rolls over the tapped row and its neighbours. Players have none, so it has no template.
class PaintRollerBooster final : public TapBooster {
 public:
  void Describe(Fields& f) override;

  Ref<ClipPlayer> sawAnim;

 protected:
  std::string_view ReportName() const override { return "paintroller"; }
  Routine<> Work() override;
};
