// What players do with teams: each function acts for whoever is signed in, and only the leader decides about others.

#include <algorithm>

#include "cloud/Form.h"
#include "cloud/FunctionResult.h"
#include "cloud/Refusal.h"
#include "cloud/SearchKey.h"
#include "cloud/Shares.h"
#include "cloud/TeamAnswers.h"
#include "cloud/functions/Teams.h"
#include "cloud/simulated/Person.h"
#include "cloud/simulated/TeamPeople.h"
#include "engine/Vault.h"

namespace {

constexpr std::int64_t halfDay = 12 * 3'600'000;

std::size_t CountCharacters(const std::string& text) {
  return static_cast<std::size_t>(std::ranges::count_if(text, [](char c) { return (c & 0xC0) != 0x80; }));
}

// The team that the caller names, of which they have to be a member.
std::string OwnTeam(const Function::Call& call) {
  const std::string team = Teams::Of(call.tree, call.caller);
  if (team.empty()) throw Refusal{403, "you are in no team"};
  if (call.arguments.contains("teamId") && call.arguments["teamId"] != team) throw Refusal{403, "this isn't your team"};
  return team;
}

std::string LedTeam(const Function::Call& call) {
  const std::string team = OwnTeam(call);
  if (call.tree.Read(Teams::InfoPath(team) + "/leader") != call.caller)
    throw Refusal{403, "only the leader may do this"};
  return team;
}

// --- Coming and going

const Function create("CreateTeam", [](const Function::Call& call) -> Function::Result {
  if (!Teams::Of(call.tree, call.caller).empty()) throw Refusal{409, "you are in a team already"};
  const std::string name = Form::Name(call.Text("teamName")), description = Form::Line(call.Text("description"));
  if (name.find_first_not_of(' ') == name.npos || CountCharacters(name) > 20)
    throw Refusal{400, "no team can be called that"};
  constexpr int newTeams = 20;  // a day: with room for a thousand, so that no school notices
  if (!Shares::Take(call, call.sender, "teams", newTeams, Shares::Tomorrow(call)))
    throw Refusal{429, TeamAnswers::tooManyFounded};
  const std::string team = Vault::RandomId();
  const int level = call.arguments.value("required_level", 0);
  const bool isOpen = call.arguments.value("open", false);
  nlohmann::json info{{"badge", call.Text("badge")},
                      {"created", call.now},
                      {"description", description},
                      {"name", name},
                      {"sn", SearchKey(name)},
                      {"required_level", level},
                      {"open", isOpen},
                      {"leader", call.caller},
                      {"country", call.Text("country")},
                      {"ap", 0}};
  if (isOpen) info["open_index"] = Teams::OpenIndex(level, call.now);
  call.Write({{Teams::InfoPath(team), info}});
  Teams::Enter(call, team, call.caller);
  TeamPeople::OnFounded(call, team);
  info.update({{"teamId", team}, {"memberCount", 1}});
  return {.data = info};
});

const Function joinTeam("JoinTeam", [](const Function::Call& call) -> Function::Result {
  const std::string team = call.Text("teamId"), current = Teams::Of(call.tree, call.caller);
  if (!team.empty() && team == current) throw Refusal{409, TeamAnswers::isMember};
  if (!current.empty()) throw Refusal{409, TeamAnswers::isElsewhere};
  const nlohmann::json info =
      team.empty() || team.find('/') != team.npos ? nlohmann::json() : call.tree.Read(Teams::InfoPath(team));
  if (!info.is_object()) throw Refusal{404, TeamAnswers::isGone};
  if (call.arguments.value("level", 0) < info.value("required_level", 0))
    throw Refusal{403, TeamAnswers::wantsHigherLevel};
  if (info.value("memberCount", 0) >= Teams::mostMembers && !TeamPeople::MakeRoom(call, team))
    throw Refusal{403, TeamAnswers::isFull};
  // Guests would fill all teams that no player leads.
  constexpr int newMembers = 5;  // a day
  if (Person::Find(info.value("leader", "")) &&
      !Shares::Take(call, call.sender, "places in " + team, newMembers, Shares::Tomorrow(call)))
    throw Refusal{429, TeamAnswers::tooManyCame};
  if (Teams::IsOpenTo(call.tree, team, call.caller)) {
    Teams::Enter(call, team, call.caller);
    Teams::Tell(call, team, call.caller, Teams::UserJoined);
    TeamPeople::OnJoined(call, team, call.caller);
    return {.message = TeamAnswers::hasJoined};
  }
  const std::string line = Teams::Ask(call, team, call.caller);
  if (!line.empty()) TeamPeople::OnRequest(call, team, line);
  return {.message = TeamAnswers::hasAsked};
});

// The game says when a new day has begun since the last time: then leaving counts from one again.
const Function leave("LeaveTeam", [](const Function::Call& call) -> Function::Result {
  const std::string team = OwnTeam(call), status = Teams::StatusPath(call.caller);
  const nlohmann::json count = call.tree.Read(status + "/leaveCounter");
  const bool isFirst = call.arguments.value("reset", false) || !count.is_number_integer();
  Teams::Tell(call, team, call.caller, Teams::UserLeft);
  Teams::Leave(call, team, call.caller);
  call.Write({{status + "/leaveCounter", isFirst ? 1 : count.get<int>() + 1}, {status + "/lastLeave", call.now}});
  return {};
});

// --- The leader

const Function kick("KickMember", [](const Function::Call& call) -> Function::Result {
  const std::string team = LedTeam(call), player = call.Text("userId");
  if (player == call.caller || Teams::Of(call.tree, player) != team) throw Refusal{404, "there is no such member"};
  Teams::SendAway(call, team, player, call.caller, "team_letter_away");
  Teams::CloseTo(call, team, player);
  return {};
});

const Function accept("AcceptRequest", [](const Function::Call& call) -> Function::Result {
  Teams::Answer(call, LedTeam(call), call.Text("requestId"), call.caller, true);
  return {};
});

const Function reject("RejectRequest", [](const Function::Call& call) -> Function::Result {
  Teams::Answer(call, LedTeam(call), call.Text("requestId"), call.caller, false);
  return {};
});

// --- Hearts and points

// One request at a time; an old one makes room.
const Function ask("AskTeamLives", [](const Function::Call& call) -> Function::Result {
  const std::string team = OwnTeam(call), last = Teams::StatusPath(call.caller) + "/lastAskedLives";
  const nlohmann::json asked = call.tree.Read(last), chat = call.tree.Read("team/chat/" + team);
  // Not when a clock was ahead then.
  if (asked.is_number() && asked <= call.now && asked.get<std::int64_t>() + halfDay > call.now)
    throw Refusal{409, "you have asked already"};
  for (const auto& [key, line] : chat.items())
    if (Teams::IsFrom(line, call.caller, Teams::RequestLives)) call.Write({{Teams::LinePath(team, key), nullptr}});
  const std::string line = Teams::Say(call, team, call.caller, Teams::RequestLives, {});
  call.Write({{last, call.now}});
  TeamPeople::OnWish(call, team, line);
  return {.data = {{line, call.tree.Read(Teams::LinePath(team, line))}}};
});

const Function give("SendTeamLives", [](const Function::Call& call) -> Function::Result {
  Teams::GiveHeart(call, OwnTeam(call), call.Text("chatId"), call.caller);
  return {};
});

// Called once for every hundred that a member has earned, ten with each won level and each heart. Somebody untiring
// wins three hundred levels a day; more counts nothing, nor does what a team gets at one address from more of such
// people.
const Function earn("UpdateTeamActivePoint", [](const Function::Call& call) -> Function::Result {
  constexpr int untiring = 30, people = 5;
  const std::string team = OwnTeam(call), points = Teams::InfoPath(team) + "/ap";
  const std::int64_t end = Shares::Tomorrow(call);
  if (!Shares::Take(call, call.caller, "points", untiring, end) ||
      !Shares::Take(call, call.sender, "points of " + team, people * untiring, end))
    return {};
  const nlohmann::json before = call.tree.Read(points);
  call.Write({{points, (before.is_number_integer() ? before.get<int>() : 0) + 100}});
  return {};
});

}  // namespace
