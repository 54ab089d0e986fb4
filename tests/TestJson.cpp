/*
 * Checks that records survive the way to JSON and back, that bad input yields a message and not a
 * crash, and that deep copies, ordered maps and XML keep their promises. Friend and Player are
 * sample records whose Describe names each member once; writing, reading and copying all go
 * through it. Json::Read returns an empty text on success and otherwise says what is wrong and
 * where, so most checks compare that answer and then look at the record.
 */
#include <random>

#include "Testing.h"
#include "engine/Copier.h"
#include "engine/Fields.h"
#include "engine/Json.h"
#include "engine/JsonRecords.h"
#include "engine/JsonText.h"
#include "engine/OrderedMap.h"
#include "engine/Xml.h"
#include "foundation/SocialData.h"

namespace {

// As a value a season is written as its number, as a key of a map by its name; reading also takes
// the name as a value.
enum class Season { None = -1, Spring, Summer };

struct Friend {
  void Describe(Fields& f) { f("n", name)("l", level); }
  std::string name;
  int level = 1;
};

struct Player {
  // The order of these calls is the order in the JSON. The names are deliberately not sorted, so
  // that sorted output would fail the test. `seen` is written in milliseconds, `born` as a date
  // text.
  void Describe(Fields& f) {
    f("z", coins)("a", name)("big", big)("flags", flags)("season", season)("lives", lives);
    f("friends", friends)("progress", progress)("seen", seen, Json::milliseconds)("born", born);
    f("raw", raw)("best", best)("wins", wins)("sameWins", sameWins);
  }
  float coins = 55.1f;
  std::string name;
  std::int64_t big = 9'007'199'254'740'993;  // no double holds it
  std::vector<bool> flags{true, false};
  Season season = Season::Summer;
  std::optional<int> lives;
  std::vector<Friend> friends;
  OrderedMap<Season, int> progress;
  DateTime seen;
  DateTime born{2026, 3, 1, 8, 30};
  OrderedMap<std::string, JsonText> raw;
  std::optional<Friend> best;
  // Two pointers of the same type, so that tests can let them share one list or not.
  std::shared_ptr<std::vector<int>> wins, sameWins;
};

}  // namespace

TEST_CASE("records are written in order and come back the same") {
  Player player;
  player.name = "Mia \"\n\xc3\xa9";
  player.friends = {{"Ben", 3}};
  // Summer goes in before Spring although its number is higher, so the output shows the order of
  // insertion.
  player.progress[Season::Summer] = 2;
  player.progress[Season::Spring] = 1;
  player.raw["b"].json = R"({"y":[1,2.5,null],"x":"é"})";
  const std::string json = Json::Write(player);
  CHECK(json ==
        R"({"z":55.1,"a":"Mia \"\né","big":9007199254740993,"flags":[true,false],"season":1,"lives":null,)"
        R"("friends":[{"n":"Ben","l":3}],"progress":{"Summer":2,"Spring":1},"seen":0,"born":"2026-03-01T08:30:00Z",)"
        R"("raw":{"b":{"y":[1,2.5,null],"x":"é"}},"best":null,"wins":null,"sameWins":null})");
  Player back;
  CHECK(Json::Read(json, back) == "");
  // Writing the copy again compares all members at once, without a comparison operator for Player.
  CHECK(Json::Write(back) == json);
  CHECK(back.seen == DateTime::Epoch());
}

TEST_CASE("reading keeps what is missing, replaces lists and skips what is unknown") {
  Player player;
  player.friends = {{"Ben", 3}, {"Eva", 4}};
  player.wins = player.sameWins = std::make_shared<std::vector<int>>(3, 1);
  // `more` is a name that Player doesn't know, with nested content that has to be skipped as a
  // whole.
  CHECK(Json::Read(R"({"more":{"deep":[{}]},"friends":[{"n":"Zoe"}],"best":{"l":9},"flags":[false],"wins":[5],
                      "season":"Spring","seen":1500})",
                   player) == "");
  CHECK(player.seen == DateTime(1970, 1, 1).AddSeconds(1.5));
  CHECK(player.coins == 55.1f);
  CHECK(player.friends.size() == 1);
  // Zoe's entry is new and starts from the default level 1; it doesn't take over Ben's 3, who
  // stood at the same place.
  CHECK(player.friends[0].level == 1);
  CHECK(player.best->level == 9);
  CHECK(player.flags == std::vector<bool>{false});
  CHECK(player.season == Season::Spring);
  CHECK(*player.wins == std::vector{5});
  // Reading gives `wins` a list of its own and leaves the old one, which `sameWins` still holds,
  // as it was.
  CHECK(player.sameWins->size() == 3);

  std::map<int, bool> bought;
  // A list can fill a map with whole numbers as keys: the place is the key, and null means no
  // entry.
  CHECK(Json::Read("[null,true,null,false]", bought) == "");
  CHECK(bought == std::map<int, bool>{{1, true}, {3, false}});
}

TEST_CASE("wrong JSON is told, not guessed") {
  // Each fault is only a part of the expected message. The path in it leads to the wrong value,
  // with places in lists counted from 0.
  const std::pair<const char*, const char*> faults[] = {
      {R"({"friends":[{"l":"3"}]})", "friends.0.l should be a whole number in range"},
      {R"({"friends":[{"l":1.5}]})", "friends.0.l should be"},
      {R"({"friends":[{"l":3000000000}]})", "friends.0.l should be"},
      {R"({"friends":{}})", "friends should be a list"},
      {R"({"a":5})", "a should be a text"},
      {R"({"z":null})", "z should be a number"},
      {R"({"seen":1.5})", "seen"},
      {R"({"seen":"15"})", "seen"},
      {R"({"born":"yesterday"})", "born"},
      {R"({"progress":[null,4]})", "progress should be without the key 1"},
      {"[]", "should be an object"},
      {"", "parse error"},
      {R"({"a":)", "parse error"},
      {"{\"a\":\"\xff\"}", "UTF-8"},
  };
  for (const auto& [json, fault] : faults) {
    Player player;
    const std::string told = Json::Read(json, player);
    CHECK_MESSAGE(told.find(fault) != std::string::npos, told);
  }
  Player player;
  // Nesting this deep must end in a message and not use up the stack.
  CHECK(Json::Read(std::string(1'000'000, '['), player) != "");

  // Whatever bytes come, the answer is a text.
  std::mt19937 chance(7);
  const std::string good = Json::Write(Player());
  for (int i = 0; i < 20'000; ++i) {
    std::string bytes = good;
    for (int change = 0; change < 3; ++change) bytes[chance() % bytes.size()] = static_cast<char>(chance());
    // Every second text is also cut off at a random place, possibly down to nothing.
    if (i % 2) bytes.resize(chance() % bytes.size());
    // The answer doesn't matter here. The player is kept from round to round, so what half-read
    // texts leave in it must still be written as valid JSON.
    Json::Read(bytes, player);
    CHECK(Json::IsValid(Json::Write(player)));
  }
}

TEST_CASE("a deep copy keeps what two members share") {
  Player player;
  // Both members point to one list. In the copy they must again point to one list, but to a new
  // one: the 7 shows in both there and not in the original.
  player.wins = player.sameWins = std::make_shared<std::vector<int>>(3, 1);
  Player copy = CopyRecord(player);
  (*copy.wins)[0] = 7;
  CHECK(copy.sameWins->at(0) == 7);
  CHECK(player.wins->at(0) == 1);
}

TEST_CASE("Of others' records those are left out that can't be read, also within the player's own") {
  // The number in b is 2^64 - 1, more than a signed 64-bit number holds, and c is no object. So a
  // and d remain.
  const std::string mails = R"({"a":{"h":1},"b":{"h":18446744073709551615},"c":7,"d":{"h":4}})";
  OrderedMap<std::string, Mail> read;
  CHECK(Json::ReadEach(mails, read).empty());
  CHECK(read.size() == 2);
  CHECK(read.at("d").date == 4);
  // Text that is broken as a whole is still an error; only single entries are forgiven.
  CHECK_FALSE(Json::ReadEach("[1", read).empty());
  SocialData social;
  CHECK(Json::Read(R"({"g":)" + mails + R"(,"h":null})", social).empty());
  CHECK(social.userMails.size() == 2);
  CHECK(Json::Read(Json::Write(social), social).empty());
  CHECK(social.userMails.size() == 2);
}

TEST_CASE("an ordered map forgets an entry without mixing up the others") {
  OrderedMap<std::string, int> map{{"c", 1}, {"a", 2}, {"b", 3}};
  // The first entry is removed, the case where all the others come after the gap; b must still
  // lead to 3 afterwards.
  CHECK(map.erase("c") == 1);
  CHECK(map.erase("c") == 0);
  map["c"] = 4;
  CHECK(map == OrderedMap<std::string, int>{{"a", 2}, {"b", 3}, {"c", 4}});
  CHECK(map.at("b") == 3);
  CHECK(map.find("x") == map.end());
  CHECK_THROWS(map.at("x"));
}

TEST_CASE("XML keeps its order and tells what is wrong") {
  XmlDocument document("session");
  XmlElement slot = document.Root().Add("slot");
  slot.Set("z", 0.1f);
  slot.Set("a", true);
  slot.Set("text", "a<b \"c\"");
  CHECK(document.Write() == "<session>\n  <slot z=\"0.1\" a=\"True\" text=\"a&lt;b &quot;c&quot;\" />\n</session>\n");

  // A remark after the root element is allowed.
  const XmlDocument parsed = XmlDocument::Parse(document.Write() + "<!-- end -->");
  const XmlElement read = parsed.Root().Child("slot");
  CHECK(parsed.LineOf(read) == 2);
  CHECK(read.Get<float>("z") == 0.1f);
  CHECK(read.Get<bool>("a"));
  // The fallback is for a missing attribute only; one that is there but can't be read as the type
  // throws, as `text` shows below.
  CHECK(read.Get("level", 7) == 7);
  CHECK_THROWS_WITH(read.Get<int>("level"), "slot has no attribute level");
  CHECK_THROWS_WITH(read.Get("text", 7), "slot has a wrong text: a<b \"c\"");
  // A missing child is an empty element and not an error, so calls can be chained.
  CHECK(parsed.Root().Child("none").Children().empty());
  CHECK_THROWS_WITH(XmlDocument::Parse("<a>\n<b></a>"), "line 2: Start-end tags mismatch");
  CHECK_THROWS(XmlDocument::Parse(""));
}
