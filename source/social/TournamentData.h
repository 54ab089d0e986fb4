#pragma once

#include <string>
#include <vector>

#include "session/Status.h"

// What earns points in a tournament: a statistic of won levels.
struct TournamentGameCondition {
  ::Status Status;
  std::string GetTargetSprite() const { return {}; }
};

struct TournamentTarget {
  std::vector<TournamentGameCondition> conditions;
};

// One tournament as this player sees it.
struct TournamentData {
  std::string id;
  std::vector<TournamentTarget> targets;
  std::vector<TournamentTarget> requirementTargets;
  bool joined = false;     // the player has an entry
  bool hasRoom = false;    // and was given a room of rivals
  bool IsTournamentInCountdown = false;
  bool IsTournamentOnGoing = false;
  bool IsTournamentEnded = false;
  bool IsMaxParticipantExceeded = false;
  std::string androidVersion = "0.0.0";  // the least version of the game
  bool requiredFBLogin = false;

  // --- The player's entry
  int place = -1;  // among the rivals, while it runs
  int rank = -1;   // the result
  bool hasClaimed = false;
  int numOfRoomParticipants = 0;

  // What counts for the player now, or none: to get a room of rivals there are targets of their own.
  const TournamentGameCondition* FirstCondition() const {
    const auto& current = IsTournamentInCountdown || !hasRoom ? requirementTargets : targets;
    return current.empty() || current.front().conditions.empty() ? nullptr : &current.front().conditions.front();
  }
};
