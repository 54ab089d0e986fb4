/*
 * Checks what the cloud lets a player read and write, by sending requests as different players and
 * comparing the answers. Neighbours sets up three players, a team and a race; its Plant and Read
 * go past the rights through two test functions, so the stored state can be prepared and compared.
 * Some tests list single requests with the expected status, one walks over the whole table of
 * rights, and the last ones fill mailboxes, chats and lists of friends beyond their limits. Time
 * moves when a test changes desk.now.
 */
#include <algorithm>
#include <sstream>
#include <utility>
#include <vector>

#include "CloudDesk.h"
#include "cloud/FunctionResult.h"
#include "cloud/Rights.h"

namespace {

// What the cloud itself has written, however much it is.
const Function plant("test plant", [](const Function::Call& call) -> Function::Result {
  // Lifts the size limit while it lives, so it has to be there before the first write. Without it
  // the huge mailboxes below couldn't be planted.
  const Tree::Limit none(call.tree, SIZE_MAX);
  for (const auto& [path, value] : call.arguments.items()) call.Write({{path, value}});
  return {};
});

const Function readAny("test read", [](const Function::Call& call) -> Function::Result {
  // Reads what is stored without asking for rights, which lets a test see parts that the acting
  // player mustn't.
  return {.data = call.tree.ReadStored(call.arguments)};
});

// One line that turns nothing around it.
bool IsLine(const nlohmann::json& value, std::size_t most) {
  if (!value.is_string()) return false;
  const std::string text = value;
  const auto has = [&text](const char* sign) { return text.find(sign) != text.npos; };
  // The length is in bytes, not letters. Besides the newline it refuses U+2028, which also breaks
  // a line, and U+202E, which turns the direction of the text after it.
  return text.size() <= most && !has("\n") && !has("\u2028") && !has("\u202E");
}

struct Case {
  const char* who;
  const char* method;
  std::string path;
  std::string body;
  int status;  // 0: allowed
};

// A node that somebody may write, for each right that has a condition.
struct Example {
  std::string who = "theo", path = {}, json = "{}";
};
// The keys are the patterns as they stand in the table of rights. The values name a player who
// meets the condition, a node, and fields that have to be sent along for the write to be allowed;
// only the leader writes to a team's info, hence mira there.
const std::map<std::string, Example> examples{
    {"users/*/social/a", {"theo", "users/MIRA/social/a", "5"}},
    {"users/*/social/g/*", {"theo", "users/MIRA/social/g/m", R"({"a":"THEO","e":1,"d":["1 lives"]})"}},
    {"tournament/*/players/$uid", {"theo", "tournament/race/players/THEO"}},
    {"tournament/*/rooms/*/roomIds/*/players/$uid",
     {"theo", "tournament/race/rooms/Wooden/roomIds/r|Wooden/players/THEO"}},
    {"team/info/*", {"mira", "team/info/T"}},
    {"team/online/*/$uid", {"theo", "team/online/T/THEO"}},
    {"team/chat/*/*", {"theo", "team/chat/T/1600000000009", R"({"userId":"THEO","type":0,"message":"Hi"})"}},
};
Example ExampleOf(const Rights::Right& right) {
  if (const auto found = examples.find(right.nodes); found != examples.end()) return found->second;
  Example example{.path = right.nodes};
  example.path.replace(example.path.find("$uid"), 4, "THEO");
  // The search begins anew each time and ends because a star that was replaced isn't found again.
  for (std::size_t star = 0; (star = example.path.find('*')) != example.path.npos;) example.path[star] = 'x';
  return example;
}

// Theo is a member of the team T, which Mira leads; Ada isn't. Theo also has a place in a race.
struct Neighbours : CloudDesk {
  Neighbours() {
    // The ids have to be known before anything is planted, since Plant puts them in place of the
    // names.
    for (const char* name : {"mira", "theo", "ada"}) ids[name] = Join(name);
    Plant("users/MIRA", R"({"private":1,"public":{"a":"Mira"},"social":{"g":{"old":{"a":"x","e":1}}}})");
    Plant("tournament", R"({"settings":{"race":{"internalTesting":false}},"race":{"participantsCount":2,
        "players":{"THEO":{"room":"r|Wooden","rank":-1,"progress":3}},
        "rooms":{"Wooden":{"roomIds":{"r|Wooden":{"players":{"THEO":{"progress":3},"MIRA":{"progress":9}}}}}}}})");
    // The lines of the chat differ on purpose: one is by a player who isn't in the team, one wish
    // has its five hearts and another has just one. Who may delete what depends on this.
    Plant("team", R"({"info":{"T":{"leader":"MIRA","name":"Tea","ap":5}},"members":{"T":{"MIRA":{"joinedSince":1},
        "THEO":{"joinedSince":2}}},"players":{"MIRA":{"teamId":"T"},"THEO":{"teamId":"T","ap":10}},"chat":{"T":{
        "1700000000001":{"userId":"MIRA","type":0,"message":"Hi"},"1700000000002":{"userId":"ADA","type":0,"message":"Bye"},
        "1700000000003":{"userId":"MIRA","type":1,"livesRecieved":{"a":1,"b":1,"c":1,"d":1,"e":1}},
        "1700000000004":{"userId":"MIRA","type":1,"livesRecieved":{"a":1}}}}})");
  }
  // Names in capitals stand for ids.
  std::string WithIds(std::string text) const {
    for (const auto& [name, id] : ids) {
      std::string sign = name;
      // Works for names of small letters only.
      for (char& c : sign) c = static_cast<char>(c - 'a' + 'A');
      // Goes on behind the id just put in, so an id that contained the name wouldn't be replaced
      // again.
      for (std::size_t at = text.find(sign); at != text.npos; at = text.find(sign, at + id.size()))
        text.replace(at, sign.size(), id);
    }
    return text;
  }
  nlohmann::json Read(const std::string& path) {
    return Ask("mira", "POST", "/functions/test read", nlohmann::json(WithIds(path)).dump())["data"];
  }
  void Plant(const std::string& path, const std::string& json) {
    // The path and the JSON are joined as text, so the second has to be valid JSON already.
    // Success gives an object; a failure would give a number.
    REQUIRE(Ask("mira", "POST", "/functions/test plant", WithIds("{\"" + path + "\":" + json + "}")).is_object());
  }
  // Mira's, in portions that a database takes in good time.
  void FillMailbox(int letters) {
    constexpr int atOnce = 5000;
    // Letters are planted in steps of 5000, so other numbers are rounded up. The time h grows with
    // the number in the name, which makes m19999 the newest of 20000.
    for (int first = 0; first < letters; first += atOnce) {
      nlohmann::json some;
      for (int i = first; i < first + atOnce; ++i)
        some["users/MIRA/social/g/m" + std::to_string(i)] = {{"a", "x"}, {"c", "x"}, {"e", 1}, {"h", i}};
      REQUIRE(Ask("mira", "POST", "/functions/test plant", WithIds(some.dump())).is_object());
    }
  }
  // Each case finds the cloud as it was.
  void Check(const std::vector<Case>& cases) {
    for (const Case& each : cases) {
      const nlohmann::json answer =
          Ask(each.who, each.method, WithIds("/tree/" + each.path + ".json"), WithIds(each.body));
      // A number from 400 on is taken for a status, anything else for success. A case must
      // therefore not read a value that is such a number itself.
      CHECK_MESSAGE((answer.is_number() && answer >= 400 ? answer.get<int>() : 0) == each.status,
                    each.who << " " << each.method << " " << each.path << " " << each.body);
    }
  }
  std::map<std::string, std::string> ids;
};

}  // namespace

TEST_CASE("Nobody reads what isn't theirs") {
  // Without a player the answer is 401, for a player without the right 403. A right on one node
  // gives none on the nodes above it: theo reads the chat of his team but not team/chat, which
  // holds the chats of others too.
  Neighbours().Check({
      {"", "GET", "users/MIRA/public", "", 401},
      {"theo", "GET", "users/MIRA/public", "", 0},
      {"theo", "GET", "users/MIRA/private", "", 403},
      {"theo", "GET", "users", "", 403},
      {"theo", "GET", "", "", 403},
      {"theo", "GET", "team/chat/T", "", 0},
      {"ada", "GET", "team/chat/T", "", 403},
      {"ada", "GET", "team/chat/T/1700000000001/message", "", 403},
      {"ada", "GET", "team/online/T", "", 403},
      {"ada", "GET", "team/members/T", "", 0},
      {"ada", "GET", "team/info", "", 0},
      {"theo", "GET", "team", "", 403},
      {"theo", "GET", "team/chat", "", 403},
      {"theo", "GET", "team/online", "", 403},
      {"theo", "GET", "team/players", "", 403},
      {"theo", "GET", "claims", "", 403},
  });
}

TEST_CASE("Nobody writes what isn't theirs, and a refused write leaves nothing") {
  Neighbours desk;
  // Takes in the nodes that the cases aim at, except the configuration, so that a refusal which
  // still changed something there would show in the comparison.
  const auto all = [&] {
    nlohmann::json read;
    for (const char* path : {"users/MIRA", "tournament", "team", "freeDecor"}) read.push_back(desk.Read(path));
    return read;
  };
  const nlohmann::json before = all();
  // Several cases are close to allowed ones. Theo may change his progress with a PATCH, but a PUT
  // of his whole entry would drop its room and rank. A progress of 2 is refused because 3 is
  // stored. The last case joins a name he may write with a team he may not, and neither may
  // arrive.
  desk.Check({
      {"", "PUT", "users/MIRA/public", "1", 401},
      {"theo", "PUT", "users/MIRA/public", "1", 403},
      {"theo", "PUT", "config/session_config", "1", 403},

      // Mails: only what is about hearts, and once.
      {"theo", "PUT", "users/MIRA/social/a", "\"soon\"", 403},
      {"theo", "PUT", "users/MIRA/social/g/m", R"({"a":"THEO","e":3,"d":["99999 gem"]})", 403},
      {"theo", "PUT", "users/MIRA/social/g/m", R"({"a":"THEO","e":2,"d":["2 lives"]})", 403},
      {"theo", "PUT", "users/MIRA/social/g/m", R"({"a":"ADA","e":1})", 403},
      {"theo", "PUT", "users/MIRA/social/g/m", R"({"a":"THEO","e":1,"c":{"odd":1}})", 403},
      {"theo", "PUT", "users/MIRA/social/g/old/f", "\"x\"", 403},
      {"theo", "DELETE", "users/MIRA/social/g/old", "", 403},

      // Races: no rank, prize, place or race of one's own.
      {"theo", "PUT", "tournament/race/players/THEO/rank", "1", 403},
      {"theo", "PUT", "tournament/race/players/THEO/hasClaimed", "true", 403},
      {"theo", "PUT", "tournament/race/players/THEO", R"({"progress":5})", 403},
      {"theo", "DELETE", "tournament/race/players/THEO", "", 403},
      {"theo", "PUT", "tournament/race/players/THEO/progress", "\"many\"", 403},
      {"theo", "PUT", "tournament/race/players/THEO/progress/x", "1", 403},
      {"theo", "PUT", "tournament/race/players/THEO/progress", "2", 403},  // another device has won more
      {"theo", "PUT", "tournament/race/players/MIRA/progress", "0", 403},
      {"theo", "PUT", "tournament/settings/THEO", "{}", 403},
      {"theo", "PUT", "tournament/settings/players/THEO/progress", "1", 403},
      {"theo", "PUT", "tournament/leaderboard/claimedPlayers/may_2027/THEO", "true", 403},
      {"ada", "PUT", "tournament/race/rooms/Wooden/roomIds/r|Wooden/players/ADA/progress", "1", 403},

      // Teams.
      {"theo", "PUT", "team/members/T/ADA", "1", 403},
      {"theo", "PUT", "team/info/T/badge", "\"badge_2\"", 403},
      {"mira", "PUT", "team/info/T/ap", "1000", 403},
      {"mira", "PUT", "team/info/T/ap/MIRA", "1", 403},
      {"theo", "PUT", "team/players/THEO/teamId", "\"U\"", 403},
      {"ada", "PUT", "team/online/T/ADA", "5", 403},
      {"ada", "PUT", "team/chat/T/1700000000009", R"({"userId":"ADA","type":0,"message":"Hi"})", 403},
      {"theo", "PUT", "team/chat/T/1700000000009", R"({"userId":"MIRA","type":0,"message":"Hi"})", 403},
      {"theo", "PUT", "team/chat/T/1700000000009", R"({"userId":"THEO","type":3,"message":"Hi"})", 403},
      {"theo", "PUT", "team/chat/T/soon", R"({"userId":"THEO","type":0,"message":"Hi"})", 403},
      {"theo", "PUT", "team/chat/T/1700000000001/message", "\"No\"", 403},
      {"theo", "DELETE", "team/chat/T/1700000000001", "", 403},
      {"theo", "DELETE", "team/chat/T/1700000000004", "", 403},

      // Contests.
      {"theo", "PUT", "freeDecor/votingGP/settings/THEO", "{}", 403},
      {"theo", "PUT", "freeDecor/votingGP/beach/submissions/THEO", R"({"starRate":-5})", 403},
      {"theo", "PUT", "freeDecor/players/THEO/stars", "5", 403},
      // Nothing of a write that is refused in part.
      {"theo", "PATCH", "", R"({"freeDecor/players/THEO/playerName":"Theo","team/players/THEO/teamId":""})", 403},
  });
  CHECK(all() == before);
}

TEST_CASE("Players write their own part of what they share") {
  Neighbours desk;
  // A PATCH changes the named fields and leaves their neighbours, and a name with slashes reaches
  // further down. The value with .sv asks the cloud to put in its own time. The cases build on
  // each other: the online entry is written first and deleted next.
  desk.Check({
      {"theo", "PATCH", "users/MIRA/social",
       R"({"a":{".sv":"timestamp"},"g/m/a":"THEO","g/m/c":"Theo","g/m/d/0":"1 lives","g/m/e":2,"g/m/h":5})", 0},
      {"theo", "PATCH", "tournament/race",
       R"({"players/THEO/progress":7,"players/THEO/hasFreeDecor":false,"rooms/Wooden/roomIds/r|Wooden/players/THEO/progress":7})",
       0},
      {"ada", "PATCH", "tournament/race/players/ADA", R"({"progress":2,"playerName":"Ada","currentLeague":"Wooden"})",
       0},
      {"mira", "PATCH", "team/info/T", R"({"badge":"badge_2","open":true,"open_index":301700000000000})", 0},
      {"theo", "PATCH", "team/players/THEO", R"({"ap":20,"leaveCounter":0})", 0},
      {"theo", "PUT", "team/online/T/THEO", R"({".sv":"timestamp"})", 0},
      {"theo", "DELETE", "team/online/T/THEO", "", 0},
      {"theo", "PATCH", "team/chat/T/1700000000009", R"({"userId":"THEO","type":0,"message":"Hi"})", 0},
      {"theo", "DELETE", "team/chat/T/1700000000003", "", 0},  // it has all its hearts
      {"ada", "DELETE", "team/chat/T/1700000000002", "", 0},   // hers, though she has left
      {"theo", "PUT", "freeDecor/players/THEO/playerName", "\"Theo\"", 0},
      {"theo", "PUT", "dreamVazaFeed/feed_submission/THEO", R"({"playerName":"Theo"})", 0},
      {"theo", "PUT", "__WARNING__/RestoreFailed/THEO", R"(["a"])", 0},
  });
  // The rank that the cloud had set is still there after the player's own fields were changed.
  CHECK(desk.Ask("mira", "GET", desk.WithIds("/tree/tournament/race/players/THEO.json"))["rank"] == -1);
}

TEST_CASE("Members remove none of others' lines, however many there are") {
  Neighbours desk;
  for (int i = 0; i < 120; ++i)
    desk.Plant("team/chat/T/" + std::to_string(1'700'000'001'000 + i), R"({"userId":"MIRA","type":0,"message":"x"})");
  // The PATCH mixes a line that theo may not delete with one that he may, and is refused as a
  // whole. Deleted on its own the second one goes.
  desk.Check({{"theo", "DELETE", "team/chat/T/1700000000001", "", 403},
              {"theo", "PATCH", "team/chat/T", R"({"1700000000001":null,"1700000000003":null})", 403},
              {"theo", "DELETE", "team/chat/T/1700000000003", "", 0}});
}

// Walks over the table of rights, whatever stands there.
TEST_CASE("What players write where others read has a form, or doesn't stay") {
  // Ties a list of field names in Form to a value that must be accepted and to a test of what may
  // be stored in such a field.
  struct Kind {
    const char* Form::*names;
    nlohmann::json right;
    bool (*isReadable)(const nlohmann::json& value);
  };
  const std::int64_t latest = CloudDesk().now;
  // Static, because the tests of the kinds are plain function pointers, and a lambda with a
  // capture doesn't turn into one.
  static std::int64_t present;
  present = latest;
  const auto isText = [](const nlohmann::json& value) { return IsLine(value, 1000); };
  const auto isName = [](const nlohmann::json& value) { return IsLine(value, 100); };
  const std::vector<Kind> kinds{
      {&Form::numbers, 7,
       [](const nlohmann::json& n) { return n.is_number_integer() && n >= INT32_MIN && n <= INT32_MAX; }},
      {&Form::large, 7'000'000'000,
       [](const nlohmann::json& n) {
         // The largest unsigned number also counts as an integer here. Read as a signed one it
         // would turn negative and pass, so it is compared as unsigned; a negative number fits
         // anyway.
         return n.is_number_integer() && (!n.is_number_unsigned() || n.get<std::uint64_t>() <= INT64_MAX);
       }},
      {&Form::times, 7'000'000'000,
       [](const nlohmann::json& n) { return n.is_number_integer() && n >= 0 && n <= present; }},
      {&Form::names, "seven", isName},
      {&Form::texts, "seven", isText},
      {&Form::lists, nlohmann::json::array({"1 lives"}),
       [](const nlohmann::json& list) {
         return list.is_array() && list.size() <= 100 &&
                std::ranges::all_of(list, [](const nlohmann::json& text) { return text.is_string(); });
       }},
      {&Form::flags, true, [](const nlohmann::json& flag) { return flag.is_boolean(); }},
  };
  const std::string longText(3000, 'x');
  // Each of these is written to every field, whatever its kind. Some fit one kind and break
  // another: the number with fifteen zeros is a fine large number, but too big for 32 bits and
  // later than the present.
  const std::vector<nlohmann::json> others{true,
                                           1.5,
                                           "seven",
                                           1'000'000'000'000'000,
                                           INT64_MIN,
                                           UINT64_MAX,
                                           longText,
                                           "\u00e4" + longText,
                                           "two\nlines",
                                           "two\u2028lines",
                                           "Ann\u202Eturns",
                                           {1},
                                           {{"x", 1}},
                                           std::vector(1000, longText),
                                           nlohmann::json::object(),
                                           nlohmann::json::array()};

  Neighbours desk;
  for (const Rights::Right& right : Rights::All()) {
    if (right.fields.All().empty()) continue;
    const Example example = ExampleOf(right);
    const std::string node = desk.WithIds(example.path);
    // The state before is put back after each write, so no attempt sees what an earlier one left.
    const nlohmann::json before = desk.Read(node), base = nlohmann::json::parse(desk.WithIds(example.json));
    // What stands there afterwards; null when nothing was written.
    const auto write = [&](const std::string& field, const nlohmann::json& value) {
      nlohmann::json values;
      if (base.is_object())
        for (const auto& [name, each] : base.items()) values[name] = each;
      // The tested field comes last and replaces the example's own value of that name. A dot
      // stands for the node itself, which is sent under an empty name.
      values[field == "." ? "" : field] = value;
      desk.Ask(example.who, "PATCH", "/tree/" + node + ".json", values.dump());
      const nlohmann::json after = desk.Read(node);
      desk.Plant(node, before.dump());
      // Reading back tells what was really stored, whether the cloud refused the value, changed it
      // or took it.
      return after == before ? nlohmann::json() : field == "." ? after : after.value(field, nlohmann::json());
    };
    for (const Kind& kind : kinds) {
      // The names stand in one text, parted by spaces.
      std::istringstream names(right.fields.*kind.names);
      for (std::string name; names >> name;) {
        CAPTURE(node);
        CAPTURE(name);
        // The example's own value goes first, since a condition may hang on it: the sender of a
        // letter has to be the one who writes it.
        const nlohmann::json good = base.is_object() ? base.value(name, kind.right) : kind.right;
        CHECK(write(name, good) == good);  // else the right needs an example above
        for (const nlohmann::json& other : others) {
          const nlohmann::json left = write(name, other);
          // The cloud may refuse a value or turn it into a proper one. What counts is that nothing
          // of the wrong form stays.
          CHECK_MESSAGE((left.is_null() || kind.isReadable(left)), other.dump().substr(0, 50));
        }
        // Nothing may be hung below a field, or a plain value would become an object for those who
        // read it.
        CHECK(write(name + "/x", 1).is_null());
      }
    }
    CHECK(write("another", 1).is_null());
  }
}

TEST_CASE("A name is one line, and keeps the joiners of its letters and pictures") {
  // U+200C joins letters in Persian and U+200D joins pictures into one. Both are invisible but
  // belong to the name, so they stay.
  for (const char* name : {"\u0645\u06CC\u200C\u062E", "\U0001F469\u200D\U0001F680", "Zo\u00EB", ""})
    CHECK(Form::Name(name) == name);
  // Signs that change the direction are dropped, while those that end a line become a space, as
  // the last check shows.
  CHECK(Form::Name("Ann\u202Egnp") == "Anngnp");
  CHECK(Form::Name("\u200FAnn\u2066") == "Ann");
  CHECK(Form::Name("Ann\u2029Tom\u0085") == "Ann Tom ");
}

TEST_CASE("A public profile stays small, however it is written") {
  Neighbours desk;
  const std::string large = nlohmann::json(std::vector<int>(3'000, 7)).dump(),
                    text = '"' + std::string(100'000, 'x') + '"';
  // The list takes about 6000 bytes and is refused with 413 at the field itself, in a PATCH above
  // it and in a PUT of the whole player. The last case shows that the limit is that of the public
  // part: the same list is accepted as private.
  desk.Check({{"theo", "PUT", "users/THEO/public/x", large, 413},
              {"theo", "PUT", "users/THEO/public/a", text, 413},
              {"theo", "PATCH", "users/THEO", R"({"private/a":1,"public":{"x":)" + large + "}}", 413},
              {"theo", "PUT", "users/THEO", R"({"public":{"x":)" + large + "}}", 413},
              {"theo", "PUT", "users/THEO", R"({"private":)" + large + R"(,"public":{"a":"Theo"}})", 0}});
}

TEST_CASE("Nobody fills another's mailbox, chat or list of friends, and those that are full get room again") {
  Neighbours desk;
  const std::string box = desk.WithIds("/tree/users/MIRA/social"), chat = "/tree/team/chat/T";
  // Players could write presents to others in an older version.
  desk.Plant("users/MIRA/social/g", R"({"present":{"e":3,"d":["5 gem"]}})");
  desk.FillMailbox(20'000);
  // Filled like this the mailbox is too large even for its owner to read.
  CHECK(desk.Ask("mira", "GET", box + ".json") == 413);
  desk.Ask("theo", "PUT", box + "/g/new.json", desk.WithIds(R"({"a":"THEO","e":1,"h":9999999999999})"));
  nlohmann::json left = desk.Ask("mira", "GET", box + "/g.json");
  // The new letter makes room: 100 letters stay, the new one and the newest before it, and the
  // present on top of them. Its time from the future is replaced by the cloud's.
  CHECK(left.size() == 101);
  CHECK(left["new"]["h"] == desk.now);
  CHECK(left.contains("m19999"));
  CHECK(left.contains("present"));

  // A line from the future would stay below all others.
  desk.now += 10'000;
  nlohmann::json lines;
  // The keys run from 1000 to 501 milliseconds before now. They have equally many digits, so their
  // order as text is also their order in time, on which the look at the last key below relies.
  for (int i = 0; i < 500; ++i)
    lines[std::to_string(desk.now - 1000 + i)] = {{"userId", desk.ids["theo"]}, {"type", 0}, {"message", "x"}};
  desk.Ask("theo", "PATCH", chat + ".json", lines.dump());
  desk.Ask("theo", "PUT", chat + "/9999999999999.json", desk.WithIds(R"({"userId":"THEO","type":0,"message":"Me"})"));
  left = desk.Ask("mira", "GET", chat + ".json");
  CHECK(left.size() == 102);  // with two wishes for hearts
  // The line was sent under a key from the future and is stored under the present one.
  CHECK(std::prev(left.end()).key() == std::to_string(desk.now));
  CHECK(std::prev(left.end())->at("message") == "Me");

  desk.Plant("users/MIRA/social/e", R"({"old":{"d":1,"c":2}})");
  for (int i = 0; i < 310; ++i) {
    const std::string guest = "guest" + std::to_string(i);
    desk.Join(guest);
    // A second passes for each guest. In the next test, where the clock stands still, only the
    // first 20 of 30 guests get through.
    desk.now += 1000;
    desk.Ask(guest, "PUT", "/tree/users/" + desk.players[guest]["id"].get<std::string>() + "/public/a.json", "\"x\"");
    desk.Ask(guest, "POST", "/functions/UpdateFriends", desk.WithIds(R"({"inviteId":"MIRA"})"));
  }
  left = desk.Ask("mira", "GET", box + "/e.json");
  // These are 300 guests and the old friend, who isn't pushed out by the newer ones.
  CHECK(left.size() == 301);
  CHECK(left.contains("old"));
}

TEST_CASE("Nobody stops or pushes out what friends send") {
  Neighbours desk;
  const std::string box = desk.WithIds("/tree/users/MIRA/social/g");
  const std::int64_t start = desk.now;
  const auto letter = [&](const char* who, int type) {
    return nlohmann::json{{"a", desk.ids[who]}, {"c", "x"}, {"d", {"1 lives"}}, {"e", type}, {"h", desk.now}};
  };
  desk.Ask("theo", "PUT", box + "/heart.json", letter("theo", 2).dump());
  desk.now += 1000;
  nlohmann::json letters;
  // They are all a second newer than theo's heart. If age alone decided, the heart would be the
  // first to go.
  for (int i = 0; i < 100; ++i) letters["m" + std::to_string(i)] = letter("ada", 1);
  CHECK(desk.Ask("ada", "PATCH", box + ".json", letters.dump()).is_object());
  CHECK(desk.Ask("mira", "GET", box + "/heart/h.json") == start);

  // Nor do many strangers, each with one letter.
  for (int i = 0; i < 110; ++i) {
    desk.Join("stranger");
    const nlohmann::json one{{"a", desk.players["stranger"]["id"]}, {"e", 1}, {"h", ++desk.now}};
    REQUIRE(desk.Ask("stranger", "PUT", box + "/s" + std::to_string(i) + ".json", one.dump()).is_object());
  }
  CHECK(desk.Ask("mira", "GET", box + ".json").size() == 100);
  CHECK(desk.Ask("mira", "GET", box + "/heart/h.json") == start);

  // With this name alone in it the mailbox would be a list.
  CHECK(desk.Ask("ada", "PUT", box + "/0.json", letter("ada", 1).dump()) == 403);

  // A new sender starts with a fresh count. Each request comes from another guest, yet after 20
  // the answer is 429, so the count goes by where requests come from.
  desk.sender = "10.0.0.9";
  for (int i = 0; i < 30; ++i) {
    desk.Join("guest");
    desk.Ask("guest", "PUT", "/tree/users/" + desk.players["guest"]["id"].get<std::string>() + "/public/a.json", "1");
    const nlohmann::json answer =
        desk.Ask("guest", "POST", "/functions/UpdateFriends", desk.WithIds(R"({"inviteId":"MIRA"})"));
    CHECK((answer == 429) == (i >= 20));
  }

  // A game writes to all friends at once, whose mailboxes may be full, or no mailboxes at all.
  const nlohmann::json request = letter("theo", 1);
  nlohmann::json sent, full;
  for (int i = 0; i < 300; ++i) {
    const std::string social = "users/friend" + std::to_string(i) + "/social";
    full[social] = {{"a", {{"x", 1}}}, {"g", letters}};
    // A third of the friends have a plain number where the mailbox should be, and the others a
    // full mailbox with an object in place of the time.
    if (i % 3 == 1) full[social] = 1;
    sent[social + "/a"] = desk.now;
    // Six paths for each of 300 friends make 1800 in a single PATCH, which has to succeed as a
    // whole.
    for (const auto& [field, value] : request.items()) sent[social + "/g/new/" + field] = value;
  }
  REQUIRE(desk.Ask("mira", "POST", "/functions/test plant", full.dump()).is_object());
  REQUIRE(desk.Ask("theo", "PATCH", "/tree/.json", sent.dump()) == nlohmann::json::object());
  // The first stands for the full mailboxes, the second for those that were a number.
  for (const char* each : {"friend0", "friend1"}) {
    const nlohmann::json social = desk.Read("users/" + std::string(each) + "/social");
    CHECK(social["a"] == desk.now);
    CHECK(social["g"]["new"]["a"] == desk.ids["theo"]);
  }
}

// Letters go to hundreds at once, and guests may have filled all those mailboxes.
TEST_CASE("Who writes to a mailbox that its owner has filled doesn't wait until all of it is looked through") {
  Neighbours desk;
  const std::string box = desk.WithIds("/tree/users/MIRA/social/g"), letter = desk.WithIds(R"({"a":"THEO","e":1})");
  // Work that is due by now is work that the last write left for later.
  const auto isMoreToDo = [&desk] { return desk.cloud->NextDueWork() <= desk.now; };
  desk.FillMailbox(5000);
  REQUIRE(desk.Ask("theo", "PUT", box + "/first.json", letter).is_object());
  // The write itself returns with part of the clearing still to do. By the time the owner reads,
  // it is done, and a second write finds nothing left over.
  CHECK(isMoreToDo());
  CHECK(desk.Ask("mira", "GET", box + ".json").size() == 100);
  REQUIRE(desk.Ask("theo", "PUT", box + "/second.json", letter).is_object());
  CHECK_FALSE(isMoreToDo());
}

TEST_CASE("A mailbox that is too full even to be looked through gets room again") {
  Neighbours desk;
  const std::string box = desk.WithIds("/tree/users/MIRA/social/g");
  desk.FillMailbox(30'000);
  for (const char* name : {"first", "second"}) {
    CHECK(desk.Ask("theo", "PUT", box + "/" + name + ".json", desk.WithIds(R"({"a":"THEO","e":1,"h":5})")).is_object());
    // These requests have nothing to do with the mailbox. They give the cloud 200 occasions, 10
    // milliseconds apart, to go on with the clearing that a write has begun.
    for (int i = 0; i < 200; ++i) desk.now += 10, desk.Ask("mira", "GET", "/config");
  }
  CHECK(desk.Ask("mira", "GET", box + ".json").size() == 100);
}
