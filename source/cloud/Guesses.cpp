#include "cloud/Guesses.h"

#include <algorithm>
#include <array>
#include <nlohmann/json.hpp>

#include "cloud/DueWork.h"
#include "cloud/Refusal.h"
#include "engine/Vault.h"

namespace {

// What is counted, how often it may fail, since everybody mistypes, and how long one waits at most then.
struct Count {
  std::string key;
  int freeFailures;
  std::int64_t longestWait;
};
std::array<Count, 2> CountsOf(const std::string& sender, const std::string& person) {
  return {{{sender + " at " + Vault::Sha256(person), 3, 3'600'000}, {sender, 20, 10'000}}};
}

std::string PathOf(const std::string& key) { return "guesses/from " + key; }

// Accounts that were signed in to from there.
std::string KnownPath(const std::string& key) { return "guesses/known/" + key; }
const DueWork forgetKnown("known", [](const DueWork::Call& call) { call.Write({{KnownPath(call.key), nullptr}}); });

// Who has waited long enough to try again and didn't is forgotten.
const DueWork forget("guesses", [](const DueWork::Call& call) { call.Write({{PathOf(call.key), nullptr}}); });

}  // namespace

void Guesses::Check(const Tree& tree, const std::string& sender, const std::string& person, std::int64_t now) {
  const auto [own, all] = CountsOf(sender, person);
  const auto mustWait = [&](const Count& count) {
    const nlohmann::json end = tree.ReadStored(PathOf(count.key) + "/end");
    return end.is_number() && now < end && end <= now + count.longestWait;  // nor for a clock that was ahead
  };
  if (mustWait(own) || (mustWait(all) && !tree.Has(KnownPath(own.key))))
    throw Refusal{429, "too many wrong passwords: wait a little"};
}

void Guesses::NoteFailure(const Work& work, const std::string& sender, const std::string& person) {
  constexpr std::int64_t hour = 3'600'000;
  for (const Count& count : CountsOf(sender, person)) {
    const nlohmann::json known = work.tree.ReadStored(PathOf(count.key));
    const int failures = known.is_object() ? known["failures"].get<int>() + 1 : 1;
    const int more = std::min(failures - count.freeFailures, 20);
    const std::int64_t end = work.now + (more > 0 ? std::min<std::int64_t>(1000 << more, count.longestWait) : 0);
    work.Write({{PathOf(count.key), {{"failures", failures}, {"end", end}}}});
    forget.Plan(work, count.key, end + hour);
  }
}

void Guesses::NoteSuccess(const Work& work, const std::string& sender, const std::string& person) {
  constexpr std::int64_t kept = 60 * std::int64_t{86'400'000};
  const std::string key = CountsOf(sender, person)[0].key;
  work.Write({{KnownPath(key), true}});
  forgetKnown.Plan(work, key, work.now + kept);
}
