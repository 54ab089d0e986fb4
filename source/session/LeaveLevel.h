#pragma once

#include "engine/Component.h"

// The way home out of the empty level screen.
class LeaveLevel final : public Component {
 public:
  void Describe(Fields& f) override;
  void Leave();
};
