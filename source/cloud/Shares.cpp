/*
 * Keeps a count in the tree for each end time, address and thing; Take refuses at the limit, else
 * it writes one more.
 */
#include "cloud/Shares.h"

#include <nlohmann/json.hpp>

#include "cloud/Forget.h"
#include "cloud/Schedule.h"

std::int64_t Shares::Tomorrow(const Work& work) {
  return Schedule::Start(Schedule::DayOf(work.now) + std::chrono::days(1));
}

bool Shares::Take(const Work& work, const std::string& whose, const std::string& what, int most, std::int64_t end) {
  if (whose.empty()) return true;
  // What ends at one time for one address goes together.
  const std::string all = "shares/" + std::to_string(end) + "/" + whose, path = all + "/" + what;
  const nlohmann::json taken = work.tree.ReadStored(path);
  const int count = taken.is_number() ? taken.get<int>() : 0;
  if (count >= most) return false;
  // Asked before the write below, so Forget::At is called for the first share, not again for
  // another `what`.
  if (!count && !work.tree.Has(all)) Forget::At(work, all, end);
  work.Write({{path, count + 1}});
  return true;
}
