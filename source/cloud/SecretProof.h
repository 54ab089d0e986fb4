#pragma once

#include <cstddef>
#include <string>

// How a game finds out whether a cloud knows a session's secret without telling it: it gives a random word and how the
// secret's hash begins, and the cloud answers a hash of the word and all of that one.
//
// Where the connection ends is part of it. Else a false cloud could ask the true one and pass its answer on.
namespace SecretProof {

constexpr std::size_t mostAsked = 20;  // secrets at once

std::string HashOf(const std::string& secret);
// As much of the hash as a game tells.
std::string BeginningOf(const std::string& hash);
bool IsBeginning(const std::string& text);
// The place is the cloud's end of the connection, as in "192.168.1.5:8080".
std::string Of(const std::string& word, const std::string& place, const std::string& hash);

}  // namespace SecretProof
