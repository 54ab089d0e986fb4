#pragma once

#include <nlohmann/json_fwd.hpp>
#include <string>

class Tree;

// What the cloud's features have to know of the lists of friends, of which each player has one.
namespace Friends {

// Where a player's list has its entry of another.
std::string Entry(const std::string& player, const std::string& other);
// What that entry says: name, level, account, level of the challenges, version of the game, and face. Null when
// there is no such player.
nlohmann::json Describe(const Tree& tree, const std::string& id);

}  // namespace Friends
