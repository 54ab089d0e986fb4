#include "cloud/simulated/Wins.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "cloud/Tree.h"

namespace {

constexpr std::int64_t day = 86'400'000;
constexpr int remembered = 14;  // days

std::string PathOf(const std::string& player) { return "simulated/wins/" + player; }

}  // namespace

double Wins::ADay(const Tree& tree, const std::string& player, std::int64_t now) {
  const nlohmann::json wins = tree.Read(PathOf(player));
  if (!wins.is_object()) return 0;
  int won = 0;
  for (const auto& [date, count] : wins.value("days", nlohmann::json::object()).items())
    if (std::stoll(date) > now / day - remembered) won += count.get<int>();
  const double days = static_cast<double>(now - wins["since"].get<std::int64_t>()) / day;
  return won / std::clamp<double>(days, 1, remembered);
}
