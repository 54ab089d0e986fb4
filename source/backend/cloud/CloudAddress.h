#pragma once

#include <string>

namespace CloudAddress {

constexpr const char* own = "own";  // the cloud that runs within the game

// An address in the one spelling that it has however somebody typed it: "HOST:80/" is "http://host". What is no
// address, as the name of the game's own cloud, stays.
std::string Spell(const std::string& typed);

}  // namespace CloudAddress
