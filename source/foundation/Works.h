#pragma once

#include <compare>
#include <cstdint>
#include <map>
#include <string>

// When each device last did something in a record that nobody gives up unasked, such as a level or furniture, in
// milliseconds. By it one record is known to follow another, whatever the clocks say; if each has something that the
// other lacks, the two were played apart.
using Works = std::map<std::string, std::int64_t>;
// Stands among the devices for all that was done in games which didn't know of works yet.
inline constexpr const char* olderGames = "older";

// Greater: `one` has all of `other`, and more.
std::partial_ordering Compare(const Works& one, const Works& other);
// Both of them count as known.
Works Join(Works one, const Works& other);
// Of that device; 0 for none.
std::int64_t LastOf(const Works& works, const std::string& device);
