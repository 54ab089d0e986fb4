// Twelve teams of simulated people, one for each badge. They come when somebody first looks for teams.

#include <algorithm>
#include <nlohmann/json.hpp>

#include "cloud/OnFirstRead.h"
#include "cloud/SearchKey.h"
#include "cloud/functions/Teams.h"
#include "cloud/simulated/Chance.h"
#include "cloud/simulated/People.h"
#include "cloud/simulated/Spans.h"

namespace {

// Who leads has won the most levels; the others came one after the other.
void Found(const Work& work, nlohmann::json info, std::vector<Person> people) {
  // The leader is the first after this sort, so the list must not be empty.
  std::ranges::sort(people, std::greater(), [&](const Person& person) { return person.Levels(work.now); });
  const std::string team = info["badge"];
  // From 60 to 360 days ago; a chance of 0.5 gives 210.
  const std::int64_t created = work.now - static_cast<std::int64_t>((60 + 300 * Chance(team)) * day);
  Tree::Values values;
  for (const Person& person : people) {
    // Compares addresses, which works only because the loop takes each person by reference.
    const bool isLeader = &person == &people.front();
    // Nobody but the leader joins before they first played. For a team of 200 days and a person of
    // 100, a chance of 0.25 puts the joining 25 days ago.
    const std::int64_t since = std::max(created, person.FirstPlayed());
    const auto past = static_cast<std::int64_t>(static_cast<double>(work.now - since) * Chance(person.Id()));
    nlohmann::json member{{"joinedSince", isLeader ? created : work.now - past}};
    // None to seven helpers; with none the member has no "helps" at all.
    for (int i = static_cast<int>(8 * Chance(person.Id(), 1)); i > 0; --i) member["helps"]["h" + std::to_string(i)] = 1;
    values[Teams::MemberPath(team, person.Id())] = member;
    values[Teams::StatusPath(person.Id()) + "/teamId"] = team;
  }
  // Counts the people really found, who may be fewer than planned. Ten of them and a chance of 0.5
  // give 10 * 100 * 11 = 11000 for "ap".
  info.update({{"created", created},
               {"leader", people.front().Id()},
               {"memberCount", people.size()},
               {"ap", static_cast<int>(people.size()) * 100 * static_cast<int>(1 + 20 * Chance(team, 2))},
               {"sn", SearchKey(info["name"])}});
  if (info["open"] == true) info["open_index"] = Teams::OpenIndex(info["required_level"], created);
  values[Teams::InfoPath(team)] = info;
  work.Write(values);
}

// The smallest choose first, so that each gets enough.
const OnFirstRead teams("team", [](const Work& work) {
  std::vector<nlohmann::json> plans = work.tree.Read("simulated/teams");
  std::ranges::sort(plans, {}, [](const nlohmann::json& plan) { return plan["members"].get<int>(); });
  std::vector<std::string> taken;
  for (nlohmann::json& plan : plans) {
    // Sees `taken` by reference, so whoever an earlier team got is out for the later ones.
    const auto fits = [&](const Person& person) {
      return person.Levels(work.now) >= plan["required_level"] && std::ranges::find(taken, person.Id()) == taken.end();
    };
    const std::vector<Person> people = People::Some(plan["members"], plan["badge"], work.now, fits);
    for (const Person& person : people) taken.push_back(person.Id());
    // What is left of the plan becomes the team's info, where this number has no place.
    plan.erase("members");
    if (!people.empty()) Found(work, plan, people);
  }
});

}  // namespace
