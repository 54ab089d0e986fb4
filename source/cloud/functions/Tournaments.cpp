// Tournaments: their settings, which follow the calendar, who races in which room, and what is taken of the prizes.

#include <algorithm>
#include <array>
#include <chrono>
#include <nlohmann/json.hpp>
#include <set>

#include "cloud/Claim.h"
#include "cloud/DueWork.h"
#include "cloud/EachDay.h"
#include "cloud/Forget.h"
#include "cloud/Form.h"
#include "cloud/FunctionResult.h"
#include "cloud/Ordered.h"
#include "cloud/Refusal.h"
#include "cloud/simulated/Races.h"

using nlohmann::json;

namespace {

// Turns the calendar into race settings, brings players into rooms, and guards what they take
// afterwards. Joining reads a setting, finds or opens a room of the player's league, and writes
// the same row into the room and into the player's own entry. That entry is what all later steps
// go by: its room leads back to the room's path, and a rank of -1 means that the places aren't
// known yet. A room is finished by the work planned when it opened, or earlier by a player's call,
// which then cancels that plan. Plans are keyed by the room's full path, so whoever plans or
// cancels must build the same text.
constexpr std::int64_t hour = 3'600'000;

const Ordered byTesters("tournament/settings", "internalTesting");

// --- The calendar

json Condition(const std::string& statistic) { return {{"target", statistic + " > 0"}, {"consecutive", 0}}; }
// FirstTest and FindRoom read this shape back: the first condition of the first target, with the
// statistic before the first space. Change them together.
json Target(const std::string& statistic) {
  const json target{{"conditions", json::array({Condition(statistic)})}, {"progressGain", "value"}};
  return json::array({target});
}

json Prize(const char* rank, std::vector<std::string> prizes) {
  return {{"rank", rank}, {"prizes", std::move(prizes)}};
}
// The points are kept as text, which the claim of a step turns back into a number.
json Step(int points, const char* prize) {
  return {{"target", std::to_string(points)}, {"prizes", json::array({prize})}};
}

// What all have. `counted` earns points; `required` does so before the player is in.
json Record(Schedule::Days days, const std::string& counted, const std::string& required, int needed) {
  // The end is the first day that no longer belongs to the race, so a race of two days closes at
  // the midnight after its second day. Joining is possible until that same moment.
  const std::int64_t start = Schedule::Start(days.first), end = Schedule::Start(days.end);
  return {{"countdownStartDate", start},
          {"startDate", start},
          {"closeDate", end},
          {"endDate", end},
          {"androidVersion", "0.0.0"},
          {"iosVersion", "0.0.0"},
          {"targets", Target(counted)},
          {"tournamentRequirements",
           {{"tournamentTargetRequirements", Target(required)}, {"tournamentCostRequirements", json::array({"0"})}}},
          {"progressRequiredToJoin", needed},
          {"maxParticipant", -1},
          {"type", "regular"},
          {"rewardReduceRate",
           {{"Wooden", 50}, {"Bronze", 60}, {"Silver", 70}, {"Gold", 80}, {"Emerald", 90}, {"Sapphire", 100}}},
          {"saveToPlayerData", true},
          {"requiredFBLogin", false},
          {"internalTesting", false}};
}

// Each week's counts another colour, or any; each second one counts points, with prizes on the way.
json WeekRecord(Schedule::Days days) {
  constexpr std::array counted{"destroy_tile_any",    "destroy_tile_red",    "destroy_tile_green", "destroy_tile_blue",
                               "destroy_tile_yellow", "destroy_tile_purple", "destroy_tile_cyan"};
  // Counted in sevens of days since 1970. A start on day 20822 gives week 2974, which is even;
  // 2974 / 2 % 7 is 3, so blue tiles count. The start seven days later gives 2975, a designer
  // week.
  const auto week = static_cast<std::size_t>(days.first.time_since_epoch().count() / 7);
  const bool isDesigner = week % 2 == 1;
  // A designer week asks for nothing before, and what was earned before joining still counts. The
  // others ask for ten drills first, which PointsAtStart then drops, as tiles are counted there.
  json record = isDesigner ? Record(days, "earn_points", "earn_points", 0)
                           : Record(days, counted.at(week / 2 % counted.size()), "generate_drill", 10);
  // This falls on the day before the start, so the setting has to be written by then; the daily
  // work looks one day ahead for that.
  record["countdownStartDate"] = Schedule::Start(days.first) - 6 * hour;
  std::vector<std::string> first{"1000 money", "40 gem", "60 infinite_life"};
  // Only the first day decides, so the prize doesn't change if a season begins or ends during the
  // week.
  if (Schedule::IsInSeason(days.first)) first.push_back("20 seasonal_currency");
  record["tournamentPrizes"] =
      json::array({Prize("1", first), Prize("2", {"700 money", "24 gem"}), Prize("3", {"500 money", "16 gem"}),
                   Prize("4-10", {"300 money", "2 hammer"}), Prize("11-20", {"160 money"})});
  if (!isDesigner) return record;
  record["type"] = "designer";
  record["tournamentProgressPrizes"] = json::array({Step(200, "60 money"), Step(600, "8 gem"), Step(1200, "160 money"),
                                                    Step(2000, "2 double_bomb"), Step(3000, "20 gem")});
  return record;
}

// For newcomers: two days, and nothing to do before.
json SmallRecord(Schedule::Days days) {
  // The same statistic is counted and required, so progress made before joining is kept.
  json record = Record(days, "destroy_tile_any", "destroy_tile_any", 0);
  record["tournamentPrizes"] =
      json::array({Prize("1", {"500 money", "20 gem", "30 infinite_life"}), Prize("2", {"360 money", "12 gem"}),
                   Prize("3", {"240 money", "8 gem"}), Prize("4-10", {"120 money"}), Prize("11-20", {"60 money"})});
  record["saveToPlayerData"] = false;
  return record;
}

// As in "20270104".
std::string DateOf(Schedule::Day day) {
  // The sum keeps the zeros of short months and days: 2027 * 10000 + 1 * 100 + 4. The ids of the
  // settings are built from this, so another form would make new races of those already running.
  const std::chrono::year_month_day date = day;
  return std::to_string(static_cast<int>(date.year()) * 10000 +
                        static_cast<int>(static_cast<unsigned>(date.month())) * 100 +
                        static_cast<int>(static_cast<unsigned>(date.day())));
}

// Both the calendar and the removal go by this: a setting is removed only when its end lies before
// the days for which the calendar still adds one. With two different spans, removed settings could
// come back the next day.
constexpr std::chrono::days kept(42);  // after its end: so long its prizes wait

bool IsAhead(const json& setting, std::int64_t now) { return Form::Number(setting, "countdownStartDate") > now; }

// All that was played in a race, once it's old, or by a clock that was ahead: then everybody still comes anew.
const DueWork forget("race", [](const DueWork::Call& call) {
  const std::string place = "tournament/settings/" + call.key;
  const json record = call.tree.Read(place);
  // Looked at again when the work is due, as the setting or the clock may have changed since it
  // was planned. If the race is neither old nor ahead, nothing happens.
  const bool isOld = Form::Number(record, "endDate") < Schedule::Start(Schedule::DayOf(call.now) - kept);
  // Only an old race loses its setting. One that is merely ahead keeps it and loses what was
  // played.
  if (isOld) call.Write({{place, nullptr}});
  if (isOld || IsAhead(record, call.now)) Forget::At(call, "tournament/" + call.key, call.now);
});

// Every game fetches all of these settings at its start.
const EachDay tournamentSettings("tournaments", [](const EachDay::Call& call) {
  using std::chrono::days;
  Tree::Values values;
  const json before = call.tree.Read("tournament/settings");
  std::set<std::string> known;
  // Several days lead to the same id, and the first one settles it. Records follow from their days
  // alone, so an unchanged one is not written again. Every id is noted in `known`, written or not,
  // since the loop below takes the others for outdated.
  const auto add = [&](const std::string& id, const json& record) {
    if (known.insert(id).second && (!before.contains(id) || before[id] != record))
      values["tournament/settings/" + id] = record;
  };
  for (Schedule::Day day = call.today - kept; day <= call.today + days(1); day += days(1)) {
    const Schedule::Days week = Schedule::Tournament(day);
    if (week.end + kept >= call.today) add("tournament_" + DateOf(week.first), WeekRecord(week));
    // Small races start on even days since 1970: days 20822 and 20823 both give 20822, with the
    // end at 20824. Unlike the weekly ones, they are added only once their first day has come.
    const Schedule::Day even = day - days(day.time_since_epoch().count() % 2);
    if (even <= call.today) add("mini_tournament_" + DateOf(even), SmallRecord({even, even + days(2)}));
  }
  // These are the settings from before this run, so those just added are not looked at until the
  // next one.
  for (const auto& [id, record] : before.items())
    if (IsAhead(record, call.now))
      forget.PlanBy(call, id, call.now + hour, {});  // a clock that is behind will be put right
    else if (!known.contains(id))
      forget.PlanBy(call, id, Forget::InAWeek(call), {});
  call.Write(values);
});

// --- Joining

std::string EntryOf(const std::string& tournament, const std::string& player) {
  return "tournament/" + tournament + "/players/" + player;
}

const DueWork finish("tournament room",
                     [](const DueWork::Call& call) { call.Write(Races::Finish(call.tree, call.key)); });

// The clock was ahead when these ended: they go on.
const EachDay reopened("tournament rooms", [](const EachDay::Call& call) {
  if (!call.wasAhead) return;
  const json settings = call.tree.Read("tournament/settings");
  for (const auto& [id, setting] : settings.items()) {
    const std::string leagues = "tournament/" + id + "/rooms";
    const std::int64_t end = Form::Number(setting, "endDate");
    if (end < call.now) continue;
    for (const std::string& league : call.tree.Names(leagues)) {
      const std::string rooms = leagues + "/" + league + "/roomIds";
      for (const std::string& room : call.tree.Names(rooms)) {
        call.Write(Races::Reopen(call.tree, rooms + "/" + room));
        // The key is the same path that FindRoom planned with when the room opened.
        finish.Plan(call, rooms + "/" + room, end + Races::untilRanks);
      }
    }
  }
});

std::string FirstTest(const json& targets) { return targets[0]["conditions"][0]["target"]; }

// What led into the race counts there only if it's of the same kind.
int PointsAtStart(const json& setting, const json& entry) {
  // With "destroy_tile_red > 0" counted and "generate_drill > 0" required, ten drills give 0
  // points at the start. With "earn_points > 0" in both, 30 points stay 30.
  const json& required = setting["tournamentRequirements"]["tournamentTargetRequirements"];
  return FirstTest(setting["targets"]) == FirstTest(required) ? entry.value("progress", 0) : 0;
}

// One of the newest rooms may still have a place among players of a like pace; else another one opens.
std::string FindRoom(const Function::Call& call, const json& setting, const std::string& rooms,
                     const std::string& league) {
  // The number of the newest room in this league; nothing is there before the first one, which
  // becomes r1.
  const json last = call.tree.Read(rooms + "/last");
  const int number = last.is_number() ? last.get<int>() : 0;
  const auto pathOf = [&](int room) { return rooms + "/roomIds/r" + std::to_string(room) + "|" + league; };
  constexpr int tried = 12;
  std::set<std::string> newest;
  // With three rooms these are r3, r2 and r1; with twenty, r20 down to r9. The smaller of both
  // bounds keeps the number from falling below 1.
  for (int place = 0; place < std::min(number, tried); ++place) newest.insert(pathOf(number - place));
  if (const std::string place = Races::FindPlace(call, newest, call.caller, call.sender); !place.empty()) return place;
  const std::string room = pathOf(number + 1), target = FirstTest(setting["targets"]);
  const std::int64_t end = setting["endDate"];
  // Open only hands back its values, so the room and its number are written together, and before
  // the player takes a place in it.
  Tree::Values values =
      Races::Open(call.tree, room, call.caller,
                  {.league = league, .statistic = target.substr(0, target.find(' ')), .end = end}, call.now);
  values[rooms + "/last"] = number + 1;
  call.Write(values);
  Races::TakePlace(call, room, call.sender);
  finish.Plan(call, room, end + Races::untilRanks);
  return room;
}

void CheckOpen(const Function::Call& call, const json& setting, const json& entry, const json& count) {
  const std::int64_t close = setting["closeDate"];
  if (call.now < setting["startDate"] || call.now > close) throw Refusal{403, "nobody can join now"};
  // -1 stands for no limit. The count is missing until somebody has joined, and then nobody is
  // turned away for it.
  const int most = setting["maxParticipant"];
  if (most != -1 && count.is_number() && count >= most) throw Refusal{403, "the tournament is full"};
  const int needed = setting["progressRequiredToJoin"];
  // Progress can stand in an entry that has no room yet. With ten needed, 9 is refused and 10 is
  // enough.
  if (needed > 0 && entry.value("progress", 0) < needed) throw Refusal{403, "there is more to do before"};
}

const Function joinTournament("JoinTournamentV3", [](const Function::Call& call) -> Function::Result {
  const std::string id = call.TextIfAny("tournament"), place = EntryOf(id, call.caller);
  // The id becomes part of a path, so an empty one or one with a slash is answered like an unknown
  // tournament, without reading anything.
  const json setting = id.empty() || id.find('/') != id.npos ? json() : call.tree.Read("tournament/settings/" + id);
  if (setting.is_null()) throw Refusal{404, "there is no such tournament"};
  json entry = call.tree.Read(place);
  if (!entry.is_object()) entry = json::object();
  // Whoever is in already gets the same entry again. This comes before the checks, so it also
  // works after the close, and nobody is counted twice or given a second room.
  if (entry.contains("room")) return {.data = entry};
  const json count = call.tree.Read("tournament/" + id + "/participantsCount");
  CheckOpen(call, setting, entry, count);

  const std::set<std::string> leagues{"Wooden", "Bronze", "Silver", "Gold", "Emerald", "Sapphire"};
  // The league becomes part of the room's path and name, so any other text falls back to Wooden.
  const std::string wanted = call.TextIfAny("currentLeague"), league = leagues.contains(wanted) ? wanted : "Wooden";
  const std::string room = FindRoom(call, setting, "tournament/" + id + "/rooms/" + league, league);
  json row{{"progress", PointsAtStart(setting, entry)},
           {"currentLeague", league},
           {"hasJoined", true},
           {"hasFreeDecor", call.arguments.value("hasFreeDecor", false)}};
  for (const char* text : {"playerName", "facebookId", "profileFaceName"}) row[text] = Form::Name(call.arguments, text);
  const std::string players = room + "/players/" + call.caller;
  // Progress is replaced by the points at the start, while other fields of an earlier entry stay.
  entry.update(row);
  // Only the last part of the path is kept, as in "r5|Gold". The league after the line is enough
  // for UpdateRank to build the whole path again.
  entry["room"] = room.substr(room.rfind('/') + 1);
  entry["rank"] = -1;
  call.Write({{players, row},
              {place, entry},
              {"tournament/" + id + "/participantsCount", (count.is_number() ? count.get<int>() : 0) + 1}});
  return {.data = entry};
});

// Who doesn't want to wait: what has ended is ranked at once.
const Function rank("UpdateRank", [](const Function::Call& call) -> Function::Result {
  const json all = call.tree.Read("tournament/settings");
  for (const auto& [id, setting] : all.items()) {
    const json entry = call.tree.Read(EntryOf(id, call.caller));
    // Left out are races that the player never entered, those already ranked and those still
    // running.
    if (!entry.is_object() || !entry.contains("room") || entry.value("rank", -1) != -1 || call.now < setting["endDate"])
      continue;
    const std::string room = entry["room"], league = room.substr(room.find('|') + 1);
    const std::string path = "tournament/" + id + "/rooms/" + league + "/roomIds/" + room;
    call.Write(Races::Finish(call.tree, path));
    // The room has just been finished here, so the planned work has nothing left to do.
    finish.Cancel(call, path);
  }
  return {};
});

// --- Prizes

json EntryAt(const Claim::Call& call) {
  // An entry without a room holds only progress from before joining, and nothing can be claimed
  // for that.
  const json entry = call.tree.Read(EntryOf(call.names[0], call.player));
  if (!entry.is_object() || !entry.contains("room")) throw Refusal{404, "there is no such entry"};
  return entry;
}

const Claim result("tournament/*/players/$uid/hasClaimed", Claim::SetsTrue, [](const Claim::Call& call) -> json {
  if (EntryAt(call).value("rank", -1) == -1) throw Refusal{403, "the places aren't known yet"};
  return {};
});

// One after the other, each once its points are there.
const Claim step("tournament/*/players/$uid/progressPrizes/*", Claim::SetsTrue, [](const Claim::Call& call) -> json {
  const json entry = EntryAt(call),
             prizes = call.tree.Read("tournament/settings/" + call.names[0])["tournamentProgressPrizes"];
  // Steps count from 0. With 650 points, step 0 at 200 and step 1 at 600 can be taken in that
  // order; step 2 at 1200 is refused for missing points.
  const auto next = static_cast<std::size_t>(entry.value("progressClaimed", 0));
  // A race without such prizes gives an empty list here, so each claim is refused.
  if (call.names[1] != std::to_string(next) || next >= prizes.size())
    throw Refusal{409, "that prize isn't the next one"};
  if (entry.value("progress", 0) < std::stoi(prizes[next]["target"].get<std::string>()))
    throw Refusal{403, "there are points missing"};
  // Moves on to the next step; without this the same one would stay next and the others could
  // never be reached.
  call.Write({{EntryOf(call.names[0], call.player) + "/progressClaimed", next + 1}});
  return {};
});

}  // namespace
