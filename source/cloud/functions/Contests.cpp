// Design contests. Forty simulated players take part in each; real ones join them.

#include "cloud/functions/Contests.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <functional>
#include <map>

#include "cloud/Claim.h"
#include "cloud/Computed.h"
#include "cloud/DueWork.h"
#include "cloud/EachDay.h"
#include "cloud/Forget.h"
#include "cloud/FunctionResult.h"
#include "cloud/Ordered.h"
#include "cloud/Query.h"
#include "cloud/Refusal.h"
#include "cloud/Schedule.h"
#include "cloud/Shares.h"
#include "cloud/Store.h"
#include "cloud/TreePath.h"
#include "cloud/functions/ContestCalendar.h"
#include "cloud/functions/Judges.h"
#include "cloud/simulated/Chance.h"
#include "cloud/simulated/People.h"
#include "cloud/simulated/Person.h"

using namespace std::chrono;

namespace {

constexpr int designers = 40;
const std::string root = "freeDecor/votingGP/";

double Number(const nlohmann::json& node, const char* key) {
  const auto found = node.is_object() ? node.find(key) : node.end();
  return found != node.end() && found->is_number() ? found->get<double>() : 0;
}

using ContestCalendar::Contest;

Contest Find(const std::string& id) {
  const auto contest = ContestCalendar::Find(id);
  if (!contest) throw Refusal{404, "there is no such contest"};
  return *contest;
}

std::string RowPath(const std::string& contest, const std::string& player) {
  return root + contest + "/submissions/" + player;
}
const Ordered best("freeDecor/votingGP/*/submissions", "starRate");

// The stars that the judges give to players' designs.
std::string JudgedPath(const std::string& contest) { return "contests/judged/" + contest; }
const Ordered byStars("contests/judged/*", "$value"), byPlayer("contests/judged/*", "$key");

// How often each design was offered to voters, and a part of one by chance, which mixes them.
std::string OfferedPath(const std::string& contest) { return "contests/offered/" + contest; }
const Ordered seldomOffered("contests/offered/*", "$value");

// What real players said of a design.
std::string VotesPath(const std::string& contest, const std::string& player) {
  return "contests/votes/" + contest + "/" + player;
}

// --- Designs

// Who of the simulated players takes part, with the number of the painted room.
std::map<std::string, int> Designers(const Contest& contest) {
  constexpr int leastLevels = 45;  // then the own room is open
  const std::int64_t start = Schedule::Start(contest.monday);
  const auto fits = [start](const Person& person) { return person.Levels(start) >= leastLevels; };
  std::map<std::string, int> numbers;
  for (const Person& person : People::Some(designers, contest.Id(), start, fits))
    numbers.emplace(person.Id(), static_cast<int>(numbers.size()));
  return numbers;
}

// A design as it stands on that day: views and stars grow while people vote. What real players voted counts too.
nlohmann::json Row(const Tree& tree, const Contest& contest, const std::string& id, const std::string& player,
                   double stars, Schedule::Day today) {
  const auto voting = std::clamp<std::int64_t>((today - contest.monday).count() - 2, 0, 3);  // days, and then some
  const double pace = 40 + 60 * Chance(player + " is seen", Schedule::Start(contest.monday));
  const nlohmann::json votes = tree.Read(VotesPath(id, player));
  const double real = Number(votes, "views");
  constexpr double trust = 20;  // votes that weigh as much as the judges
  if (real > 0) stars = (trust * stars + real + 4 * Number(votes, "votes")) / (trust + real);
  constexpr std::array grown{0.0, 0.85, 0.95, 1.0};
  const double views = 1 + real + std::floor(pace * static_cast<double>(voting));
  return {{"totalViews", static_cast<std::int64_t>(views)},
          {"voteCount", static_cast<std::int64_t>(1 + Number(votes, "votes") + (views - real) * (stars - 0.5) / 5)},
          {"starRate", -std::round(stars * grown[static_cast<std::size_t>(voting)] * 100) / 100}};
}

// Of a simulated designer's painted room.
double PaintedStars(const Tree& tree, const Contest& contest, int number) {
  const nlohmann::json stars = tree.Read("contests/stars/" + contest.Room() + "/" + std::to_string(number));
  return stars.is_number() ? stars.get<double>() : 3;
}

double StarsOf(const Tree& tree, const Contest& contest, const std::string& id, const std::string& player) {
  const nlohmann::json judged = tree.Read(JudgedPath(id) + "/" + player);
  if (judged.is_number()) return judged;
  const std::map<std::string, int> simulated = Designers(contest);
  const auto number = simulated.find(player);
  return number == simulated.end() ? 1 : PaintedStars(tree, contest, number->second);
}

// Each simulated designer hands in on one of the first three days.
bool HasHandedIn(const Contest& contest, const std::string& player, Schedule::Day today) {
  return Chance(player + " hands in", Schedule::Start(contest.monday)) * 3 <
         static_cast<double>((today - contest.monday).count() + 1);
}

Tree::Values Design(const Tree& tree, const Contest& contest, const std::string& id, const std::string& player,
                    double stars, Schedule::Day today) {
  Tree::Values values{{RowPath(id, player), Row(tree, contest, id, player, stars, today)}};
  const std::string offered = OfferedPath(id) + "/" + player;
  if (!tree.Has(offered)) values[offered] = Chance(player, Schedule::Start(contest.monday));
  return values;
}

Tree::Values SimulatedDesigns(const Tree& tree, const Contest& contest, const std::string& id, Schedule::Day today) {
  Tree::Values values;
  for (const auto& [player, number] : Designers(contest)) {
    if (!HasHandedIn(contest, player, today)) continue;
    values.merge(Design(tree, contest, id, player, PaintedStars(tree, contest, number), today));
  }
  return values;
}

const Computed names("freeDecor/players/*", [](const Computed::Call& call) -> Computed::Result {
  const auto person = Person::Find(call.names[0]);
  if (!person) return {};
  return nlohmann::json{{"playerName", person->Name()}, {"profileFaceName", person->Face()}};
});

// Those of players may be very many: some at a time, from the player in the details on. True when these were the last.
using Act = std::function<void(const std::string& player, double stars)>;
bool ForSome(const DueWork& work, const DueWork::Call& call, const Act& act) {
  constexpr std::size_t atOnce = 10;
  const Query some(
      {{"orderBy", "\"$key\""}, {"startAt", call.details.dump()}, {"limitToFirst", std::to_string(atOnce + 1)}});
  const nlohmann::ordered_json judged = call.tree.Read(JudgedPath(call.key), some);
  std::size_t count = 0;
  for (const auto& [player, stars] : judged.items()) {
    if (++count > atOnce) return work.Plan(call, call.key, call.now, player), false;
    act(player, stars);
  }
  return true;
}

// Each day they follow the others.
const DueWork players("designs", [](const DueWork::Call& call) {
  const Contest contest = Find(call.key);
  ForSome(players, call, [&](const std::string& player, double stars) {
    call.Write(Design(call.tree, contest, call.key, player, stars, Schedule::DayOf(call.now)));
  });
});

constexpr int remembered = 12;  // weeks: there is no contest around the turn of the year

// Also what a clock that was ahead has begun: then everybody still comes anew.
bool IsAhead(const Contest& contest, Schedule::Day today) { return contest.monday > today; }
bool IsForgotten(const Contest& contest, Schedule::Day today) {
  return IsAhead(contest, today) || contest.monday <= Schedule::Monday(today) - weeks(remembered);
}

// With the photos, which lie beside the tree.
const DueWork forget("old contest", [](const DueWork::Call& call) {
  if (!IsForgotten(Find(call.key), Schedule::DayOf(call.now))) return;  // the clock was put right
  const bool isAll = ForSome(forget, call, [&](const std::string& player, double) {
    call.store.Delete("image/voting_submissions/" + player + "/" + call.key + ".jpg");
  });
  if (!isAll) return;
  for (const std::string& branch : {root + call.key, JudgedPath(call.key), OfferedPath(call.key),
                                    "contests/votes/" + call.key, "contests/voters/" + call.key})
    Forget::At(call, branch, call.now);
});

nlohmann::json Setting(const Tree& tree, const Contest& contest, const std::string& id) {
  nlohmann::json setting = tree.Read("contests/rooms/" + contest.Room());
  Schedule::Day next = contest.monday + days(7);
  while (!ContestCalendar::On(next)) next += days(7);
  setting.update({{"votingId", id},
                  {"startDate", Schedule::Text(contest.monday)},
                  {"nextStartDate", Schedule::Text(next)},
                  {"internalTesting", id.ends_with(ContestCalendar::forTesters)}});
  return setting;
}

// Only the one that runs is listed.
const EachDay contests("contests", [](const EachDay::Call& call) {
  const auto contest = ContestCalendar::On(call.today);
  Tree::Values values{{root + "settings", nullptr}};
  if (contest && call.tree.Has("contests/rooms"))
    for (const std::string& id : {contest->Id(), contest->Id() + std::string(ContestCalendar::forTesters)}) {
      values[root + "settings"][id] = Setting(call.tree, *contest, id);
      values.merge(SimulatedDesigns(call.tree, *contest, id, call.today));
      players.Plan(call, id, call.now, "");
    }
  call.Write(values);
  for (const std::string& id : call.tree.Names("freeDecor/votingGP"))
    if (const auto other = ContestCalendar::Find(id); other && IsForgotten(*other, call.today)) {
      constexpr std::int64_t hour = 3'600'000;  // a clock that is behind will be put right
      forget.PlanBy(call, id, IsAhead(*other, call.today) ? call.now + hour : Forget::InAWeek(call), "");
    }
});

// --- Votes

Contest FindVoting(const Function::Call& call, const std::string& id) {
  const Contest contest = Find(id);
  if (contest.Phase(Schedule::DayOf(call.now)) != Schedule::Contest::Vote) throw Refusal{403, "nobody votes now"};
  return contest;
}

// Those that were seldom offered come first, and never the caller's own.
const Function designs("GetVotingDataGP", [](const Function::Call& call) -> Function::Result {
  const std::string id = call.Text("votingId");
  FindVoting(call, id);
  constexpr std::size_t most = 10;
  nlohmann::ordered_json offered = call.tree.Read(OfferedPath(id), Query::First("$value", most + 1));
  offered.erase(call.caller);
  nlohmann::json chosen = nlohmann::json::object();
  for (const auto& [player, times] : offered.items()) {
    if (chosen.size() == most) break;
    chosen[player] = call.tree.Read(RowPath(id, player));
    call.Write({{OfferedPath(id) + "/" + player, std::floor(times.get<double>()) + 1 + Chance(player, call.now)}});
  }
  return {.data = chosen};
});

// What each voter said of which design, until nobody votes any more: once for each, and a second time replaces it.
std::string VoterPath(const std::string& contest, const std::string& voter) {
  return "contests/voters/" + contest + "/" + voter;
}
const DueWork forgetVoter("voter", [](const DueWork::Call& call) {
  call.Write({{"contests/voters/" + call.key, nullptr}});
});

// A family's votes count. Of a whole class that votes for one of theirs, or against another, only the first ones do.
bool Counts(const Function::Call& call, const std::string& contest, const std::string& player, std::int64_t end) {
  constexpr int voters = 5;
  return Shares::Take(call, call.sender, "votes in " + contest + " for " + player, voters, end);
}

// Each address backs a design once, and its designer's has done so by handing it in. Everybody sees the picture of
// whoever wins, so a guest can't put any there without others.
constexpr int backersNeeded = 2;
bool Backs(const Work& work, const std::string& sender, const std::string& contest, const std::string& player,
           std::int64_t end) {
  return Shares::Take(work, sender, "backs " + player + " in " + contest, 1, end);
}

const Function vote("SendVotingDataGP", [](const Function::Call& call) -> Function::Result {
  const std::string id = call.Text("votingId");
  const Contest contest = FindVoting(call, id);
  const auto data = call.arguments.find("data");
  constexpr std::size_t most = 10;
  if (data == call.arguments.end() || !data->is_object() || data->size() > most)
    throw Refusal{400, "votes are an object by player"};
  const nlohmann::json known = call.tree.Read(VoterPath(id, call.caller));
  const std::int64_t end = Schedule::Start(contest.monday + days(7));
  Tree::Values values, marks;
  for (const auto& [player, isChosen] : data->items()) {
    const std::string path = VotesPath(id, player);
    if (player == call.caller || player.find('/') != player.npos || !call.tree.Has(RowPath(id, player))) continue;
    const bool isNew = !known.contains(player), wasChosen = !isNew && known[player] == true;
    if (isNew && !Counts(call, id, player, end)) continue;
    const nlohmann::json before = call.tree.Read(path);
    const bool isBacker = isChosen == true && !wasChosen && Backs(call, call.sender, id, player, end);
    values[path] = {{"views", Number(before, "views") + isNew},
                    {"votes", Number(before, "votes") + (isChosen == true) - wasChosen},
                    {"backers", Number(before, "backers") + isBacker}};
    marks[VoterPath(id, call.caller) + "/" + player] = isChosen == true;
  }
  call.Write(values);
  call.Write(marks);
  forgetVoter.Plan(call, id + "/" + call.caller, end);
  Tree::Values rows;
  for (const auto& [path, votes] : values) {
    const std::string player = path.substr(path.rfind('/') + 1);
    rows[RowPath(id, player)] =
        Row(call.tree, contest, id, player, StarsOf(call.tree, contest, id, player), Schedule::DayOf(call.now));
  }
  call.Write(rows);
  const nlohmann::json own = call.tree.Read(RowPath(id, call.caller));
  return {.data = own.is_null() ? nlohmann::json::object() : own};
});

// --- Prizes

// Also after the contest's end, for players who come back late.
const Claim prizes("freeDecor/votingGP/*/claimedPlayers/$uid", Claim::SetsTrue,
                   [](const Claim::Call& call) -> nlohmann::json {
                     const std::string& id = call.names[0];
                     const Contest contest = Find(id);
                     if (contest.Phase(Schedule::DayOf(call.now)) != Schedule::Contest::Prize)
                       throw Refusal{403, "the contest still runs"};
                     if (!call.tree.Has(RowPath(id, call.player))) throw Refusal{404, "there is no design"};
                     const nlohmann::json row =
                         Row(call.tree, contest, id, call.player, StarsOf(call.tree, contest, id, call.player),
                             Schedule::DayOf(call.now));
                     nlohmann::json earned = nlohmann::json::array();
                     for (const nlohmann::json& prize :
                          call.tree.Read("contests/rooms/" + contest.Room() + "/votingRewards"))
                       if (std::stod(prize["star"].get<std::string>()) <= -Number(row, "starRate"))
                         earned.push_back(prize["prizes"]);
                     if (earned.empty()) throw Refusal{404, "this design earned nothing"};
                     return earned;
                   });

}  // namespace

void Contests::Enter(const Work& work, const std::string& player, const std::string& sender, const std::string& id) {
  const Contest contest = Find(id);
  const Schedule::Day today = Schedule::DayOf(work.now);
  if (contest.Phase(today) != Schedule::Contest::Furnish) throw Refusal{403, "no designs are taken now"};
  const double stars = Judges::Stars(work.tree, player, Chance(player, Schedule::Start(contest.monday)));
  work.Write({{JudgedPath(id) + "/" + player, std::round(stars * 100) / 100}});
  const std::int64_t end = Schedule::Start(contest.monday + days(7));
  Backs(work, sender, id, player, end);
  // On the cloud's own machine nobody else votes.
  if (sender.empty()) work.Write({{VotesPath(id, player) + "/backers", backersNeeded}});
  // Guests at one address could hand in so many that voters see no others. What is too much comes after all others.
  constexpr int shown = 30;
  constexpr double last = 1'000'000;
  if (const std::string offered = OfferedPath(id) + "/" + player;
      !work.tree.Has(offered) && !Shares::Take(work, sender, "designs in " + id, shown, end))
    work.Write({{offered, last + Chance(player, Schedule::Start(contest.monday))}});
  work.Write(Design(work.tree, contest, id, player, stars, today));
}

// --- Pictures

std::string Contests::PaintedRoom(const std::string& path) {
  std::vector<std::string> names;
  if (TreePath::Fits(path, "free_decor_screenshot/*/*/*", "", &names) && HasPaintedHome(names[1]))
    return "home_" + std::to_string(static_cast<int>(designers * Chance(names[1] + "'s room")));
  if (!TreePath::Fits(path, "voting_submissions/*/*", "", &names) || !Person::Find(names[0])) return "";
  const auto contest = ContestCalendar::Find(names[1].substr(0, names[1].rfind('.')));
  if (!contest) return "";
  const std::map<std::string, int> simulated = Designers(*contest);
  const auto number = simulated.find(names[0]);
  return number == simulated.end() ? "" : contest->Room() + "_" + std::to_string(number->second);
}

bool Contests::HasPaintedHome(const std::string& player) {
  constexpr double share = 0.4;
  return Person::Find(player) && Chance(player + " shows a room") < share;
}

// --- The start screen

std::optional<nlohmann::json> Contests::LastWinner(const Tree& tree, std::int64_t now) {
  const Schedule::Day today = Schedule::DayOf(now);
  for (int week = 0; week < remembered; ++week) {
    const auto contest = ContestCalendar::On(Schedule::Monday(today) - days(7 * week));
    if (!contest || contest->Phase(today) != Schedule::Contest::Prize) continue;
    const std::string id = contest->Id();
    std::pair<double, std::string> best;  // as in the result: the most stars are the lowest number
    const auto compare = [&](const std::string& player, double stars) {
      best = std::min(best, {Number(Row(tree, *contest, id, player, stars, today), "starRate"), player});
    };
    for (const auto& [player, number] : Designers(*contest)) compare(player, PaintedStars(tree, *contest, number));
    constexpr int looked = 100;  // guests may have put many before it
    const nlohmann::ordered_json first = tree.Read(root + id + "/submissions", Query::First("starRate", looked));
    for (const auto& [player, row] : first.items())
      if (Number(tree.Read(VotesPath(id, player)), "backers") >= backersNeeded)
        compare(player, StarsOf(tree, *contest, id, player));
    nlohmann::json winner = tree.Read("freeDecor/players/" + best.second);
    if (!winner.is_object()) winner = nlohmann::json::object();
    winner["playerId"] = best.second;
    winner["votingId"] = id;
    winner["votingName"] = tree.Read("contests/rooms/" + contest->Room() + "/votingName");
    return winner["votingName"].is_string() ? std::optional(winner) : std::nullopt;
  }
  return {};
}
