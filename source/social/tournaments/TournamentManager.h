#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "board/GameStatus.h"
#include "engine/Callback.h"
#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/OrderedMap.h"
#include "engine/Tween.h"
#include "social/tournaments/TournamentData.h"

// All that the game knows of tournaments and of the month's list. It hears of their settings from the cloud, decides
// which ones concern the player, and counts won levels for them.
class TournamentManager final : public Component {
 public:
  static constexpr int LEVEL_TO_UNLOCK_MINI_TOURNAMENT = 5, LEVEL_TO_UNLOCK_REG_TOURNAMENT = 29,
                       LEVEL_TO_UNLOCK_LEADERBOARD = 29;
  static constexpr int LEVEL_TO_SHOW_MINI_TOURNAMENT = 2, LEVEL_TO_SHOW_REG_TOURNAMENT = 19,
                       LEVEL_TO_SHOW_LEADERBOARD = 19;

  // May be asked again: without a cloud there is nothing to hear yet.
  void Init(Callback<bool> onComplete);
  bool IsInitialized = false;

  // --- Tournaments. Windows share them, so that one can still close when its tournament is over.
  using Shared = std::shared_ptr<TournamentData>;
  OrderedMap<std::string, Shared> tournamentDataDict;
  Shared GetTournamentData(const std::string& id) const;
  // Those that the player is shown.
  std::vector<Shared> GetAllTournamentData() const;
  void RemoveTournamentData(const std::string& id) { tournamentDataDict.erase(id); }
  static bool HasUnlocked(const TournamentSetting& tournament);
  // Those for which levels count, as the player knows: a locked one only gathers what is asked for to get in.
  std::vector<Shared> GetEarning() const;
  bool IsAnyTournamentActive() const;  // that the player has an entry in
  // Of all that have an entry of the player's, with commas between; the first one's points, or -1.
  std::string GetAllTournamentID() const;
  std::string GetAllTournamentScore() const;
  int GetOneTournamentScore() const;

  Event<const TournamentData&> NewTournamentAdded;
  Event<const TournamentData&> NewTournamentCountdownStarted;  // one that was announced begins
  Event<const TournamentData&> TournamentUserDataFetched;
  Event<const TournamentData&> MyTournamentDataChanged;

  // --- What the home has still to show
  std::vector<std::string> gonnaShowTournamentId;  // that got points
  // The place that the player saw last, and in which tournament; -1 when none was seen.
  int PrevRank(const std::string& id) const { return id == prevRankId ? prevRank : -1; }
  void SetPrevRank(const std::string& id, int place) { prevRankId = id, prevRank = place; }

  // --- Points (TournamentPoints.cpp)
  // After a won level: counts it for the tournaments that the player is in.
  void AddProgressIfConditionMet(bool addBonus);
  int wonPoints = 0;      // by the last level, with the bonus
  std::string wonTarget;  // the picture of what they were counted for
  // Those that were won in this run before the cloud told that the player is in this race.
  void CountEarlierLevels(TournamentData& race);
  // They belong to another record.
  void ForgetLevels() { wonLevels.clear(); }
  // What the running level has brought for the first tournament that it brings something for.
  std::optional<Status> GatheredInLevel() const;
  // Finished rooms bring more points.
  int GetCurrentBonusPointPercentage() const;
  int GetBonusPointValue(int value) const { return value * GetCurrentBonusPointPercentage() / 100; }

  // --- The month's list
  OrderedMap<std::string, LeaderboardSetting> leaderboardSettingDict;
  bool AreMonthsAwaited() const;  // the cloud hasn't told them yet
  // This month's, or last month's while there is a prize to claim or this one hasn't begun.
  const LeaderboardSetting* GetCurrentLeaderboardSetting() const;
  static std::string LeaderboardId(int monthsBack);
  std::vector<LeaderboardSetting> GetAllLeaderboardSettings() const;
  std::vector<LeaderboardSetting> GetAvailableLeaderboardSettings() const;  // those whose month it is
  bool IsAnyLeaderboardActive() const { return !GetAvailableLeaderboardSettings().empty(); }

 private:
  struct WonLevel {
    std::vector<GameStatus::Counts> played;  // it and those before it
    bool addsBonus = false;
  };
  std::vector<WonLevel> wonLevels;  // in this run
  int Count(const WonLevel& level, TournamentData& tournament);

  std::vector<Shared> Entered() const;  // in which the player has an entry
  void Listen(bool forTesters);
  void OnTournament(const std::string& id, const std::string& json);
  void OnLeaderboard(const std::string& id, const std::string& json);
  void FixPlayerData();

  std::map<std::string, Tween> starts;
  int monthsListener = 0;
  int prevRank = -1;
  std::string prevRankId;
};

TournamentManager& Tournaments();
