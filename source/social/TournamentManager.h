#pragma once

#include <string>
#include <vector>

#include "engine/Callback.h"
#include "engine/Component.h"
#include "engine/Event.h"
#include "social/TournamentData.h"

// Tournaments that the player can join. None are held yet.
class TournamentManager final : public Component {
 public:
  void Init(Callback<bool> onComplete) { onComplete(true); }
  bool IsInitialized = false;

  std::vector<TournamentData> all;
  std::vector<TournamentData> GetAllTournamentData() const { return all; }
  // Tells how the player stands in that one.
  void LoadMyProgress(const std::string& id, Callback<const TournamentData&> onLoaded) const {
    for (const TournamentData& tournament : all)
      if (tournament.id == id) onLoaded(tournament);
  }
  int prevRank = -1;  // the place that the player saw last
  Event<const TournamentData&> NewTournamentCountdownStarted;
  Event<const TournamentData&> TournamentUserDataFetched;
  Event<const TournamentData&> MyTournamentDataChanged;
  int GetCurrentBonusPointPercentage() const { return 0; }
  // After a won level: counts it for the tournaments that the player joined.
  void AddProgressIfConditionMet(bool /*addBonus*/) {}
};
