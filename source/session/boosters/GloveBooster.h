/*
 * Adds the marking of targets and the hammer stroke to the choosing, cancelling and clean-up that
 * it inherits from TapBooster.
 */
#pragma once

#include "session/boosters/TapBooster.h"

// The hammer: breaks the tapped cell.
class GloveBooster final : public TapBooster {
 public:
  void Describe(Fields& f) override;

  Ref<ClipPlayer> hammerAnim;

 protected:
  std::string_view ReportName() const override { return "hammer"; }
  void ShowTargets(bool shown) override;
  Routine<> Work() override;
};
