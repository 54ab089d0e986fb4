#pragma once

#include <cstdint>
#include <map>
#include <nlohmann/json_fwd.hpp>
#include <set>
#include <string>

#include "cloud/Tree.h"
#include "cloud/Work.h"

// The rivals in the rooms of a tournament, for whoever puts players into them. A room is given by the path of
// its node, "tournament/ID/rooms/TYPE/roomIds/ROOM". From its opening until its end the rows of its rivals
// stand below its "players" whenever that is read, beside those of real players, which are written there.
namespace Races {

struct Terms {
  std::string league;     // the player's, as in "Silver"
  std::string statistic;  // that counts, as in "destroy_tile_any"
  std::int64_t end = 0;   // of the tournament, in milliseconds since 1970
};
// All that has to be written when a room opens for the player who joins.
Tree::Values Open(const Tree& tree, const std::string& room, const std::string& player, const Terms& terms,
                  std::int64_t now);
// One of the few places that an address has in a room: guests of one could push down all others there. False when all
// are taken.
bool TakePlace(const Work& work, const std::string& room, const std::string& sender);
// One of these rooms where the player may still take a rival's place: early, and among players of a like pace. Empty
// when there is none. Whoever asks lets the player in.
std::string FindPlace(const Work& work, const std::set<std::string>& rooms, const std::string& player,
                      const std::string& sender);

// Places by id, from rows with their "progress": equal points share one, and who has none is last.
std::map<std::string, int> Ranks(const nlohmann::json& players);
// All that has to be written for a room at its end, half a minute after the tournament's: the final rows of
// everybody, and "rank" in these and in the entries of the real players. Points written later change nothing.
constexpr std::int64_t untilRanks = 30'000;
Tree::Values Finish(const Tree& tree, const std::string& room);
// The same for a room that came to its end before its time.
Tree::Values Reopen(const Tree& tree, const std::string& room);

}  // namespace Races
