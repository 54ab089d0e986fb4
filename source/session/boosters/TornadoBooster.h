#pragma once

#include "session/boosters/TapBooster.h"

// The pinwheel: its wind mixes all chips anew. Where the player taps doesn't matter.
class TornadoBooster final : public TapBooster {
 public:
  std::vector<std::string> RequriedLocalizationKeys() const override;
  std::string MixingLocalizedKey() const { return KeyOf("booster/item/{0}/mixing"); }

 protected:
  std::string_view ReportName() const override { return "shuffle"; }
  Routine<> Work() override;
};
