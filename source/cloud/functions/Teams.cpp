/*
 * Keeps teams in the tree: info, members, chat and the players sent away lie under the team's id,
 * and each player's own status names their team. A membership therefore stands in two places, and
 * Enter and Leave change both and count the members anew. Notices and requests go through Say,
 * which finds a free key and then trims the chat. Answer and GiveHeart make their checks before
 * they write, so a refusal leaves the tree as it was. Beside these, timed work clears the week's
 * hearts and mends search keys, and a watcher moves chat lines whose time lies too far ahead.
 */
#include "cloud/functions/Teams.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "cloud/Crowd.h"
#include "cloud/DueWork.h"
#include "cloud/EachDay.h"
#include "cloud/Form.h"
#include "cloud/Mailbox.h"
#include "cloud/OnWrite.h"
#include "cloud/Ordered.h"
#include "cloud/Refusal.h"
#include "cloud/Schedule.h"
#include "cloud/SearchKey.h"
#include "cloud/TeamAnswers.h"
#include "cloud/TreePath.h"
#include "cloud/simulated/Person.h"

namespace {

// As games search for them: by name, and by the level that they ask for.
const Ordered byName("team/info", "sn"), byLevel("team/info", "required_level");

// The hearts that members gave count until the week's end: "TEAM/TIME".
const DueWork newWeek("team week", [](const DueWork::Call& call) {
  // GiveHeart plans this with a key such as "abc/1700000000000", of which "abc" is the team. If
  // the team is gone by then, there are no members and nothing happens.
  const std::string team = call.key.substr(0, call.key.find('/'));
  const nlohmann::json members = call.tree.Read("team/members/" + team);
  for (const auto& [player, member] : members.items())
    if (member.contains("helps")) call.Write({{Teams::MemberPath(team, player) + "/helps", nullptr}});
});

// Older clouds knew only the capitals of English. None had more teams than can be read at once.
const EachDay searchKeys("team search", [](const EachDay::Call& call) {
  // The mark is written together with the keys, and from then on each day stops at it. Only keys
  // that differ from the stored ones are written.
  constexpr const char* done = "server/searchKeys";
  if (call.tree.Has(done)) return;
  Tree::Values keys{{done, true}};
  const nlohmann::json teams = call.tree.ReadFields("team/info", {"name", "sn"});
  for (const auto& [team, info] : teams.items())
    if (const std::string key = SearchKey(Form::Text(info, "name")); key != Form::Text(info, "sn"))
      keys[Teams::InfoPath(team) + "/sn"] = key;
  call.Write(keys);
});

// Who has been there longest, players before simulated people; empty when nobody is left.
std::string Eldest(const nlohmann::json& members) {
  // Tuples compare from left to right, and false comes before true: a player who joined at 500
  // goes before a simulated person who joined at 100. After that the earlier time decides, then
  // the id. A member without a time counts as 0 and so as very old.
  std::vector<std::tuple<bool, std::int64_t, std::string>> order;
  for (const auto& [player, member] : members.items())
    order.emplace_back(Person::Find(player).has_value(), member.value("joinedSince", std::int64_t{0}), player);
  return order.empty() ? std::string() : std::get<std::string>(std::ranges::min(order));
}

// The newest lines, and the newest requests of either kind. Guests who only come and go don't push out members.
const Crowd chats(
    "team/chat/*", Teams::mostLines, {"type", "userId"},
    [](const std::string& key, const nlohmann::json& line) -> std::optional<Crowd::Place> {
      // The key of a line is its time, as FreeLine makes it. Only the two requests are kinds of
      // their own; notices and everything else share the kind of messages.
      const std::int64_t type = Form::Number(line, "type");
      const bool isRequest = type == Teams::RequestLives || type == Teams::RequestJoin;
      return Crowd::Place{.time = std::atoll(key.c_str()),
                          .kind = isRequest ? static_cast<int>(type) : Teams::Message,
                          .sender = Form::Text(line, "userId")};
    },
    [](const Tree& tree, const std::string& chat) {
      // Of "team/chat/abc" the third part, "abc", is the team.
      return Teams::Members(tree, std::string(TreePath::Split(chat)[2]));
    });

// Whom the leader has sent away.
std::string AwayPath(const std::string& team, const std::string& player) { return "team/away/" + team + "/" + player; }

// Two lines in the same millisecond would overwrite each other. If 1000 and 1001 are taken, the
// line gets 1002.
std::string FreeLine(const Tree& tree, const std::string& team, std::int64_t time) {
  while (tree.Has(Teams::LinePath(team, std::to_string(time)))) ++time;
  return std::to_string(time);
}

const OnWrite linesAhead("team/chat/*/*", [](const OnWrite::Call& call) {
  // A removed line arrives as null and has nothing to move.
  if (!call.value.is_null()) Teams::PutRight(call, call.names[0], call.names[1], call.value);
});

// The chat may have dropped the line meanwhile, or it may be somebody else's, so being noted as
// pending proves nothing.
bool IsAsking(const Tree& tree, const std::string& path, const std::string& player) {
  const nlohmann::json line = tree.Read(path);
  return line.is_object() && Teams::IsFrom(line, player, Teams::RequestJoin);
}

// What a player has asked of closed teams, but for the newest: the line that asked is known for each, since nobody
// reads so many chats at once.
void Withdraw(const Work& work, const std::string& player, std::size_t kept) {
  const std::string pending = Teams::StatusPath(player) + "/pendingTeams";
  std::vector<std::pair<std::int64_t, std::string>> asked;
  const nlohmann::json all = work.tree.Read(pending);
  for (const auto& [team, line] : all.items()) asked.emplace_back(line, team);
  // This also keeps the subtraction below from going under zero, as sizes have no sign.
  if (asked.size() <= kept) return;
  std::ranges::sort(asked);
  // Sorted by the line's time, the oldest come first, and cutting the end spares the newest. With
  // 31 requests and 30 to keep, one is left here to be removed; with 0 to keep, all are.
  asked.resize(asked.size() - kept);
  Tree::Values removed;
  for (const auto& [line, team] : asked) {
    const std::string path = Teams::LinePath(team, std::to_string(line));
    // The note about the team goes in any case, the chat line only if it is still this player's
    // request.
    if (IsAsking(work.tree, path, player)) removed[path] = nullptr;
    removed[pending + "/" + team] = nullptr;
  }
  work.Write(removed);
}

}  // namespace

std::string Teams::InfoPath(const std::string& team) { return "team/info/" + team; }
std::string Teams::MemberPath(const std::string& team, const std::string& player) {
  return "team/members/" + team + "/" + player;
}
std::string Teams::StatusPath(const std::string& player) { return "team/players/" + player; }
std::string Teams::LinePath(const std::string& team, const std::string& line) {
  return "team/chat/" + team + "/" + line;
}

// Empty means no team, which callers use as their test for it.
std::string Teams::Of(const Tree& tree, const std::string& player) {
  const nlohmann::json team = tree.Read(StatusPath(player) + "/teamId");
  return team.is_string() ? team.get<std::string>() : std::string();
}

std::set<std::string> Teams::Members(const Tree& tree, const std::string& team) {
  std::set<std::string> members;
  // An empty id would make a path that names no team, so it gives an empty set without a read.
  const nlohmann::json all = team.empty() ? nlohmann::json() : tree.ReadFields("team/members/" + team, {});
  for (const auto& [id, member] : all.items()) members.insert(id);
  return members;
}

std::string Teams::NameOf(const Tree& tree, const std::string& player) {
  const nlohmann::json name = tree.Read("users/" + player + "/public/a");
  return name.is_string() ? Form::Name(name) : std::string();
}

// --- The chat

bool Teams::IsFrom(const nlohmann::json& line, const std::string& player, LineType type) {
  // The line has to be an object, or value() throws; IsAsking checks that first.
  return line.value("type", -1) == type && line.value("userId", "") == player;
}

std::string Teams::Say(const Work& work, const std::string& team, const std::string& player, LineType type,
                       nlohmann::json line) {
  const std::string key = FreeLine(work.tree, team, work.now);
  // These two overwrite what the given line may hold under the same names. An empty line comes in
  // as null and becomes an object here.
  line.update({{"userId", player}, {"type", type}});
  work.Write({{LinePath(team, key), line}});
  // Trimmed after the write, so that the new line is counted too.
  chats.Limit(work, "team/chat/" + team);
  return key;
}

void Teams::PutRight(const Work& work, const std::string& team, const std::string& line, const nlohmann::json& said) {
  constexpr std::int64_t tolerance = 60'000;
  // Lines are ranked by their key, so one from a clock far ahead would stay newest for long. One
  // exactly a minute ahead may stay; a millisecond more and it moves to the present.
  if (std::atoll(line.c_str()) <= work.now + tolerance) return;
  work.Write({{LinePath(team, line), nullptr}, {LinePath(team, FreeLine(work.tree, team, work.now)), said}});
}

void Teams::Tell(const Work& work, const std::string& team, const std::string& player, NoticeType what,
                 const std::string& by) {
  // The names are copied into the line as they are now: first whom it is about, then who did it.
  nlohmann::json names{NameOf(work.tree, player)};
  if (!by.empty()) names.push_back(NameOf(work.tree, by));
  Say(work, team, player, Notice, {{"autoGenMsgType", what}, {"name", names}});
}

// --- Members

std::int64_t Teams::OpenIndex(int level, std::int64_t time) {
  // Puts the digits of the level before those of the time: level 12 at 1700000000000 gives
  // 121700000000000. Sorted by it, teams go by level and then by age. The clamp keeps this at 18
  // digits, which still fit into 64 bits.
  return std::stoll(std::to_string(std::clamp(level, 0, 99999)) + std::to_string(time));
}

bool Teams::IsOpenTo(const Tree& tree, const std::string& team, const std::string& player) {
  return tree.Read(InfoPath(team) + "/open") == true && !tree.Has(AwayPath(team, player));
}

void Teams::CloseTo(const Work& work, const std::string& team, const std::string& player) {
  work.Write({{AwayPath(team, player), true}});
}

std::string Teams::Ask(const Work& work, const std::string& team, const std::string& player) {
  constexpr std::size_t mostRequests = 30;
  const std::string pending = StatusPath(player) + "/pendingTeams/" + team;
  const nlohmann::json known = work.tree.Read(pending);
  // Whoever still has a request standing gets an empty answer and no second line. If the chat has
  // dropped the line, they may ask again.
  if (known.is_number() && IsAsking(work.tree, LinePath(team, known.dump()), player)) return {};
  const std::string line = Say(work, team, player, RequestJoin, {});
  work.Write({{pending, std::stoll(line)}});
  // Comes after the new request is noted, so that this is among the newest and stays.
  Withdraw(work, player, mostRequests);
  return line;
}

void Teams::Answer(const Work& work, const std::string& team, const std::string& line, const std::string& leader,
                   bool isAccepted) {
  const nlohmann::json request = work.tree.Read(LinePath(team, line));
  if (!request.is_object() || request.value("type", -1) != RequestJoin) throw Refusal{404, "there is no such request"};
  // Checked before the request is removed: it stays in a full team and can be accepted once there
  // is room.
  if (isAccepted && work.tree.Read(InfoPath(team)).value("memberCount", 0) >= mostMembers)
    throw Refusal{403, TeamAnswers::isFull};
  const std::string player = request.value("userId", "");
  work.Write({{LinePath(team, line), nullptr}, {StatusPath(player) + "/pendingTeams/" + team, nullptr}});
  // Of who asked twice long ago a line may be left, also after they came into another team.
  if (isAccepted && !Of(work.tree, player).empty()) return;
  if (isAccepted) Enter(work, team, player);
  Tell(work, team, player, isAccepted ? UserAccepted : UserRejected, leader);
}

void Teams::Enter(const Work& work, const std::string& team, const std::string& player) {
  // With 0 to keep, all their open requests go, so no other leader can still accept them.
  Withdraw(work, player, 0);
  work.Write({{MemberPath(team, player), {{"joinedSince", work.now}}},
              {StatusPath(player) + "/teamId", team},
              {AwayPath(team, player), nullptr}});
  // Counted from the tree after the write above, so entering twice doesn't count twice.
  work.Write({{InfoPath(team) + "/memberCount", work.tree.Read("team/members/" + team).size()}});
}

void Teams::Leave(const Work& work, const std::string& team, const std::string& player) {
  work.Write({{MemberPath(team, player), nullptr},
              {"team/online/" + team + "/" + player, nullptr},
              {StatusPath(player) + "/teamId", nullptr}});
  // Read after the removal, so the one who leaves can't be the eldest.
  const nlohmann::json members = work.tree.Read("team/members/" + team);
  const std::string eldest = Eldest(members);
  if (eldest.empty()) {
    // With the last member the whole team goes. The brackets join part and team first, since two
    // plain texts can't be added.
    for (const char* part : {"info/", "members/", "online/", "chat/", "away/"})
      work.Write({{"team/" + (part + team), nullptr}});
    return;
  }
  work.Write({{InfoPath(team) + "/memberCount", members.size()}});
  if (work.tree.Read(InfoPath(team) + "/leader") == player) Promote(work, team, eldest);
}

void Teams::SendAway(const Work& work, const std::string& team, const std::string& player, const std::string& by,
                     const std::string& letter) {
  Leave(work, team, player);
  Tell(work, team, player, UserKicked, by);
  SendLetter(work, team, player, letter);
}

void Teams::Promote(const Work& work, const std::string& team, const std::string& player) {
  work.Write({{InfoPath(team) + "/leader", player}});
  Tell(work, team, player, LeaderChanged);
}

void Teams::SendLetter(const Work& work, const std::string& team, const std::string& player,
                       const std::string& letter) {
  // Simulated people get no letters.
  if (Person::Find(player)) return;
  const std::string name = Form::Name(work.tree.Read(InfoPath(team)), "name");
  Mailbox::Put(work, player, Mailbox::Letter, {{"c", name}, {"j", letter + "_title"}, {"k", letter}});
}

void Teams::GiveHeart(const Work& work, const std::string& team, const std::string& line, const std::string& player) {
  const nlohmann::json request = work.tree.Read(LinePath(team, line));
  if (!request.is_object() || request.value("type", -1) != RequestLives)
    throw Refusal{404, "nobody asks for this heart"};
  const std::string asking = request["userId"];
  const nlohmann::json given = request.value("livesRecieved", nlohmann::json::object());
  if (asking == player) throw Refusal{403, "this is your own request"};
  // There is one entry for each giver, so the size is the number of hearts given.
  if (given.contains(player) || given.size() >= mostHearts) throw Refusal{409, "this heart was given already"};
  // The heart is noted with the request and with the giver, there under the line's key, so one
  // request counts once for a member.
  work.Write(
      {{LinePath(team, line) + "/livesRecieved/" + player, 1}, {MemberPath(team, player) + "/helps/" + line, 1}});
  if (!Person::Find(asking))
    Mailbox::Put(work, asking, Mailbox::Heart, {{"a", player}, {"c", NameOf(work.tree, player)}, {"d", {"1 lives"}}});
  // The Monday after this week: from a Wednesday it is five days ahead, from a Monday seven. All
  // hearts of a team in one week make the same key.
  const std::int64_t end = Schedule::Start(Schedule::Monday(Schedule::DayOf(work.now)) + std::chrono::days(7));
  newWeek.Plan(work, team + "/" + std::to_string(end), end);
}
