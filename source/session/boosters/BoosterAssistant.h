#pragma once

#include <optional>

#include "foundation/kit/ComponentAssistant.h"
#include "session/boosters/IBooster.h"
#include "session/rules/PlayingMode.h"

// Runs the booster that the player armed. There are none yet.
class BoosterAssistant final : public ComponentAssistant<BoosterAssistant> {
 public:
  // What the level does meanwhile, for all who ask, when it isn't just running a booster.
  std::optional<PlayingMode> boosterMode;

  Routine<> Run(Ref<IBooster>) { co_return; }
};
