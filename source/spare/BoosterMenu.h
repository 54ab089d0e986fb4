#pragma once

#include "foundation/kit/ComponentAssistant.h"

// A choice of boosters before the board is built; its buttons call it.
class BoosterMenu final : public ComponentAssistant<BoosterMenu> {
 public:
  void Describe(Fields& f) override;
  void StartLevel();
};
