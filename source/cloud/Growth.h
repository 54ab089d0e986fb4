#pragma once

#include <cstdint>
#include <string>
#include <unordered_map>

// What each address adds to the cloud's disk: a full one would stop everybody. Guests cost nothing and a school is one
// address, so there's no fixed number; but in an hour nobody gets more than a part of what is left. Each address that
// fills its part leaves a smaller one to the next, and the disk never ends.
class Growth {
 public:
  // Throws a Refusal if that is too much.
  void Add(const std::string& address, std::int64_t bytes, std::int64_t bytesLeft, std::int64_t now);

 private:
  std::unordered_map<std::string, std::int64_t> added;  // in this hour, by address
  std::int64_t hourEnd = 0;
};
