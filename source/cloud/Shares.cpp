#include "cloud/Shares.h"

#include <nlohmann/json.hpp>

#include "cloud/DueWork.h"
#include "cloud/Schedule.h"

namespace {

// What ends at one time for one address: "TIME/ADDRESS". Guests may have taken very many, so some go at a time.
std::string PathOf(const std::string& key) { return "shares/" + key; }
const DueWork forget("shares", [](const DueWork::Call& call) {
  constexpr std::int64_t pause = 10;  // or nobody else could write much meanwhile
  const std::string from = call.details.is_string() ? call.details.get<std::string>() : "",
                    next = call.tree.RemoveSome(PathOf(call.key), from);
  if (!next.empty()) forget.Plan(call, call.key, call.now + pause, next);
});

}  // namespace

std::int64_t Shares::Tomorrow(const Work& work) {
  return Schedule::Start(Schedule::DayOf(work.now) + std::chrono::days(1));
}

bool Shares::Take(const Work& work, const std::string& whose, const std::string& what, int most, std::int64_t end) {
  if (whose.empty()) return true;
  const std::string key = std::to_string(end) + "/" + whose, path = PathOf(key) + "/" + what;
  const nlohmann::json taken = work.tree.ReadStored(path);
  const int count = taken.is_number() ? taken.get<int>() : 0;
  if (count >= most) return false;
  if (!count && !work.tree.Has(PathOf(key))) forget.Plan(work, key, end);
  work.Write({{path, count + 1}});
  return true;
}
