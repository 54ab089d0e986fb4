#pragma once

#include <optional>
#include <string>
#include <vector>

#include "board/PlayingMode.h"
#include "foundation/kit/ComponentAssistant.h"
#include "session/boosters/IBooster.h"

// Runs the booster that the player armed, while the level waits, and charges it once its work is done.
class BoosterAssistant final : public ComponentAssistant<BoosterAssistant> {
 public:
  // Over when the board may go on. Nothing happens when the player owns none.
  Routine<> Run(Ref<IBooster> booster);
  // Puts it back, unless it has its target or works without one.
  void Cancel() const;

  // --- What the running booster tells
  // What the level does meanwhile, for all who ask, when it isn't just running a booster.
  std::optional<PlayingMode> boosterMode;
  // It has its target or was cancelled: too late for a change of mind.
  bool logicIsPlaying = false;

  // Those of each booster in the registry.
  static std::vector<std::vector<std::string>> RequriedLocalizationKeys();

 private:
  static void Charge(const IBooster& booster);
  void CleanUp();

  Ref<IBooster> currentLogic;
};
