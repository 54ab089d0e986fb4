#pragma once

#include <string>

struct Work;

// Simulated people who become a player's friends.
namespace Neighbours {

// After a won level: who has no friends that still play gets three; the first time with a letter that introduces them
// and a present.
void Welcome(const Work& work, const std::string& player);
// The player made a link that invites friends: on each such day somebody new to the game comes by it, unless a real
// person does.
void Invite(const Work& work, const std::string& player);
void Came(const Work& work, const std::string& player);

}  // namespace Neighbours
