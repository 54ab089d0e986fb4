#pragma once

#include <string>
#include <vector>

#include "engine/Callback.h"
#include "engine/Component.h"

// Puts the boosters onto the board that the player chose before the level or gained in it. There are
// none yet.
class FieldBoosters final : public Component {
 public:
  // Before play starts, and when it goes on after bought moves.
  Routine<> AddHeadStartBooster() { co_return; }
  // Each text is a count and a name: "1 drill".
  void SummonBooster(std::vector<std::string>, Callback<> onComplete) { onComplete(); }

  // The tutorials that hand the player a first booster, by dialogue.
  void TutorialBoosterCall(int /*dialogue*/) {}
  void TweenBooster(int /*dialogue*/) {}

  // Offers one for an ad when few moves are left.
  void ShowBoosterAdsButton() {}
};
