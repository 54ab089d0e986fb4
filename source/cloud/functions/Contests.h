#pragma once

#include <cstdint>
#include <nlohmann/json.hpp>
#include <optional>
#include <string>

class Tree;
struct Work;

// Design contests: who designs and votes there, and what it brings.
//
// freeDecor/votingGP/settings/ID       the one that runs, as games read it, and its twin for testers
// freeDecor/votingGP/ID/submissions    a row for each design: {"totalViews", "voteCount", "starRate"}, whose stars
//                                      are negative so that the best come first
// freeDecor/votingGP/ID/claimedPlayers who took the prizes
namespace Contests {

// A player at that address hands a design in; refused when none are taken. Its stars follow from the pieces as they
// stand now.
void Enter(const Work& work, const std::string& player, const std::string& sender, const std::string& contest);

// The painted room that a picture of a simulated player shows, as in "beach_7"; empty for real ones' pictures. Paths:
// "voting_submissions/PLAYER/CONTEST.jpg" and "free_decor_screenshot/_v2/PLAYER/free_decor_visit_image.jpg".
std::string PaintedRoom(const std::string& path);
// A simulated player's own room can be visited: some of them are painted.
bool HasPaintedHome(const std::string& player);

// Who won the last contest that is decided, for the start screen: "playerId", "playerName", "profileFaceName",
// "facebookId", "votingId" and "votingName". None on a cloud that has no contests.
std::optional<nlohmann::json> LastWinner(const Tree& tree, std::int64_t now);

}  // namespace Contests
