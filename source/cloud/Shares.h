#pragma once

#include <cstdint>
#include <string>

#include "cloud/Work.h"

// Guests cost nothing, so a limit for each player stops nobody who wants to decide alone what all see: votes, points,
// the list of teams. That is shared out by address, and a school is one address:
//   if (!Shares::Take(call, call.sender, "teams", 20, Shares::Tomorrow(call))) throw Refusal{429, "..."};
namespace Shares {

// One of so many that there are for an address, or a player, until that time. False when all are taken; an empty
// address has no limit. `what` is the name of one node.
bool Take(const Work& work, const std::string& whose, const std::string& what, int most, std::int64_t end);
std::int64_t Tomorrow(const Work& work);

}  // namespace Shares
