#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "board/Status.h"
#include "engine/DateTime.h"
#include "engine/OrderedMap.h"
#include "foundation/RegularData.h"

class Fields;

// What the cloud tells of tournaments, as JSON by the members' names:
//   tournament/settings/ID                                   a TournamentSetting
//   tournament/ID/players/PLAYER                             a UserTournamentData
//   tournament/ID/rooms/TYPE/roomIds/ROOM/players/PLAYER     the same, as the rivals in the room see it
//   tournament/ID/participantsCount

// From the lowest to the highest.
enum class TournamentLeague : std::uint8_t { Wooden, Bronze, Silver, Gold, Emerald, Sapphire };

// A test of the last levels, as in "destroy_tile_red >= 40".
struct TournamentGameCondition {
  std::string target = "0";
  int consecutive = 0;  // so many levels before the last one have to pass, too

  struct Test {
    ::Status status;
    std::string comparison;
    int value;
  };
  // None when the text can't be read.
  std::optional<Test> Read() const;
  ::Status Status() const { return Read().value().status; }
  // What is counted, shown beside the count: the icon's name, or none.
  std::string GetTargetSprite() const;
  void Describe(Fields& f);
};

// One way to earn points.
struct TournamentTarget {
  std::vector<TournamentGameCondition> conditions;
  std::string progressGain;  // "value", "target" or a number

  void Describe(Fields& f);
};

// What stands before a tournament: points of another kind, or a price.
struct TournamentRequirements {
  std::vector<TournamentTarget> tournamentTargetRequirements;
  std::vector<std::string> tournamentCostRequirements;

  std::vector<RegularData> CostData() const;  // none when it's free
  void Describe(Fields& f);
};

struct TournamentPrize {
  std::string rank;  // "3" or "4-10"
  std::vector<std::string> prizes;

  bool IsPrizeInRange(int place) const;
  void Describe(Fields& f);
};

struct TournamentProgressPrize {
  std::string target;  // in points
  std::vector<std::string> prizes;

  int GetProgressTarget() const;
  std::vector<RegularData> PrizesData() const;
  void Describe(Fields& f);
};

struct TournamentSetting {
  DateTime countdownStartDate, startDate;
  DateTime closeDate;  // of the registration; the same as the end when it never closes
  DateTime endDate;
  std::string id;  // the node's name
  std::string androidVersion = "0.0.0", iosVersion = "0.0.0";
  std::vector<TournamentTarget> targets;
  TournamentRequirements tournamentRequirements;
  int progressRequiredToJoin = 0;
  int maxParticipant = -1;
  std::string type;
  std::vector<TournamentProgressPrize> tournamentProgressPrizes;
  std::vector<TournamentPrize> tournamentPrizes;
  OrderedMap<std::string, int> rewardReduceRate;  // percent of the prizes, by league
  std::string name, badgeUrl;
  bool saveToPlayerData = false;
  bool requiredFBLogin = false;

  bool IsMini() const { return id.find("mini_tournament") != std::string::npos; }
  bool IsDesigner() const { return type == "designer"; }
  void Describe(Fields& f);
};

// A player in one tournament.
struct UserTournamentData {
  int rank = -1;  // once it has ended and all were ranked
  std::string userId;
  std::string room;  // "KEY|TYPE", where the type is a league or a range of levels; empty until the player has joined
  int progress = 0;
  std::string facebookId, playerName;
  bool hasClaimed = false, hasJoined = false, hasFreeDecor = false;
  std::string currentLeague;
  int progressClaimed = 0;  // progress prizes that were paid
  std::string profileFaceName;

  std::string RoomType() const { return room.substr(std::min(room.find('|') + 1, room.size())); }
  void Describe(Fields& f);
};

// --- The month's list. Its settings lie at tournament/leaderboard/ID, as in "january_2027".

struct LeaderboardSetting {
  DateTime startDate, endDate;
  std::string id;
  std::string androidVersion = "0.0.0", iosVersion = "0.0.0";
  std::string name;
  bool internalTesting = false;
  std::vector<TournamentPrize> leaderboardPrizes;

  void Describe(Fields& f);
};

struct UserLeaderboardData {
  int rank = -1;
  std::string id;
  int progress = 0;
  std::string facebookId, name;
  bool hasFreeDecor = false;
  int prevRank = -1;
  std::string profileFaceName;

  void Describe(Fields& f);
};

struct LeaderboardData {
  bool previous = false;
  std::optional<std::vector<UserLeaderboardData>> leaderboard;  // the best first; none before there are any
  std::optional<UserLeaderboardData> currentPlayerData;
  int currentPlayerRank = -1;

  void Describe(Fields& f);
};
