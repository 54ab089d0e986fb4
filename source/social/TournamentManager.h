#pragma once

#include <vector>

#include "engine/Callback.h"
#include "engine/Component.h"
#include "social/TournamentData.h"

// Tournaments that the player can join. None are held yet.
class TournamentManager final : public Component {
 public:
  void Init(Callback<bool> onComplete) { onComplete(true); }
  bool IsInitialized = false;

  std::vector<TournamentData> GetAllTournamentData() const { return {}; }
  int GetCurrentBonusPointPercentage() const { return 0; }
  // After a won level: counts it for the tournaments that the player joined.
  void AddProgressIfConditionMet(bool /*addBonus*/) {}
};
