#include "cloud/simulated/Wins.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "cloud/OnWrite.h"
#include "cloud/simulated/Month.h"
#include "cloud/simulated/Neighbours.h"
#include "cloud/simulated/Spans.h"

namespace {

constexpr int remembered = 14;  // days

std::string WinsPath(const std::string& player) { return "simulated/wins/" + player; }

// Players write their records themselves, so it may be anything.
int Number(const nlohmann::json& value) {
  return value.is_number_integer() ? static_cast<int>(std::clamp<std::int64_t>(value, 0, 1'000'000)) : 0;
}

int LevelsOf(const Tree& tree, const std::string& player) {
  return Number(tree.Read("users/" + player + "/public/b")) + Number(tree.Read("users/" + player + "/private/ap"));
}

// Levels that may count by now: a few at first, then one more a minute.
int Stock(const nlohmann::json& wins, std::int64_t now) {
  constexpr std::int64_t atFirst = 5, most = 60;  // what good players win in some days
  const std::int64_t more = (now - wins["last"].get<std::int64_t>()) / minute;
  return static_cast<int>(std::clamp<std::int64_t>(wins.value("stock", atFirst) + more, 0, most));
}

// The first value counts nothing, since who comes from elsewhere has won those levels before, and neither does
// that of a game that was begun anew. What is won faster than anybody plays, or without a connection, counts later.
void Count(const OnWrite::Call& call) {
  const std::string& player = call.names[0];
  const int levels = LevelsOf(call.tree, player);
  nlohmann::json wins = call.tree.Read(WinsPath(player));
  if (wins.is_null()) {
    wins = {{"since", call.now}, {"last", call.now}, {"levels", levels}, {"days", nlohmann::json::object()}};
    return call.Write({{WinsPath(player), wins}});
  }

  // The clock was ahead when it last counted, and has been put right.
  for (const char* time : {"since", "last"})
    if (wins[time] > call.now) wins[time] = call.now - minute;
  const std::int64_t today = call.now / day, begun = (call.now - wins["last"].get<std::int64_t>()) % minute;
  const int counted = wins["levels"], stock = Stock(wins, call.now), won = std::min(levels - counted, stock);
  if (won == 0) return;
  if (won < 0) {
    wins["levels"] = levels;
    return call.Write({{WinsPath(player), wins}});
  }
  nlohmann::json days{{std::to_string(today), won}};
  for (const auto& [date, count] : wins["days"].items()) {
    const std::string known = std::to_string(std::min<std::int64_t>(std::stoll(date), today));
    if (std::stoll(date) > today - remembered) days[known] = days.value(known, 0) + count.get<int>();
  }
  wins.update({{"levels", counted + won}, {"days", days}, {"last", call.now - begun}, {"stock", stock - won}});
  call.Write({{WinsPath(player), wins}});
  Month::Count(call, player, won);
  Neighbours::Welcome(call, player);
}

const OnWrite levels("users/*/public/b", &Count);
const OnWrite challenges("users/*/private/ap", &Count);

}  // namespace

double Wins::ADay(const Tree& tree, const std::string& player, std::int64_t now) {
  const nlohmann::json wins = tree.Read(WinsPath(player));
  if (wins.is_null()) return 0;
  int won = 0;
  for (const auto& [date, count] : wins["days"].items())
    if (std::stoll(date) > now / day - remembered) won += count.get<int>();
  const double days = static_cast<double>(now - wins["since"].get<std::int64_t>()) / day;
  return won / std::clamp<double>(days, 1, remembered);
}

std::vector<int> Wins::Between(const Tree& tree, const std::vector<std::string>& players, std::int64_t from,
                               std::int64_t until) {
  std::vector<std::string> paths;
  for (const std::string& player : players) paths.push_back(WinsPath(player) + "/days");
  std::vector<int> won(players.size());
  for (std::int64_t date = from / day; date <= until / day; ++date) {
    const std::string name = std::to_string(date);
    const std::vector<nlohmann::json> days = tree.ReadValues(paths, {name.c_str()});
    for (std::size_t i = 0; i < days.size(); ++i)
      if (!days[i].is_null()) won[i] += Number(days[i][name]);
  }
  return won;
}
