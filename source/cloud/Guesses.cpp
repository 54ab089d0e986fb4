#include "cloud/Guesses.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "cloud/DueWork.h"
#include "cloud/Refusal.h"

namespace {

constexpr int freeFailures = 3;  // everybody mistypes
constexpr std::int64_t longestWait = 3'600'000;

std::string PathOf(const std::string& sender) { return "guesses/from " + sender; }

// Who has waited long enough to try again and didn't is forgotten.
const DueWork forget("guesses", [](const DueWork::Call& call) { call.Write({{PathOf(call.key), nullptr}}); });

}  // namespace

void Guesses::Check(const Tree& tree, const std::string& sender, std::int64_t now) {
  const nlohmann::json end = tree.ReadStored(PathOf(sender) + "/end");
  if (end.is_number() && now < end) throw Refusal{429, "too many wrong passwords: wait a little"};
}

void Guesses::NoteFailure(const Work& work, const std::string& sender) {
  const nlohmann::json known = work.tree.ReadStored(PathOf(sender));
  const int failures = known.is_object() ? known["failures"].get<int>() + 1 : 1;
  const int more = std::min(failures - freeFailures, 20);
  const std::int64_t end = work.now + (more > 0 ? std::min<std::int64_t>(1000 << more, longestWait) : 0);
  work.Write({{PathOf(sender), {{"failures", failures}, {"end", end}}}});
  forget.Plan(work, sender, end + longestWait);
}
