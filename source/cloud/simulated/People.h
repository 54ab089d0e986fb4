#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "cloud/simulated/Person.h"

class Tree;

// Who keeps a small cloud alive. The tree answers users/ID/public for each of them, and for the cloud's own
// functions also the two values of users/ID/private that lists of friends show: whoever reads a player reads
// these in the same way.
namespace People {

// All 200 who play at that time, by their seats.
std::vector<Person> At(std::int64_t now);
// Also those who left since an earlier time.
std::vector<Person> Between(std::int64_t from, std::int64_t until);
// So many of them, or fewer, who fit; the same ones for the same `reason`.
std::vector<Person> Some(std::size_t count, const std::string& reason, std::int64_t now,
                         const std::function<bool(const Person&)>& fits);

// The league that a profile shows: that of the newest race in which they stand.
std::string League(const Tree& tree, const Person& person);
std::string LeaguePath(const Person& person);  // written when a race begins

}  // namespace People
