#pragma once

#include "session/boosters/TapBooster.h"

// The scraper: clears the tapped column at one stroke.
class TrowelBooster final : public TapBooster {
 public:
  void Describe(Fields& f) override;

  Ref<ClipPlayer> trowelAnim;

 protected:
  std::string_view ReportName() const override { return "scraper"; }
  Routine<> Work() override;
};
