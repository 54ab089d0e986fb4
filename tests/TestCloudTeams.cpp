/*
 * Plays named players against a CloudDesk and checks what the team functions leave in the tree,
 * the chats and the mailboxes. Ask gives back the answer's JSON or, on refusal, the bare status
 * number, so results can be compared with 403 or 409. Time stands in `now`, which the tests move
 * by hand, often followed by Renew for whoever asks next. Club founds a team of players and reads
 * through a function registered here; Newcomer meets the simulated teams and reads as the player.
 * Chat keys are times in milliseconds, so walking through a chat goes from the oldest line to the
 * newest.
 */
#include <algorithm>

#include "CloudDesk.h"
#include "cloud/FunctionResult.h"
#include "cloud/SearchKey.h"
#include "cloud/functions/Teams.h"
#include "cloud/simulated/Person.h"

namespace {

// Older clouds kept when a team was asked last, which isn't always the key of the line that asked.
const Function askedLater("test-asked-later", [](const Function::Call& call) -> Function::Result {
  // Puts the present time over the one kept for the request. Club::Call has moved the clock at
  // least a second since then, so the value no longer equals the key of the request's chat line.
  call.Write({{Teams::StatusPath(call.caller) + "/pendingTeams/" + call.Text("teamId"), call.now}});
  return {};
});

// Reads straight from the tree, so Club's checks don't depend on what the asking player may see. A
// path with nothing under it gives null, by which the tests tell that something is gone.
const Function readTeams("test-teams", [](const Function::Call& call) -> Function::Result {
  return {.data = call.tree.Read("team/" + call.Text("path"))};
});

// Takes away the mark at server/searchKeys and leaves a stale search name, so that the next
// opening of the cloud has to work the name out again.
const Function asOlder("test-as-older", [](const Function::Call& call) -> Function::Result {
  call.Write({{"server/searchKeys", nullptr}, {Teams::InfoPath(call.Text("teamId")) + "/sn", "old"}});
  return {};
});

// Three players with names; Mira founds the team.
struct Club : CloudDesk {
  // Everyone joins and writes a public name before the team is founded. The team asks for level
  // 40: JoinTeam's default of 50 is enough, 39 is not. With isOpen false, joining only leaves a
  // request.
  explicit Club(bool isOpen = true) {
    for (const char* name : {"mira", "theo", "ada"}) {
      ids[name] = Join(name);
      Ask(name, "PUT", "/tree/users/" + ids[name] + "/public/a.json", "\"" + std::string(name) + "\"");
    }
    const nlohmann::json founded = Call("mira", "CreateTeam",
                                        {{"badge", "badge_1"},
                                         {"description", ""},
                                         {"teamName", "Tea Time"},
                                         {"open", isOpen},
                                         {"required_level", 40},
                                         {"level", 50},
                                         {"playerName", "mira"},
                                         {"facebookId", ""},
                                         {"country", "DE"}});
    team = founded["data"]["teamId"];
  }
  // Each call moves the clock by a second, so lines written by successive calls get different,
  // rising keys. The club's team is filled in unless the arguments name another one; CreateTeam is
  // left out because there's no team yet. Without arguments the body is empty and no teamId is
  // sent, so a function that needs one must get at least an empty object.
  nlohmann::json Call(const std::string& who, const std::string& name, nlohmann::json arguments = {}) {
    now += 1000;
    if (!arguments.is_null() && !arguments.contains("teamId") && name != "CreateTeam") arguments["teamId"] = team;
    return Ask(who, "POST", "/functions/" + name, arguments.is_null() ? "" : arguments.dump());
  }
  nlohmann::json JoinTeam(const std::string& who, int level = 50) {
    return Call(who, "JoinTeam", {{"level", level}, {"playerName", who}, {"facebookId", ""}});
  }
  // As the cloud itself does.
  nlohmann::json Read(const std::string& path) {
    return Ask("mira", "POST", "/functions/test-teams", nlohmann::json{{"path", path}}.dump())["data"];
  }
  // The lines of the chat, each by its type, who it's about, and the notice's kind.
  std::string Chat() {
    // Type and kind are written without a gap: type 3 with kind 1 becomes "31", a request of type
    // 2 without a kind stays "2". Guests aren't in `ids`, so their lines would show no name. A
    // chat that is gone gives an empty string.
    std::string lines;
    const nlohmann::json chat = Read("chat/" + team);
    for (const auto& [key, line] : chat.items()) {
      for (const auto& [name, id] : ids)
        if (line["userId"] == id) lines += name;
      lines +=
          " " + line["type"].dump() + (line.contains("autoGenMsgType") ? line["autoGenMsgType"].dump() : "") + ", ";
    }
    return lines;
  }
  // Who wrote to them, and which of the game's texts.
  std::string Letters(const std::string& who) {
    // Takes only mails whose "e" is 0; hearts come with 2 and are left out. The box is fetched as
    // the player who owns it.
    std::string letters;
    const nlohmann::json box = Ask(who, "GET", "/tree/users/" + ids[who] + "/social/g.json");
    for (const auto& [key, mail] : box.items())
      if (mail["e"] == 0) letters += mail["c"].get<std::string>() + ": " + mail["k"].get<std::string>() + ", ";
    return letters;
  }
  // The key of the oldest line, as objects are sorted by key. The chat must have a line, since
  // there is no key to take from an empty one.
  std::string FirstLine() { return Read("chat/" + team).items().begin().key(); }

  // Holds the three founding names only. CloudDesk's Join doesn't fill it, so ids of later guests
  // must come from `players`.
  std::map<std::string, std::string> ids;
  std::string team;
};

}  // namespace

// The chat tells the whole course: 33 for each who joins, 34 for mira who leaves, 35 for theo who
// leads next because he joined before ada, and 30 for ada who is sent away. Once the last member
// goes, nothing of the team may stay behind.
TEST_CASE("An open team takes who is far enough, and the next eldest leads when its leader goes") {
  Club club;
  CHECK(club.Read("info/" + club.team)["sn"] == "tea time");
  CHECK(club.JoinTeam("theo", 39) == 403);
  CHECK(club.JoinTeam("theo")["message"] == "join success");
  CHECK(club.JoinTeam("theo") == 409);
  CHECK(club.JoinTeam("ada")["message"] == "join success");
  CHECK(club.Read("info/" + club.team)["memberCount"] == 3);
  CHECK(club.Read("players/" + club.ids["theo"])["teamId"] == club.team);

  CHECK(club.Call("theo", "KickMember", {{"userId", club.ids["mira"]}}) == 403);
  CHECK(club.Call("mira", "LeaveTeam", {{"reset", false}})["success"] == true);
  CHECK(club.Read("info/" + club.team)["leader"] == club.ids["theo"]);
  CHECK(club.Call("theo", "KickMember", {{"userId", club.ids["ada"]}})["success"] == true);
  CHECK(club.Chat() == "theo 33, ada 33, mira 34, theo 35, ada 30, ");
  CHECK(club.Letters("ada") == "Tea Time: team_letter_away, ");
  CHECK(club.Call("theo", "LeaveTeam", {{"reset", false}})["success"] == true);
  for (const char* part : {"info/", "members/", "chat/"}) CHECK(club.Read(part + club.team) == nullptr);
}

TEST_CASE("Who leads and has given up playing makes way for the eldest who plays, if there is one") {
  constexpr std::int64_t hour = 3'600'000;
  Club club;
  club.JoinTeam("theo");
  club.JoinTeam("ada");
  // Moves the clock, renews all three players and then reads who leads, so the answer shows what
  // the cloud has made of the time that passed.
  const auto pass = [&club](std::int64_t hours) {
    club.now += hours * hour;
    for (const auto& [name, id] : club.ids) club.Renew(name);
    return club.Read("info/" + club.team)["leader"];
  };
  CHECK(pass(std::int64_t{15} * 24) == club.ids["mira"]);  // nobody has won a level
  // Two different levels, 90 seconds apart, show ada as somebody who plays. Theo joined earlier
  // but has won nothing, so ten hours later the lead passes him by and goes to her. Mira loses the
  // lead, not her place in the team.
  for (const char* levels : {"1", "2"}) {
    club.Ask("ada", "PUT", "/tree/users/" + club.ids["ada"] + "/public/b.json", levels);
    club.now += 90'000;
  }
  CHECK(pass(10) == club.ids["ada"]);
  CHECK(club.Letters("mira") == "Tea Time: team_letter_leader, ");
  CHECK(club.Read("players/" + club.ids["mira"])["teamId"] == club.team);
}

// A search must be the beginning of the name once both have gone through SearchKey. "GROSSE LI"
// finds "Große Liebe" only if ß counts as ss, and "σοφοσ" finds "Σοφός" only if the accent and the
// special sigma at a word's end make no difference.
TEST_CASE("A team is found however its name is written, also one that an older cloud has kept") {
  struct Case {
    const char *name, *search;
  };
  for (const auto& [name, search] :
       {Case{"Die Fünf", "DIE FÜNF"}, Case{"Große Liebe", "GROSSE LI"}, Case{"Οι Πέντε", "ΟΙ ΠΕΝΤΕ"},
        Case{"Σοφός", "σοφοσ"}, Case{"Пять Друзей", "ПЯТЬ"}, Case{"お茶", "お茶"}, Case{"Tea Time", "tea t"}}) {
    CAPTURE(name);
    CHECK(SearchKey(name).starts_with(SearchKey(search)));
  }
  Club club;
  // The empty object matters: with null arguments Call wouldn't add the teamId that the function
  // writes to.
  club.Call("mira", "test-as-older", nlohmann::json::object());
  CHECK(club.Read("info/" + club.team)["sn"] == "old");
  club.Open();
  CHECK(club.Read("info/" + club.team)["sn"] == "tea time");
}

// Sixty guests who each join, write and leave would make up to 180 lines, while the chat keeps
// 100. If simply the oldest were dropped, mira's five from the start would be the first to go, yet
// all of them must remain.
TEST_CASE("Guests who come, leave a line and go don't empty a team's chat") {
  Club club;
  // Writes the line into the tree as a game does, with ++now as its key so that no two collide.
  // The id comes from `players`, because each Join("guest") brings a new player under the same
  // name.
  const auto say = [&club](const std::string& who) {
    const nlohmann::json line{{"userId", club.players[who]["id"]}, {"type", 0}, {"message", "Hi"}};
    return club.Ask(who, "PUT", "/tree/team/chat/" + club.team + "/" + std::to_string(++club.now) + ".json",
                    line.dump());
  };
  for (int i = 0; i < 5; ++i) REQUIRE(say("mira").is_object());
  for (int i = 0; i < 60; ++i) {
    club.Join("guest");
    club.JoinTeam("guest");
    REQUIRE(say("guest").is_object());
    club.Call("guest", "LeaveTeam", {{"reset", false}});
  }
  const nlohmann::json chat = club.Read("chat/" + club.team);
  CHECK(chat.size() == 100);
  CHECK(std::ranges::count_if(chat, [&](const auto& line) { return line["userId"] == club.ids["mira"]; }) == 5);
}

TEST_CASE("Who was sent away from an open team hears no more of it, and asks to come back") {
  Club club;
  club.JoinTeam("theo");
  // Listens to the chat and to the teams' info on one stream. Ada does so before she is a member:
  // she gets the info at once, but the talk only after she has joined.
  const auto listen = [&](const std::string& who) {
    const auto stream = club.cloud->OpenStream();
    const nlohmann::json wishes{{"talk", {{"path", "team/chat/" + club.team}}}, {"team", {{"path", "team/info"}}}};
    CHECK(club.Ask(who, "POST", "/events/" + stream->id, nlohmann::json{{"listen", wishes}}.dump()).is_object());
    return stream;
  };
  // Empties the stream after looking, so each check covers only what came since the last one.
  // Ada's first check searches `waiting` directly because the next line still needs the same text.
  const auto hears = [](Streams::Stream& stream, const char* what) {
    const bool isHeard = stream.waiting.find(what) != std::string::npos;
    stream.waiting.clear();
    return isHeard;
  };
  const auto theo = listen("theo"), ada = listen("ada");
  CHECK(hears(*theo, R"("listener":"talk")"));
  CHECK(ada->waiting.find(R"("listener":"team")") != std::string::npos);
  CHECK_FALSE(hears(*ada, R"("listener":"talk")"));

  CHECK(club.Call("mira", "KickMember", {{"userId", club.ids["theo"]}})["success"] == true);
  CHECK_FALSE(hears(*theo, R"("listener":"talk")"));
  // Theo must ask although the team is open, and asking twice is answered the same way. Ada, who
  // wasn't sent away, gets in directly. Once theo has been let in again and leaves by himself, he
  // can join without asking.
  for (int i = 0; i < 2; ++i) CHECK(club.JoinTeam("theo")["message"] == "request has been sent");
  CHECK(club.JoinTeam("ada")["message"] == "join success");
  CHECK(hears(*ada, R"("listener":"talk")"));
  const nlohmann::json chat = club.Read("chat/" + club.team);
  for (const auto& [key, line] : chat.items())
    if (line["type"] == 2) CHECK(club.Call("mira", "AcceptRequest", {{"requestId", key}}).is_object());
  CHECK(club.Read("players/" + club.ids["theo"])["teamId"] == club.team);
  CHECK(hears(*theo, R"("listener":"talk")"));
  club.Call("theo", "LeaveTeam", {{"reset", false}});
  CHECK(club.JoinTeam("theo")["message"] == "join success");
}

TEST_CASE("How often a player left counts anew when the game says so") {
  Club club;
  // With reset the count starts over and this leaving is the first, hence 1, 2, 1. The comparison
  // is with the whole record, so no teamId may be left in it. Reading doesn't move the clock, so
  // lastLeave still equals `now`.
  for (const auto& [reset, count] : {std::pair(false, 1), std::pair(false, 2), std::pair(true, 1)}) {
    club.JoinTeam("theo");
    club.Call("theo", "LeaveTeam", {{"reset", reset}});
    const nlohmann::json status = club.Read("players/" + club.ids["theo"]);
    CHECK(status == nlohmann::json{{"leaveCounter", count}, {"lastLeave", club.now}});
  }
}

// Asking twice leaves one line. An answer removes the request and adds a notice at the end, 31 for
// accepted and 32 for rejected, which is why FirstLine gives ada's request after theo's is
// settled. A rejected player keeps no record at all.
TEST_CASE("A closed team's leader answers who asks to come in") {
  Club club(false);
  CHECK(club.JoinTeam("theo")["message"] == "request has been sent");
  CHECK(club.JoinTeam("theo")["message"] == "request has been sent");
  CHECK(club.JoinTeam("ada")["message"] == "request has been sent");
  CHECK(club.Chat() == "theo 2, ada 2, ");
  CHECK(club.Call("theo", "AcceptRequest", {{"requestId", club.FirstLine()}}) == 403);
  CHECK(club.Call("mira", "AcceptRequest", {{"requestId", club.FirstLine()}})["success"] == true);
  CHECK(club.Chat() == "ada 2, theo 31, ");
  CHECK(club.Call("mira", "RejectRequest", {{"requestId", club.FirstLine()}})["success"] == true);
  CHECK(club.Chat() == "theo 31, ada 32, ");
  CHECK(club.Read("players/" + club.ids["ada"]) == nullptr);
  CHECK(club.Read("info/" + club.team)["memberCount"] == 2);
}

// Theo asks 31 teams in all, the club's first, and 30 requests are kept. Up to the last round the
// club's request is still there; the 31st pushes it out, from the chat as well as from
// pendingTeams.
TEST_CASE("Who asks very many teams keeps the newest requests, and none once one lets them in") {
  Club club(false);
  constexpr std::size_t most = 30;
  std::vector<std::string> teams{club.team};
  // These chats hold nothing but theo's request, so a chat that exists means that he is still
  // asking.
  const auto isAsked = [&](const std::string& team) { return club.Read("chat/" + team) != nullptr; };
  club.JoinTeam("theo");
  for (std::size_t i = 0; i < most; ++i) {
    club.Join("leader");
    const nlohmann::json made =
        club.Call("leader", "CreateTeam", {{"teamName", "x"}, {"description", ""}, {"badge", "b"}, {"country", ""}});
    teams.push_back(made["data"]["teamId"]);
    CHECK(isAsked(club.team));
    CHECK(club.Call("theo", "JoinTeam", {{"teamId", teams.back()}})["message"] == "request has been sent");
  }
  CHECK(std::ranges::count_if(teams, isAsked) == most);
  CHECK_FALSE(isAsked(club.team));
  CHECK(club.Read("players/" + club.ids["theo"] + "/pendingTeams").size() == most);

  const nlohmann::json chat = club.Read("chat/" + teams.back());
  // "leader" is by now the founder of the newest team, so only that team can let theo in. Doing so
  // withdraws the other requests, and his record shrinks to a single entry.
  CHECK(club.Call("leader", "AcceptRequest", {{"teamId", teams.back()}, {"requestId", chat.items().begin().key()}})
            .is_object());
  teams.pop_back();
  CHECK(std::ranges::none_of(teams, isAsked));
  CHECK(club.Read("players/" + club.ids["theo"]).size() == 1);
}

TEST_CASE("A request that was left in a chat brings nobody into a second team") {
  Club club(false);
  club.JoinTeam("theo");
  // With the kept time changed, founding his own team doesn't clear theo's line from the club's
  // chat. Accepting it still answers with success and removes the line, but theo stays where he is
  // and no notice is written.
  REQUIRE(club.Call("theo", "test-asked-later", {{"teamId", club.team}}).is_object());
  club.Call("theo", "CreateTeam", {{"teamName", "x"}, {"description", ""}, {"badge", "b"}, {"country", ""}});
  const std::string own = club.Read("players/" + club.ids["theo"])["teamId"];
  CHECK(club.Chat() == "theo 2, ");
  CHECK(club.Call("mira", "AcceptRequest", {{"requestId", club.FirstLine()}})["success"] == true);
  CHECK(club.Chat() == "");
  CHECK(club.Read("players/" + club.ids["theo"])["teamId"] == own);
  CHECK(club.Read("info/" + club.team)["memberCount"] == 1);
}

// Asking again too soon and helping twice give 409; helping oneself or from outside the team gives
// 403. The help is noted under the member who gave it and is gone a week later.
TEST_CASE("Hearts reach who asked for them, one from each member, and count for the week") {
  Club club;
  club.JoinTeam("theo");
  const nlohmann::json asked = club.Call("theo", "AskTeamLives");
  const std::string line = asked["data"].items().begin().key();
  CHECK(club.Call("theo", "AskTeamLives") == 409);
  CHECK(club.Call("theo", "SendTeamLives", {{"chatId", line}}) == 403);
  CHECK(club.Call("ada", "SendTeamLives", {{"chatId", line}}) == 403);
  CHECK(club.Call("mira", "SendTeamLives", {{"chatId", line}})["success"] == true);
  CHECK(club.Call("mira", "SendTeamLives", {{"chatId", line}}) == 409);
  const nlohmann::json mails = club.Ask("theo", "GET", "/tree/users/" + club.ids["theo"] + "/social/g.json");
  REQUIRE(mails.size() == 1);
  CHECK(mails.begin()->at("a") == club.ids["mira"]);
  CHECK(mails.begin()->at("e") == 2);

  const std::string member = "members/" + club.team + "/" + club.ids["mira"] + "/helps";
  CHECK(club.Read(member).size() == 1);
  club.now += 13 * 3'600'000;  // the old request makes room
  club.Ask("", "GET", "/config");
  club.Renew("theo");
  CHECK(club.Call("theo", "AskTeamLives")["success"] == true);
  club.now += std::int64_t{7} * 86'400'000;
  club.Renew("mira");
  CHECK(club.Read(member) == nullptr);
  CHECK(club.Call("mira", "UpdateTeamActivePoint", {{"teamId", club.team}})["success"] == true);
  CHECK(club.Read("info/" + club.team)["ap"] == 100);
}

TEST_CASE("One address founds some teams a day, others any time") {
  Club club;
  // Counts the foundings that weren't answered with 429. Of 30 tries from one address 20 succeed;
  // another address isn't held back, and a day later the first may found again.
  const auto found = [&](int teams) {
    int founded = 0;
    for (int i = 0; i < teams; ++i) {
      club.Join("guest");
      founded += club.Call("guest", "CreateTeam",
                           {{"teamName", "Tea Time"}, {"description", ""}, {"badge", "b"}, {"country", ""}}) != 429;
    }
    return founded;
  };
  club.sender = "10.0.0.9";
  CHECK(found(30) == 20);
  club.sender = "10.0.0.8";
  CHECK(found(1) == 1);
  club.sender = "10.0.0.9";
  club.now += 86'400'000;
  CHECK(found(1) == 1);
}

// Each call succeeds, but a player adds no more than 3000, though a hundred calls at 100 points
// would make 10000. Of ten guests from one address only five count, so the team ends at 3000 + 5 *
// 3000 = 18000.
TEST_CASE("A team's points are those of people who play, however often they are told") {
  Club club;
  const auto earn = [&](const char* who) {
    for (int i = 0; i < 100; ++i) CHECK(club.Call(who, "UpdateTeamActivePoint")["success"] == true);
    return club.Read("info/" + club.team)["ap"].get<int>();
  };
  CHECK(earn("mira") == 3000);
  // Guests who come and go.
  club.sender = "10.0.0.9";
  int points = 0;
  for (int i = 0; i < 10; ++i) {
    club.Join("guest");
    club.JoinTeam("guest");
    points = earn("guest");
    club.Call("guest", "LeaveTeam");
  }
  CHECK(points == 3000 + 5 * 3000);
}

namespace {

// A player who looks for one of the simulated teams.
struct Newcomer : CloudDesk {
  // `teams` is a snapshot from the start. Find chooses from it and doesn't notice who has come or
  // gone since.
  Newcomer() {
    id = Join("mira");
    Ask("mira", "PUT", "/tree/users/" + id + "/public/a.json", "\"Mira\"");
    teams = Read("info");
  }
  nlohmann::json Read(const std::string& path) { return Ask("mira", "GET", "/tree/team/" + path + ".json"); }
  nlohmann::json Call(const char* name, const nlohmann::json& arguments) {
    return Ask("mira", "POST", "/functions/" + std::string(name), arguments.dump());
  }
  // The lines of others, from a time on.
  int Lines(const std::string& team, int type, std::int64_t from) {
    int count = 0;
    const nlohmann::json chat = Read("chat/" + team);
    for (const auto& [key, line] : chat.items())
      count += line["type"] == type && line["userId"] != id && std::stoll(key) >= from;
    return count;
  }
  // Wants six to 49 members, so there is room for one more and there are people who can answer.
  // Without such a team the result is empty.
  std::string Find(bool isOpen) {
    for (const auto& [team, info] : teams.items())
      if (info["open"] == isOpen && info["memberCount"] < 50 && info["memberCount"] > 5) return team;
    return {};
  }
  std::string id;
  nlohmann::json teams;
};

constexpr std::int64_t minute = 60'000;

}  // namespace

TEST_CASE("Twelve teams are there for whoever looks for them") {
  Newcomer desk;
  REQUIRE(desk.teams.size() == 12);
  for (const auto& [team, info] : desk.teams.items()) {
    const nlohmann::json members = desk.Read("members/" + team);
    CHECK(info["badge"] == team);
    CHECK(info["memberCount"] == members.size());
    CHECK(members.size() >= 4);
    CHECK(members.size() <= 50);
    CHECK(members.contains(info["leader"]));
  }
  // Asked again at the same time, the simulation must give the same teams.
  CHECK(desk.Read("info") == desk.teams);
}

TEST_CASE("In a simulated team one is greeted, gets hearts and hears of others, and a closed one lets one in") {
  for (const bool isOpen : {true, false}) {
    CAPTURE(isOpen);
    Newcomer desk;
    const std::string team = desk.Find(isOpen);
    std::int64_t start = desk.now;
    desk.Call("JoinTeam", {{"teamId", team}, {"level", 200}, {"playerName", "Mira"}, {"facebookId", ""}});
    // Simulated people act as the clock moves on. Ten minutes are enough for a closed team to let
    // the player in, and after fifteen there is exactly one written line from somebody else, the
    // greeting.
    desk.now += 10 * minute;
    CHECK(desk.Read("players/" + desk.id)["teamId"] == team);
    desk.now += 5 * minute;
    CHECK(desk.Lines(team, 0, start) == 1);

    start = desk.now;
    const nlohmann::json asked = desk.Call("AskTeamLives", {{"teamId", team}});
    desk.now += 31 * minute;
    desk.Renew("mira");
    desk.now += 29 * minute;
    const nlohmann::json mails = desk.Ask("mira", "GET", "/tree/users/" + desk.id + "/social/g.json");
    CHECK(mails.size() >= 3);
    CHECK(mails.size() <= 5);
  }
}

TEST_CASE("Guests don't keep others out of the simulated teams") {
  Newcomer desk;
  const std::string team = desk.Find(true), join = R"({"level":200,"teamId":")" + team + "\"}";
  const auto members = [&] { return desk.Read("info/" + team)["memberCount"].get<int>(); };
  // Each round joins a new guest and sends the same request. One address gets five guests in,
  // however many it tries: 20 tries add 5. Ten more addresses then fill the team to its 50.
  const auto come = [&](const std::string& address, int guests) {
    desk.sender = address;
    for (int i = 0; i < guests; ++i) desk.Join("guest"), desk.Ask("guest", "POST", "/functions/JoinTeam", join);
  };
  const int before = members();
  come("10.0.0.9", 20);
  CHECK(members() == before + 5);
  for (int address = 10; address < 20; ++address) come("10.0.0." + std::to_string(address), 5);
  CHECK(members() == 50);

  // For an hour the full team refuses; at 61 minutes mira gets in and the count stays at 50, so
  // somebody has made room for her.
  desk.now += 59 * minute;
  CHECK(desk.Ask("mira", "POST", "/functions/JoinTeam", join) == 403);
  desk.now += 2 * minute;
  desk.Renew("mira");
  CHECK(desk.Ask("mira", "POST", "/functions/JoinTeam", join)["success"] == true);
  CHECK(desk.Read("players/" + desk.id)["teamId"] == team);
  CHECK(members() == 50);

  // Games don't ask for a place in a full team: one is free the next day.
  desk.now += std::int64_t{34} * 60 * minute;
  desk.Renew("mira");
  CHECK(members() == 49);
}

TEST_CASE("Where one comes in by request, who follows on somebody that gives up playing asks, too") {
  Newcomer desk;
  const nlohmann::json wishes{
      {"badge", "b"}, {"description", ""}, {"teamName", "Mine"}, {"open", false}, {"country", "DE"}};
  const std::string team = desk.Call("CreateTeam", wishes)["data"]["teamId"];
  desk.now += 45 * minute;
  const nlohmann::json asked = desk.Read("chat/" + team).items().begin().value();
  desk.Call("AcceptRequest", {{"requestId", desk.Read("chat/" + team).items().begin().key()}});
  REQUIRE(desk.Read("members/" + team).size() == 2);
  // Jumps to the moment at which the accepted person gives up playing, then goes on in five steps
  // of ten hours. Whoever follows may only ask, so mira must be the sole member at the end.
  desk.now = Person::Find(asked["userId"])->Leaves();
  for (int i = 0; i < 5; ++i) desk.now += 10 * 60 * minute, desk.Renew("mira");
  const nlohmann::json members = desk.Read("members/" + team);
  CHECK(members.size() == 1);
  CHECK(members.contains(desk.id));
}

TEST_CASE("Where a player leads, people ask to come in; after weeks away there's no flood of them") {
  Newcomer desk;
  const std::string team = desk.Call("CreateTeam", {{"badge", "badge_1"},
                                                    {"description", ""},
                                                    {"teamName", "Mine"},
                                                    {"open", false},
                                                    {"required_level", 30},
                                                    {"level", 50},
                                                    {"playerName", "Mira"},
                                                    {"facebookId", ""},
                                                    {"country", "DE"}})["data"]["teamId"];
  desk.now += 45 * minute;
  CHECK(desk.Lines(team, 2, 0) == 1);
  const std::string request = desk.Read("chat/" + team).items().begin().key();
  CHECK(desk.Call("AcceptRequest", {{"teamId", team}, {"requestId", request}})["success"] == true);
  CHECK(desk.Read("info/" + team)["memberCount"] == 2);
  // A month passes in one jump. The requests and lines that could have come in that time mustn't
  // all be made up for at once.
  desk.now += std::int64_t{30} * 24 * 60 * minute;
  desk.Renew("mira");
  CHECK(desk.Lines(team, 2, 0) >= 1);
  CHECK(desk.Lines(team, 2, 0) <= 2);  // another one if who was let in has stopped playing meanwhile
  CHECK(desk.Lines(team, 0, 0) <= 1);

  // A player who came later leads before simulated people.
  const std::string theo = desk.Join("theo");
  desk.Ask("theo", "POST", "/functions/JoinTeam", R"({"level":50,"teamId":")" + team + "\"}");
  const nlohmann::json chat = desk.Read("chat/" + team);
  // Accepts theo's request only; simulated people may have requests waiting in the same chat.
  for (const auto& [key, line] : chat.items())
    if (line["userId"] == theo) desk.Call("AcceptRequest", {{"teamId", team}, {"requestId", key}});
  desk.Call("LeaveTeam", {{"reset", false}});
  CHECK(desk.Read("info/" + team)["leader"] == theo);
}

// ClaimGift only shows the gift; Claim with the player's mark takes it. The same claim sent twice
// gets the same answer, so a repeated request loses nothing. After that, looking gives 409, and an
// unknown gift gives 404.
TEST_CASE("A gift link gives each player its gift once") {
  CloudDesk desk;
  const std::string mira = desk.Join("mira");
  const std::string look = R"({"giftId":"hello"})";
  const nlohmann::json gift = desk.Ask("mira", "POST", "/functions/ClaimGift", look)["data"];
  CHECK(gift["items"].size() > 0);
  const std::string claim = R"({"id":"1","mark":"giftsTaken/hello/)" + mira + "\"}";
  for (int i = 0; i < 2; ++i) CHECK(desk.Ask("mira", "POST", "/functions/Claim", claim)["data"] == gift);
  CHECK(desk.Ask("mira", "POST", "/functions/ClaimGift", look) == 409);
  CHECK(desk.Ask("mira", "POST", "/functions/ClaimGift", R"({"giftId":"none"})") == 404);
}
