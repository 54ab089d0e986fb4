// The month's best players: their list, the settings of each month, and who took a prize.

#include <algorithm>
#include <array>

#include "cloud/Claim.h"
#include "cloud/EachDay.h"
#include "cloud/Forget.h"
#include "cloud/Form.h"
#include "cloud/FunctionResult.h"
#include "cloud/Ordered.h"
#include "cloud/Query.h"
#include "cloud/Refusal.h"
#include "cloud/simulated/Month.h"

namespace {

// The daily settings work builds its removals and its new values through this one path, so both
// name the same node for a month.
std::string PathOf(const Month& month) { return "tournament/leaderboard/" + month.Id(); }

// --- Settings

// Beside them lies who took a prize, which no game asks for.
const Ordered months("tournament/leaderboard", "internalTesting");

nlohmann::json Setting(const Month& month) {
  const nlohmann::json prizes = {
      {{"rank", "1"}, {"prizes", {"2000 money", "60 gem", "360 infinite_life"}}},
      {{"rank", "2"}, {"prizes", {"1500 money", "40 gem", "240 infinite_life"}}},
      {{"rank", "3"}, {"prizes", {"1000 money", "25 gem", "120 infinite_life"}}},
      {{"rank", "4-100"}, {"prizes", {"300 money", "10 gem"}}},
  };
  return {{"startDate", month.Start()}, {"endDate", month.End()}, {"androidVersion", "1.0.0"},
          {"iosVersion", "1.0.0"},      {"name", month.Id()},     {"internalTesting", false},
          {"leaderboardPrizes", prizes}};
}

// Those of the last, this and the next month. What was played before the last goes.
const EachDay monthSettings("leaderboard", [](const EachDay::Call& call) {
  // Each known month is first marked for removal, and the three wanted ones then overwrite their
  // mark under the same path. In June a stored April keeps its null and goes, May and June get
  // fresh settings, and July is added. The order of the two loops matters: turned round, it would
  // remove what it had just set.
  Tree::Values values;
  // Setting writes false for this field, which is how a later day finds the node again. The prize
  // marks beside the months have no such field and stay out.
  const Query all({{"orderBy", "\"internalTesting\""}, {"equalTo", "false"}});
  const nlohmann::ordered_json known = call.tree.Read("tournament/leaderboard", all);
  for (const auto& [id, setting] : known.items())
    if (const auto month = Month::Find(id)) values[PathOf(*month)] = nullptr;
  const Month now = Month::At(call.now);
  for (const Month& month : {now.Before(), now, now.After()}) values[PathOf(month)] = Setting(month);
  call.Write(values);
  for (const Month& month : {now.Before(), now}) month.CountGroups(call);
  // The limit is the one at which the prize claim below refuses a month as forgotten. So a mark
  // goes only when nobody can claim that month again, and no prize can be taken twice.
  for (const std::string branch : {"simulated/month", "simulated/crowd", "tournament/leaderboard/claimedPlayers"})
    for (const std::string& id : call.tree.Names(branch))
      if (const auto month = Month::Find(id); month && month->End() < now.Before().Start())
        Forget::Old(call, branch + "/" + id);
});

// --- The list

nlohmann::json Row(const Month::Place& place, const nlohmann::json& profile) {
  // Without a public record the profile isn't an object. The field is looked for before it is
  // read, since reading a missing key of a constant object is undefined.
  return {{"rank", place.place},
          {"_id", place.id},
          {"progress", place.points},
          {"facebookId", Form::Name(profile, "g")},
          {"name", Form::Name(profile, "a")},
          {"hasFreeDecor", profile.is_object() && profile.contains("fd") && profile["fd"] == true},
          {"prevRank", place.before},
          {"profileFaceName", Form::Name(profile, "o")}};
}

// Takes a count sent as text or as a number: "50" and 50 both give 50. Text without leading
// digits, a missing argument and other types give 0.
int Number(const nlohmann::json& value) {
  return value.is_string()   ? std::atoi(value.get_ref<const std::string&>().c_str())
         : value.is_number() ? value.get<int>()
                             : 0;
}

// Best first, as many as asked for, and the caller's own place wherever that is.
const Function leaderboard("GetLeagueLeaderboard", [](const Function::Call& call) -> Function::Result {
  const auto argument = [&](const char* name) {
    return call.arguments.is_object() && call.arguments.contains(name) ? call.arguments[name] : nlohmann::json();
  };
  const nlohmann::json id = argument("leaderboardId");
  const auto month = id.is_string() ? Month::Find(id) : std::nullopt;
  if (!month) throw Refusal{404, "there is no such month"};
  nlohmann::json answer{{"previous", month->End() < call.now}, {"leaderboard", nullptr}};
  // For a month that hasn't begun the list stays null, unlike the empty array of one without rows.
  if (month->Start() > call.now) return {.data = answer};

  answer["leaderboard"] = nlohmann::json::array();
  constexpr int most = 200;
  // 500 becomes 200 and -3 becomes 0. With 0 no row is listed, but the caller's own may still be
  // told.
  const auto count = static_cast<std::size_t>(std::clamp(Number(argument("playerCount")), 0, most));
  const std::vector<Month::Place> standings = month->Standings(call.tree, call.now, count, call.caller);
  std::vector<std::string> profiles;
  for (const Month::Place& place : standings) profiles.push_back("users/" + place.id + "/public");
  // The answers stand in the order of the paths, so found[i] belongs to standings[i]. Row sees
  // only these four fields: one that it newly needs has to be added here.
  const std::vector<nlohmann::json> found = call.tree.ReadValues(profiles, {"a", "g", "o", "fd"});
  for (std::size_t i = 0; i < standings.size(); ++i) {
    const Month::Place& place = standings[i];
    const nlohmann::json row = Row(place, found[i]);
    // Asked for 50 rows, a caller in place 320 isn't listed but still gets their row and rank
    // below.
    if (answer["leaderboard"].size() < count) answer["leaderboard"].push_back(row);
    if (place.id == call.caller) answer.update({{"currentPlayerData", row}, {"currentPlayerRank", place.place}});
  }
  return {.data = answer};
});

// --- Prizes

// Also for players who get none: then the month is closed for them.
const Claim prize("tournament/leaderboard/claimedPlayers/*/$uid", Claim::SetsTrue, [](const Claim::Call& call) {
  const auto month = Month::Find(call.names[0]);
  // The very moment of the end still counts as running, as it does for "previous" in the list
  // above.
  if (!month || month->End() >= call.now) throw Refusal{403, "that month isn't over"};
  if (month->End() < Month::At(call.now).Before().Start()) throw Refusal{404, "that month is forgotten"};
  return nlohmann::json();
});

}  // namespace
