#pragma once

#include "session/boosters/TapBooster.h"

// Saws through the tapped row, from left to right.
class SawBooster final : public TapBooster {
 public:
  void Describe(Fields& f) override;

  Ref<ClipPlayer> sawAnim;

 protected:
  std::string_view ReportName() const override { return "saw"; }
  Routine<> Work() override;
};
