/*
 * Plans what simulated people do in teams as delayed work and does it when that falls due. The
 * functions at the end turn an event into jobs, each with a key that holds the team and, where
 * needed, the line of the chat and the person. A job reads the tree afresh, since members and
 * lines may have changed while it waited, and returns without a word when its reason has gone. The
 * jobs talk and knock also plan themselves again, so each runs on until a check ahead of that
 * planning stops it.
 */
#include "cloud/simulated/TeamPeople.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "cloud/DueWork.h"
#include "cloud/OnWrite.h"
#include "cloud/functions/Teams.h"
#include "cloud/simulated/Chance.h"
#include "cloud/simulated/People.h"
#include "cloud/simulated/Spans.h"
#include "cloud/simulated/Wins.h"

namespace {

// --- Who is there

struct Members {
  // Only the simulated ones are listed; of the real players the number is enough.
  std::vector<Person> people;
  int players = 0;
};

// Whoever Person::Find doesn't know counts as a real player.
Members MembersOf(const Tree& tree, const std::string& team) {
  Members members;
  const nlohmann::json all = tree.Read("team/members/" + team);
  for (const auto& [id, member] : all.items())
    if (const auto person = Person::Find(id))
      members.people.push_back(*person);
    else
      ++members.players;
  return members;
}

// One of them, the same for the same `reason`.
const Person& Choose(const std::vector<Person>& people, const std::string& reason, std::int64_t now) {
  // A chance of 0.5 among five people gives index 2. The list must not be empty, so callers check
  // that first.
  return people[static_cast<std::size_t>(Chance(reason, now) * static_cast<double>(people.size()))];
}

// Somebody without a team who may come into this one.
std::vector<Person> Newcomer(const Work& work, const std::string& team) {
  // Whoever has asked another team and still waits is passed over too, or they might end up wanted
  // by two teams. Callers loop over the result, so finding nobody needs no case of its own.
  const int level = work.tree.Read(Teams::InfoPath(team)).value("required_level", 0);
  return People::Some(1, team, work.now, [&](const Person& person) {
    return person.Levels(work.now) >= level && Teams::Of(work.tree, person.Id()).empty() &&
           !work.tree.Has(Teams::StatusPath(person.Id()) + "/pendingTeams");
  });
}

// Where a player leads, they may have to ask.
void Knock(const Work& work, const std::string& team, const Person& person) {
  const std::string leader = work.tree.Read(Teams::InfoPath(team)).value("leader", "");
  // Under a simulated leader the newcomer enters at once, even if the team isn't open. Only a
  // player's closed team is asked, and then nothing is announced yet.
  if (!Person::Find(leader) && !Teams::IsOpenTo(work.tree, team, person.Id()))
    return void(Teams::Ask(work, team, person.Id()));
  Teams::Enter(work, team, person.Id());
  Teams::Tell(work, team, person.Id(), Teams::UserJoined);
}

// --- What they say, in the language of the team's country

std::string Language(const Tree& tree, const std::string& team) {
  const nlohmann::json languages = tree.Read("simulated/talk/languages");
  // A country that is missing or not in the table gives English. The table itself has to be there,
  // since value() throws on anything but an object.
  return languages.value(tree.Read(Teams::InfoPath(team)).value("country", ""), "EN");
}

// One of the lines of that kind, never the same twice running, with a name or a number in it.
void Say(const Work& work, const std::string& team, const Person& person, const std::string& kind,
         const std::string& detail) {
  const nlohmann::json lines = work.tree.Read("simulated/talk/" + Language(work.tree, team) + "/" + kind);
  // With one line the step below could only lead back to it, and with none the remainder would
  // divide by zero.
  if (lines.size() < 2) return;
  const std::string memory = "simulated/said/" + team + "/" + kind;
  const nlohmann::json last = work.tree.Read(memory);
  const std::size_t step = 1 + static_cast<std::size_t>(Chance(team, work.now) * static_cast<double>(lines.size() - 1));
  const std::size_t next = ((last.is_number() ? last.get<std::size_t>() : 0) + step) % lines.size();
  std::string line = lines[next];
  if (const std::size_t place = line.find("{0}"); place != line.npos) line.replace(place, 3, detail);
  Teams::Say(work, team, person.Id(), Teams::Message, {{"message", line}});
  // Remembered by team and kind, not by person, so two people don't repeat each other either.
  work.Write({{memory, next}});
}

// "TEAM/PLAYER"
const DueWork greeting("team greeting", 4 * minute, [](const DueWork::Call& call) {
  const std::size_t end = call.key.find('/');
  const std::string team = call.key.substr(0, end), player = call.key.substr(end + 1);
  const Members members = MembersOf(call.tree, team);
  // The player may have left again in the minutes since joining, and then nobody greets them.
  if (members.people.empty() || Teams::Of(call.tree, player) != team) return;
  Say(call, team, Choose(members.people, team, call.now), "greetings", Teams::NameOf(call.tree, player));
});

const DueWork answer("team answer", 8 * minute, [](const DueWork::Call& call) {
  const Members members = MembersOf(call.tree, call.key);
  if (!members.people.empty()) Say(call, call.key, Choose(members.people, call.key, call.now), "answers", "");
});

// Only a new line can bring an answer, not a change to an old one. The delay has a draw of its
// own: with the one that had to be below 0.4, it would end before 3.8 minutes instead of 8.
const OnWrite line("team/chat/*/*", [](const OnWrite::Call& call) {
  if (call.before.is_null() && Chance(call.path) < 0.4)
    answer.Plan(call, call.names[0], call.now + Between(minute, 8 * minute, Chance(call.path, 1)));
});

// --- The day

// Requests of theirs that nobody has filled, or everybody.
void TidyUp(const Work& work, const std::string& team) {
  const nlohmann::json chat = work.tree.Read("team/chat/" + team);
  for (const auto& [key, each] : chat.items()) {
    // The key of such a line is its time in milliseconds, so one written 13 hours ago goes and one
    // from 11 hours ago stays.
    if (each.value("type", -1) == Teams::RequestLives && Person::Find(each.value("userId", "")) &&
        std::stoll(key) + 12 * hour < work.now)
      work.Write({{Teams::LinePath(team, key), nullptr}});
    Teams::PutRight(work, team, key, each);
  }
}

// Whoever has given up playing makes room for somebody new.
void Replace(const Work& work, const std::string& team, const Person& person) {
  // Leaving comes before the search, so the place is free when the next one knocks. If nobody
  // fits, the team just stays smaller.
  Teams::Tell(work, team, person.Id(), Teams::UserLeft);
  Teams::Leave(work, team, person.Id());
  for (const Person& next : Newcomer(work, team)) Knock(work, team, next);
}

// One level counted today or on the 13 days before is enough. A player without any record of wins
// counts as inactive.
bool IsActive(const Work& work, const std::string& player) { return Wins::ADay(work.tree, player, work.now) > 0; }

// Who leads would be asked in vain, and the others could only leave: the eldest of the players who are still there
// takes over.
void ReplaceLeader(const Work& work, const std::string& team) {
  const nlohmann::json members = work.tree.Read("team/members/" + team);
  const std::string leader = work.tree.Read(Teams::InfoPath(team)).value("leader", "");
  const auto since = [&](const std::string& id) { return members[id].value("joinedSince", std::int64_t{0}); };
  // The order matters: since() reads the leader's entry by key from a constant object, which is
  // allowed only once contains() has found it. A leader who joined 10 days ago stays even without
  // a win, as two weeks without one can't be told yet.
  if (Person::Find(leader) || !members.contains(leader) || since(leader) > work.now - 14 * day ||
      IsActive(work, leader))
    return;
  std::string next;
  // A member without "joinedSince" counts as 0 and so as the eldest. When no player is active, the
  // leader stays.
  for (const auto& [id, member] : members.items())
    if (!Person::Find(id) && IsActive(work, id) && (next.empty() || since(id) < since(next))) next = id;
  if (next.empty()) return;
  Teams::Promote(work, team, next);
  Teams::SendLetter(work, team, leader, "team_letter_leader");
}

// Where one of them leads, a player who hasn't won a level for two weeks gives way, but not for one who has just come.
bool FreeAPlace(const Work& work, const std::string& team, std::int64_t justCome) {
  const std::string leader = work.tree.Read(Teams::InfoPath(team)).value("leader", "");
  if (!Person::Find(leader)) return false;
  const nlohmann::json members = work.tree.Read("team/members/" + team);
  for (const auto& [id, member] : members.items()) {
    // Someone who came 5 hours ago and has won nothing may lose the place when MakeRoom asks,
    // which spares one hour, but not to the talk, which spares a day.
    const bool isNew = member.value("joinedSince", std::int64_t{0}) > work.now - justCome;
    if (isNew || Person::Find(id) || IsActive(work, id)) continue;
    // One place at a time: the first who fits in the order of the ids goes, not the one who has
    // been idle longest.
    Teams::SendAway(work, team, id, leader, "team_letter_place");
    return true;
  }
  return false;
}

// The 9 hours are also the longest delay that this is planned with; the other jobs here likewise
// name a span no shorter than their delays.
const DueWork talk("team talk", 9 * hour, [](const DueWork::Call& call) {
  const std::string& team = call.key;
  const Members members = MembersOf(call.tree, team);
  // Without players the talk isn't planned again and falls silent, until OnJoined starts it anew.
  if (!members.players) return;
  // Planned before anything else, so that no return below can end the chain. A chance of 0.5 means
  // 3 + 3 = 6 hours.
  talk.Plan(call, team, call.now + Between(3 * hour, 9 * hour, Chance(team, call.now)));
  ReplaceLeader(call, team);
  if (members.players + static_cast<int>(members.people.size()) >= Teams::mostMembers) FreeAPlace(call, team, day);
  if (members.people.empty()) return;
  TidyUp(call, team);
  const Person& person = Choose(members.people, team, call.now);
  // Only the person chosen this time is looked at, so a team loses at most one of them per talk.
  if (person.Leaves() < call.now) return Replace(call, team, person);
  if (Chance(team, call.now, 1) < 0.3)
    Teams::Say(call, team, person.Id(), Teams::RequestLives, {});
  else
    Say(call, team, person, "levels", std::to_string(person.Levels(call.now)));
});

// Where a player leads, somebody asks to come in: often at first, then about once a day.
const DueWork knock("team knock", 48 * hour, [](const DueWork::Call& call) {
  const std::string& team = call.key;
  const nlohmann::json info = call.tree.Read(Teams::InfoPath(team));
  // A team that is gone or led by a simulated person ends this for good, as only OnFounded starts
  // it.
  if (!info.is_object() || Person::Find(info.value("leader", ""))) return;
  const int members = info.value("memberCount", 0);
  // Below six members the next visit comes after 1.5 to 6 hours, from then on after 12 to 48.
  const std::int64_t pause = members < 6 ? 3 * hour : 24 * hour;
  knock.Plan(call, team, call.now + Between(pause / 2, 2 * pause, Chance(team, call.now)));
  // Checked after planning, so a team that is half full now gets newcomers again if it shrinks.
  if (members >= Teams::mostMembers / 2) return;
  for (const Person& person : Newcomer(call, team)) Knock(call, team, person);
});

// --- Requests; "TEAM/LINE", and for hearts also "/PERSON"

const DueWork request("team request", 9 * minute, [](const DueWork::Call& call) {
  const std::size_t end = call.key.find('/');
  const std::string team = call.key.substr(0, end), asked = call.key.substr(end + 1);
  const nlohmann::json info = call.tree.Read(Teams::InfoPath(team)),
                       line = call.tree.Read(Teams::LinePath(team, asked));
  // A player who leads answers requests in person, and a line that has been taken back needs no
  // answer.
  if (!info.is_object() || !line.is_object() || !Person::Find(info.value("leader", ""))) return;
  Teams::Answer(call, team, asked, info["leader"], true);
  // The greeting checks membership again when it's due, so it does no harm if the player didn't
  // get in.
  TeamPeople::OnJoined(call, team, line.value("userId", ""));
});

const DueWork teamHeart("team heart", hour, [](const DueWork::Call& call) {
  // "red/170/ann" has its slashes at 3 and 7, which gives "red", "170" and "ann".
  const std::size_t end = call.key.find('/'), next = call.key.find('/', end + 1);
  const std::string team = call.key.substr(0, end), asked = call.key.substr(end + 1, next - end - 1);
  const std::string person = call.key.substr(next + 1);
  const nlohmann::json wish = call.tree.Read(Teams::LinePath(team, asked));
  // All this is checked now and not when planned: in up to 55 minutes the line may have gone,
  // others may have filled it, or the person may have left.
  if (wish.is_object() && wish.value("livesRecieved", nlohmann::json::object()).size() < Teams::mostHearts &&
      Teams::Of(call.tree, person) == team)
    Teams::GiveHeart(call, team, asked, person);
});

}  // namespace

bool TeamPeople::MakeRoom(const Work& work, const std::string& team) { return FreeAPlace(work, team, hour); }

void TeamPeople::OnFounded(const Work& work, const std::string& team) {
  knock.Plan(work, team, work.now + Between(10 * minute, 40 * minute, Chance(team)));
  talk.Plan(work, team, work.now + 3 * hour);
}

// Also called from the request job above, for those whom a simulated leader lets in.
void TeamPeople::OnJoined(const Work& work, const std::string& team, const std::string& player) {
  greeting.Plan(work, team + "/" + player, work.now + Between(minute, 4 * minute, Chance(player, work.now)));
  talk.Plan(work, team, work.now + Between(hour, 3 * hour, Chance(player, work.now, 1)));
}

void TeamPeople::OnRequest(const Work& work, const std::string& team, const std::string& line) {
  request.Plan(work, team + "/" + line, work.now + Between(2 * minute, 9 * minute, Chance(line)));
}

void TeamPeople::OnWish(const Work& work, const std::string& team, const std::string& line) {
  std::vector<Person> people = MembersOf(work.tree, team).people;
  // Shuffles them. The draw depends on the id and one fixed time, so it stays the same however
  // often the sort asks for it, as a sort needs.
  std::ranges::sort(people, {}, [&](const Person& person) { return Chance(person.Id(), work.now); });
  // Three to five people, or all if there are fewer: a chance of 0.5 gives 3 + 1 = 4.
  const std::size_t count = std::min(people.size(), 3 + static_cast<std::size_t>(3 * Chance(line)));
  for (std::size_t i = 0; i < count; ++i)
    teamHeart.Plan(work, team + "/" + line + "/" + people[i].Id(),
                   work.now + Between(2 * minute, 55 * minute, Chance(line, static_cast<std::int64_t>(i))));
}
