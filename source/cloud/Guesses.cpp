#include "cloud/Guesses.h"

#include <algorithm>

#include "cloud/Refusal.h"

namespace {
constexpr int freeFailures = 3;  // everybody mistypes
constexpr std::int64_t longestWait = 3'600'000;
}  // namespace

void Guesses::Check(const std::string& sender, std::int64_t now) const {
  const auto found = senders.find(sender);
  if (found != senders.end() && now < found->second.end) throw Refusal{429, "too many wrong passwords: wait a little"};
}

void Guesses::NoteFailure(const std::string& sender, std::int64_t now) {
  // Who has waited long enough to try again and didn't is forgotten.
  std::erase_if(senders, [now](const auto& known) { return known.second.end + longestWait < now; });
  Sender& guesser = senders[sender];
  const int more = std::min(++guesser.failures - freeFailures, 20);
  guesser.end = now + (more > 0 ? std::min<std::int64_t>(1000 << more, longestWait) : 0);
}
