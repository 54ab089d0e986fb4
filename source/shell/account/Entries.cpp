/*
 * Gathers from one record which races and contest its player has joined, and merges that into
 * another record. Both forms of Of lead to the same fields, the one for a cloud copy by reading
 * its two JSON parts into a temporary PlayerData. AddTo then changes only the record it is given,
 * and what that one has joined besides stays.
 */
#include "shell/account/Entries.h"

#include <algorithm>
#include <cstdlib>
#include <utility>
#include <vector>

#include "backend/cloud/PlayerParts.h"
#include "engine/Json.h"
#include "foundation/DataTexts.h"
#include "foundation/PlayerData.h"

Entries Entries::Of(const PlayerData& player) {
  Entries entries;
  entries.smallRace = player.privateData.miniTournamentJoined;
  entries.races = player.publicData.tournamentParticipated;
  // Without a submitted design the contest stays empty, and AddTo then leaves the other record's
  // contest alone.
  if (player.publicData.hasSubmitFreeDecorVoting) entries.contest = player.privateData.currentVotingId;
  return entries;
}

Entries Entries::Of(const PlayerParts& copy) {
  PlayerData player;
  Json::Read(copy.privateJson, player.privateData);
  Json::Read(copy.publicJson, player.publicData);
  return Of(player);
}

// The year and the week of "attic_2027_9".
static std::pair<int, int> WeekOf(const std::string& contest) {
  const std::vector<std::string> parts = Utilities::Split(contest, "_");
  // Counted from the end, so the name may contain "_" itself. Anything shorter gives {0, 0}, which
  // comes before every real week.
  if (parts.size() < 3) return {};
  return {std::atoi(parts[parts.size() - 2].c_str()), std::atoi(parts.back().c_str())};
}

// Whoever has begun a later design goes on with that.
void Entries::AddTo(PlayerData& player) const {
  std::string& joined = player.privateData.miniTournamentJoined;
  joined = std::max(joined, smallRace);  // the names end with the day
  // For a race that both records know, the number from these entries replaces the other.
  for (const auto& [id, times] : races) player.publicData.tournamentParticipated[id] = times;
  std::string& designed = player.privateData.currentVotingId;
  // Compared as numbers: {2027, 9} comes before {2027, 10}, while as text "9" would come after
  // "10". In the same week these entries win, so the flag below is set for a contest that both
  // know.
  if (contest.empty() || WeekOf(contest) < WeekOf(designed)) return;
  designed = contest;
  player.publicData.hasSubmitFreeDecorVoting = true;
}
