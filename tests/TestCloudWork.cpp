/*
 * Registers small features with the cloud and drives them with requests and clocks that tests can
 * move. A write below a player's wishes reaches a listener, which plans work for a minute later;
 * once the clock has passed that time the work writes an answer, and the test reads it back. Other
 * features stand for a daily record, claims, ordered lists, shares that end and work that repeats
 * without end. They are constants at namespace scope, so they exist before a test opens its cloud.
 * Tests that change the store directly close the cloud first and open it again afterwards.
 */
#include <sys/resource.h>

#include <csignal>
#include <random>

#include "CloudDesk.h"
#include "CloudGame.h"
#include "backend/auth/BackendUser.h"
#include "backend/cloud/BackendDbManager.h"
#include "cloud/Claim.h"
#include "cloud/DueWork.h"
#include "cloud/EachDay.h"
#include "cloud/FunctionResult.h"
#include "cloud/OnWrite.h"
#include "cloud/Ordered.h"
#include "cloud/Query.h"
#include "cloud/Refusal.h"
#include "cloud/Shares.h"
#include "cloud/Store.h"
#include "engine/Clock.h"
#include "engine/Log.h"
#include "shell/TimeManager.h"

// A small feature: players write wishes, which come true a minute later.

namespace {

// In milliseconds, like the clock of the cloud: a day is 24 * 60 * 60,000 = 86,400,000.
constexpr std::int64_t minute = 60'000, day = 24 * 60 * minute;

// The key is the path below users/, so ID/test/answers/a is answered at users/ID/test/answers/a. A
// neighbouring node with the same path plus " fails" makes the run throw, which is how a test gets
// work that must be tried again. The answer records the time the work was planned for, not the
// time it ran, so a late run still shows its due time.
const DueWork fulfil("test wish", [](const DueWork::Call& call) {
  if (call.tree.Has("users/" + call.key + " fails")) throw Refusal{500, "as wished"};
  call.Write({{"users/" + call.key, {{"wish", call.details}, {"due", call.due}}}});
});

// The two stars of the path arrive as names[0], the player, and names[1], the wish. A wish that is
// gone cancels its work under the same key that planned it, so both branches must build the key
// alike. Planning again under a key replaces the earlier plan. A refusal thrown here rejects the
// whole request, including its other writes.
const OnWrite wished("users/*/test/wishes/*", [](const OnWrite::Call& call) {
  if (call.value == "refuse") throw Refusal{403, "as wished"};
  const std::string key = call.names[0] + "/test/answers/" + call.names[1];
  if (call.value.is_null())
    fulfil.Cancel(call, key);
  else
    fulfil.Plan(call, key, call.now + minute, call.value);
});

// Stores the start of the current day, so a test can tell from the number which day the record
// belongs to.
const EachDay today("test day", [](const EachDay::Call& call) {
  call.Write({{"dreamVazaFeed/test/day", Schedule::Start(call.today)}});
});

// The value is read from the tree while the mark is still there, and it becomes the data of the
// claim's answer; the claim then removes the mark.
const Claim present("users/$uid/test/presents/*", Claim::Removes,
                    [](const Claim::Call& call) { return call.tree.Read(call.mark); });
// Here the mark is a true value that appears when the prize is taken, so what stays behind is the
// proof that it was. A prize named "later" is refused before that happens.
const Claim prize("dreamVazaFeed/test/prizes/*/$uid", Claim::SetsTrue, [](const Claim::Call& call) -> nlohmann::json {
  if (call.names[0] == "later") throw Refusal{403, "not yet"};
  return nullptr;
});

// Three orders over one list: by a field inside the children, by the children's own values and by
// their names. A single write can move a child in several of them at once.
const Ordered byPrice("users/*/test/things", "price/now"), byThing("users/*/test/things", "$value"),
    byKey("users/*/test/things", "$key");

// Takes shares numbered from 0 for one address, all with the same end, and answers with the number
// of children below "shares". Those children are end times, so 1200 shares that end together count
// as 1. With a count of 0 nothing is taken and the call just counts.
const Function takeShares("TestShares", [](const Function::Call& call) -> Function::Result {
  for (int i = 0; i < call.arguments["count"]; ++i)
    Shares::Take(call, "10.0.0.9", std::to_string(i), 1, call.arguments["end"]);
  return {.data = call.tree.ReadFields("shares", {}).size()};
});

// Writes and then reads inside one request as often as asked, so the cost of a single call can be
// scaled. It counts down, so a call that succeeds leaves 1 in "times".
const Function again("TestAgain", [](const Function::Call& call) -> Function::Result {
  for (int i = call.arguments["times"]; i > 0; --i) {
    const std::string place = "users/" + call.caller + "/test/";
    call.Write({{place + "times", i}});
    call.tree.Read(place + "list");
  }
  return {};
});

// A desk with one player, mira, whose test data lies below one home path; Write and Read take
// places relative to it.
struct Wishes : CloudDesk {
  Wishes() { Join("mira"); }
  std::string Home() { return "/tree/users/" + players["mira"]["id"].get<std::string>() + "/test"; }
  nlohmann::json Write(const char* method, const std::string& place, const std::string& body) {
    return Ask("mira", method, Home() + place + ".json", body);
  }
  nlohmann::json Read(const std::string& place) { return Ask("mira", "GET", Home() + place + ".json"); }
  // Id, mark and values are pasted into the body as they are. Id and mark must therefore need no
  // escaping, and values must be JSON text already.
  nlohmann::json Take(const std::string& id, const std::string& mark, const std::string& values = "{}") {
    return Ask("mira", "POST", "/functions/Claim",
               R"({"id":")" + id + R"(","mark":")" + mark + R"(","values":)" + values + "}");
  }
};

}  // namespace

TEST_CASE("Features hear of a node however it was written, and only when it changes") {
  Wishes desk;
  // The rows build on each other: method, place, body and the answers expected a minute later. The
  // second row repeats the first value and so plans nothing. In the third, "a" is again unchanged
  // and just "b" is answered. The fourth writes below "b", yet the feature hears of the whole of
  // "b". The fifth replaces the home, which drops "a" and changes "b" to 4.
  const std::vector<std::array<const char*, 4>> writes = {
      {"PUT", "/wishes/a", "1", R"({"a":1})"},
      {"PUT", "/wishes/a", "1", "null"},
      {"PATCH", "", R"({"wishes/a":1,"wishes/b":{"c":2}})", R"({"b":{"c":2}})"},
      {"PUT", "/wishes/b/d", "3", R"({"b":{"c":2,"d":3}})"},
      {"PUT", "", R"({"wishes":{"b":4}})", R"({"b":4})"},
      {"DELETE", "/wishes", "", "null"},
  };
  for (const auto& [method, place, body, answers] : writes) {
    // Answers of the row before are cleared, so what is found afterwards comes from this row's
    // write.
    desk.Write("DELETE", "/answers", "");
    desk.Write(method, place, body);
    CHECK(desk.Read("/answers") == nullptr);
    desk.now += minute;
    nlohmann::json found = desk.Read("/answers");
    // Keeps the wish and drops the due time, which the table doesn't list. A null result has no
    // elements, so the loop leaves it as it is.
    for (nlohmann::json& answer : found) answer = answer["wish"];
    CHECK_MESSAGE(found == nlohmann::json::parse(answers), method << " " << place << " " << body);
  }
  // "other" would be fine by itself, but it shares the request with a refused wish. The home is
  // still empty afterwards, so neither was written.
  CHECK(desk.Write("PATCH", "", R"({"other":1,"wishes/a":"refuse"})") == 403);
  CHECK(desk.Read("") == nullptr);
}

TEST_CASE("All that one request reads and writes counts together, and too much leaves nothing behind") {
  Wishes desk;
  // Each turn reads these 1000 numbers again: 500 turns come to 500,000 of them and are refused,
  // 50 turns come to 50,000 and pass. No single read is too large; the sum is. The null in "times"
  // shows that writes made before the refusal were undone.
  desk.Write("PUT", "/list", nlohmann::json(std::vector<int>(1000, 7)).dump());
  const auto ask = [&](int times) {
    return desk.Ask("mira", "POST", "/functions/TestAgain", nlohmann::json{{"times", times}}.dump());
  };
  CHECK(ask(500) == 413);
  CHECK(desk.Read("/times").is_null());
  CHECK(ask(50)["success"] == true);
}

TEST_CASE("What its owner puts into a mailbox that no game writes makes nobody wait who sends something there") {
  CloudDesk desk;
  const std::string owner = desk.Join("owner"), sender = desk.Join("sender"),
                    box = "/tree/users/" + owner + "/social/g";
  // The owner fills the box with 3,000 numbers in one node and 40 letters of 300 each, 15,000 in
  // all, so tidying it costs far more than the one small heart that is sent.
  nlohmann::json letters{{"huge", std::vector<int>(3'000, 7)}};
  for (int i = 0; i < 40; ++i) letters["m" + std::to_string(i)] = {{"e", 3}, {"d", std::vector<int>(300, 7)}};
  CHECK(desk.Ask("owner", "PUT", box + ".json", letters.dump()).is_object());
  Request heart("PUT", box + "/heart.json");
  heart.token = desk.players["sender"]["token"];
  heart.body = nlohmann::json{{"a", sender}, {"e", 2}, {"h", desk.now}}.dump();
  CHECK(desk.cloud->Respond(heart, 1000)->status == 200);
  desk.now += 1000;
  const nlohmann::json left = desk.Ask("owner", "GET", box + ".json");
  // There were 40 letters, "huge" and the heart, 42 children. With 41 left one has been cleared
  // away, and the next check makes sure that it wasn't the heart.
  CHECK(left.size() == 41);
  CHECK(left["heart"]["a"] == sender);
}

TEST_CASE("Work is done in time, after weeks and a new start alike, and one that fails comes again") {
  Wishes desk;
  const std::int64_t start = desk.now;
  // The node "b fails" sits among the answers from the start, so the work for "b" throws when its
  // minute is over.
  desk.Write("PUT", "", R"({"wishes":{"a":1,"b":2,"c":3},"answers":{"b fails":true}})");
  desk.now += minute / 2;
  desk.Write("PUT", "/wishes/c", "4");  // takes the place of the first
  desk.now += minute / 2;
  // One minute after the start "a" is answered and "b" has failed; "c" was planned anew at half a
  // minute and is due at one and a half. The two children are the answer "a" and the node "b
  // fails".
  CHECK(desk.Read("/answers").size() == 2);
  desk.Write("DELETE", "/answers/b fails", "");
  desk.now += 50 * minute;
  // The obstacle is gone, but at minute 51 the second try isn't due yet: it comes an hour after
  // the failed one, at 1 + 60 = 61.
  CHECK_FALSE(desk.Read("/answers").contains("b"));
  desk.Open();
  // The clock jumps far beyond both due times with a newly opened cloud, so the plans must have
  // come from the store. The token is renewed because the old one doesn't last that long.
  desk.now = start + 100 * day;
  desk.Renew("mira");
  CHECK(desk.Read("/answers/c") == nlohmann::json{{"wish", 4}, {"due", start + minute * 3 / 2}});
  CHECK(desk.Read("/answers/b") == nlohmann::json{{"wish", 2}, {"due", start + 61 * minute}});
}

// The kinds of work that a store holds are those of the cloud that kept it.
TEST_CASE("What an older cloud has planned is done, and what nobody knows is let go") {
  Wishes desk;
  // The cloud must let go of its store before the test opens the same place, and the inner block
  // closes the test's store before the cloud opens again.
  desk.cloud.reset();
  std::string error;
  {
    const auto store = Store::Open(desk.place, error);
    Agenda agenda(*store);
    // Due at 5 milliseconds, long past for the cloud that opens next. The first two names belong
    // to data written just below, which has to disappear with the work; the last is a kind that no
    // feature has, and its entry must go too instead of staying due for good.
    for (const char* name : {"shares/5/10.0.0.9", "old tournament/cup", "crowd/users/mira/social/g", "no such work/x"})
      agenda.Set({name, 5, R"({"from":"","done":0})"});
    store->Set("tree/shares/5/10.0.0.9/votes", "1");
    store->Set("tree/tournament/cup/players/mira/rank", "1");
  }
  desk.Open();
  desk.cloud.reset();
  const auto store = Store::Open(desk.place, error);
  for (const char* gone : {"tree/shares/5", "tree/tournament/cup", "due-at/no such work", "due-at/crowd"})
    CHECK_FALSE(store->Has(gone));
}

TEST_CASE("The clock may go back over midnight while the day's work is done") {
  constexpr int tooOften = 20'000;  // then it's as before, so that this ends
  const Folder folder;
  std::int64_t time = 1'772'442'000'000, back = 0;
  int looks = 0;
  std::string error;
  // The first five looks at the clock see the new day; from the sixth on it stands 25 hours
  // earlier, on the day before, in the middle of the work. From look 20,000 on it is right again.
  const auto cloud = Cloud::Open(
      {.data = folder.path, .now = [&] { return time - (++looks > 5 && looks < tooOften ? back : 0); }}, error);
  REQUIRE(cloud);
  cloud->Respond(Request("POST", "/accounts/new"));
  time += day;
  // Set after the first request, so opening the cloud and its first day run on a steady clock. The
  // count starts anew as well, so the jump falls into the next request.
  back = day + 60 * minute;
  looks = 0;
  cloud->Respond(Request("POST", "/accounts/new"));
  // If the work went round in circles until the clock was put right, the count would have reached
  // the limit.
  CHECK(looks < tooOften);
}

namespace {

// No file grows.
struct FullDisk {
  FullDisk() {
    // Without this the signal for a file over its limit would end the process; ignored, it lets
    // the write fail with an error that the cloud can handle.
    signal(SIGXFSZ, SIG_IGN);
    getrlimit(RLIMIT_FSIZE, &files);
    // Just the soft limit is lowered. The hard one stays, since a process without privileges may
    // not raise it again, and the destructor has to restore the old value.
    const rlimit none{.rlim_cur = 1, .rlim_max = files.rlim_max};
    setrlimit(RLIMIT_FSIZE, &none);
  }
  ~FullDisk() { setrlimit(RLIMIT_FSIZE, &files); }
  rlimit files{};
};

}  // namespace

TEST_CASE("While the disk is full what is due waits a second each time, and the log says it once") {
  const Folder folder;
  CloudDesk desk(folder.path);
  int lines = 0;
  const int listener = Log::AddListener([&lines](Log::Level, std::string_view) { ++lines; });
  for (int times = 1; times <= 2; ++times) {
    // A new day makes the daily work due, so each round begins with something that needs to be
    // written.
    desk.now += day;
    {
      const FullDisk full;
      // Each try puts the work off by 1000 ms and the loop moves the clock by as much, so all five
      // tries meet work that is due. Five failures still give one line in the log.
      for (int i = 0; i < 5; ++i, desk.now += 1000) {
        desk.cloud->DoDueWork();
        CHECK(desk.cloud->NextDueWork() == desk.now + 1000);
      }
    }
    CHECK(lines == times);
    // The inner block has ended, so files can grow again and the work succeeds. The second round
    // then shows that a later failure gets a line of its own.
    desk.cloud->DoDueWork();
    CHECK(desk.cloud->NextDueWork() > desk.now + minute);
  }
  Log::RemoveListener(listener);
  const FullDisk full;
  std::string error;
  CHECK_FALSE(Cloud::Open({.data = folder.path}, error));  // it would refuse whatever players write
}

namespace {

// Never ends.
std::chrono::steady_clock::duration worked{};
// Uses up a millisecond, adds the time to the shared counter and plans itself again for the
// present, so it is due again at once. The counter is how the test learns what share of the time
// went into work.
const DueWork busy("test busy", [](const DueWork::Call& call) {
  const auto start = std::chrono::steady_clock::now();
  while (std::chrono::steady_clock::now() < start + std::chrono::milliseconds(1)) continue;
  worked += std::chrono::steady_clock::now() - start;
  busy.Plan(call, call.key, call.now);
});
const Function beBusy("TestBusy", [](const Function::Call& call) -> Function::Result {
  busy.Plan(call, call.caller, call.now);
  return {};
});

}  // namespace

TEST_CASE("However much is due, most of the time is left to players") {
  using Clock = std::chrono::steady_clock;
  const Folder folder;
  std::string error;
  const auto cloud = Cloud::Open({.data = folder.path}, error);  // with the machine's clock
  Request request("POST", "/functions/TestBusy");
  request.token = nlohmann::json::parse(cloud->Respond(Request("POST", "/accounts/new")).body)["token"];
  CHECK(cloud->Respond(request).status == 200);
  double least = 1, most = 0;
  for (int i = 0; i < 15; ++i) {  // a busy machine holds up some of them
    // Started anew for each round, so a round's share covers its own 40 milliseconds: 16 of them
    // spent on work would give 0.4.
    worked = {};
    const auto start = Clock::now();
    while (Clock::now() < start + std::chrono::milliseconds(40)) cloud->GoOn(std::chrono::milliseconds(5));
    const double share = std::chrono::duration<double>(worked) / (Clock::now() - start);
    least = std::min(least, share), most = std::max(most, share);
  }
  // One good round is enough for each bound, as the highest share is held against the lower bound
  // and the lowest share against the upper. Other load on the machine can spoil some rounds
  // without failing the test.
  CHECK(most > 0.2);
  CHECK(least < 0.45);
}

// At midnight they end for everybody, and guests at one address may have taken hundreds of thousands.
TEST_CASE("Shares that end together don't go in one step") {
  Wishes desk;
  const auto take = [&](int count, std::int64_t end) {
    return desk.Ask("mira", "POST", "/functions/TestShares", nlohmann::json{{"count", count}, {"end", end}}.dump());
  };
  const std::int64_t end = desk.now + minute;
  REQUIRE(take(1200, end)["data"] == 1);
  desk.now = end;
  // With no time allowed it may do no more than a first step, and what is left has to be due again
  // within a second.
  desk.cloud->DoDueWork(std::chrono::milliseconds(0));
  CHECK(desk.cloud->NextDueWork() < end + 1000);
  // Half a second of clock time in five steps must be enough for the remaining shares.
  for (int i = 0; i < 5; ++i) desk.now += 100, desk.cloud->DoDueWork();
  CHECK(take(0, end)["data"] == 0);
}

TEST_CASE("Who listens hears of work at its time, and a day's records follow the clock") {
  Wishes desk;
  const auto stream = desk.cloud->OpenStream();
  // An hour is the longest wait it names, even when the next work is later than that.
  CHECK(desk.cloud->UntilDueWork() == 3'600'000);  // midnight is farther away
  const std::string listen = R"({"listen":{"day":{"path":"dreamVazaFeed/test/day"}}})";
  desk.Ask("mira", "POST", "/events/" + stream->id, listen);
  CHECK(stream->waiting.find("1699920000000") != std::string::npos);
  // Five milliseconds before midnight UTC, so the wait is now the exact time left.
  desk.now = 1'700'006'400'000 - 5;
  CHECK(desk.cloud->UntilDueWork() == 5);
  // The clock passes this midnight and three more before any work is done. The record shows the
  // day that was reached, and the total of three events leaves no room for one per midnight.
  desk.now += 5 + 3 * day;
  desk.cloud->DoDueWork();
  CHECK(stream->waiting.find("1700265600000") != std::string::npos);
  CHECK(stream->events == 3);
  desk.cloud->CloseStream(stream->id);
  // With the stream closed nobody is left to be told, and the answer is -1 instead of a time.
  CHECK(desk.cloud->UntilDueWork() == -1);
}

TEST_CASE("A mark is taken once, together with what else changes, and the same claim gets the same answer") {
  Wishes desk;
  const std::string own = "users/" + desk.players["mira"]["id"].get<std::string>() + "/test";
  const std::string mine = "/" + desk.players["mira"]["id"].get<std::string>();
  desk.Write("PUT", "/presents", R"({"a":"5 gems","b":"1 lives"})");

  // The second turn repeats the claim with the same id after the cloud was opened anew, but asks
  // for a count of 1. It gets the same answer, and the count stays 0: a repeated claim doesn't
  // write its values.
  for (int i = 0; i < 2; ++i) {
    CHECK(desk.Take("one", own + "/presents/a", "{\"" + own + "/count\":" + std::to_string(i) + "}")["data"] ==
          "5 gems");
    CHECK(desk.Read("") == nlohmann::json{{"count", 0}, {"presents", {{"b", "1 lives"}}}});
    desk.Open();
  }
  // A new id can't take a mark that is gone, and a used id can't be turned to another mark. The
  // third claim fails for what it wants to write elsewhere, and the present must survive it.
  CHECK(desk.Take("two", own + "/presents/a") == 409);
  CHECK(desk.Take("one", own + "/presents/b") == 409);
  CHECK(desk.Take("three", own + "/presents/b", R"({"users/another/public/a":1})") == 403);
  CHECK(desk.Ask("mira", "GET", "/functions/Claim?id=three&values=1&mark=" + own + "/presents/b") == 400);
  CHECK(desk.Read("/presents/b") == "1 lives");

  // A refused claim doesn't use up its id: "four" is turned away here and succeeds with the next
  // prize.
  CHECK(desk.Take("four", "dreamVazaFeed/test/prizes/later" + mine) == 403);
  CHECK(desk.Take("four", "dreamVazaFeed/test/prizes/now" + mine)["success"] == true);
  CHECK(desk.Take("five", "dreamVazaFeed/test/prizes/now" + mine) == 409);
  CHECK(desk.Take("five", "dreamVazaFeed/test/prizes/now/another") == 404);
  CHECK(desk.Take("a/b", own + "/presents/b") == 400);

  // Half a year later the answer may be forgotten, but the prize doesn't come anew.
  for (const auto& [days, isKnown] : {std::pair(183, true), {183, false}}) {
    // After 183 days the old answer is still given; after 366 it is forgotten, and the claim is
    // judged like a new one. The mark is still true, so it gets 409 and no second prize.
    desk.now += days * day;
    desk.Renew("mira");
    const nlohmann::json answer = desk.Take("four", "dreamVazaFeed/test/prizes/now" + mine);
    CHECK((isKnown ? answer.is_object() : answer == 409));
  }
}

TEST_CASE("The game's own cloud lives in the game's time and tells by itself what is due there") {
  CloudGame game("own");
  SaveManager::playerData().addedTime = 90;  // minutes
  SaveManager::SaveGame();
  // The added time is saved before the restart, so the cloud that starts with the game already
  // runs 90 minutes ahead.
  game.Restart();
  Game::Frames(1);
  const std::string home = "users/" + BackendManager::User()->UserId + "/test/";
  // Compares with the machine's clock plus the 90 minutes and allows a second for the frames in
  // between.
  const auto isNow = [](std::int64_t time) {
    return std::abs(time - Clock::UtcNow().AddMinutes(90).UnixMilliseconds()) < 1000;
  };
  BackendManager::UpdateData({{home + "time", R"({".sv":"timestamp"})"}, {home + "wishes/a", "1"}}, {});
  CHECK(isNow(ServerClock().GetCurrentTime().UnixMilliseconds()));
  CHECK(isNow(CloudGame::Read(home + "time")));

  // Static, so the listener can reach it without a capture and without depending on this test's
  // frame.
  static RunState<std::string> heard;
  BackendManager::Instance()->DB->Listen(home + "answers/a/wish",
                                         {Core::Instance(), [](Snapshot answer) { *heard = answer.json; }});
  Game::Frames(0.1f);
  CHECK(*heard == "");
  // From here on there are just frames and no request from the test, so the answer has to be
  // pushed by the cloud itself.
  Clock::SetUtcNow(Clock::UtcNow().AddMinutes(1));
  Game::Frames(0.1f);
  CHECK(*heard == "1");
}

// Whatever is written, the order agrees with it; so it does for what was written before there was one.
TEST_CASE("A list that is kept in order answers as if all of it was read") {
  Wishes desk;
  // One value of each JSON kind and the awkward ones among them: a number above the signed 64-bit
  // range, strings that begin alike, one with a zero character inside, and null, which removes
  // what it is written to.
  const std::vector<std::string> values = {
      "null",          "3",  "-2.5",      "-7", "18446744073709551615", "true", "\"b\"", "\"ba\"",
      "\"B\\u0000ü\"", "{}", "[0,null,2]"};
  const std::vector<std::string> limits = {"",
                                           "&limitToFirst=3",
                                           "&limitToLast=2",
                                           "&startAt=-3&limitToLast=3",
                                           "&endAt=\"b\"&limitToFirst=4&limitToLast=2",
                                           "&startAt=\"b\"&endAt=\"b\\uFBFF\"",
                                           "&equalTo=3"};
  // A fixed seed gives the same writes in each run, so a failure can be repeated.
  std::minstd_rand random(7);
  // Returns a copy, which matters because one caller passes a temporary list.
  const auto any = [&random](const auto& list) { return list[random() % list.size()]; };
  // Asks the cloud for 3 fields with 7 limits, 21 queries, and compares each answer as text with
  // the same query applied to the whole list. This second way doesn't use the stored order, so a
  // wrong entry there shows up.
  const auto check = [&](const std::string& last) {
    for (const char* field : {"price/now", "$value", "$key"})
      for (const std::string& limit : limits) {
        Request request("GET", desk.Home() + "/things.json?orderBy=\"" + field + "\"" + limit);
        request.token = desk.players["mira"]["token"];
        const std::string answer = desk.cloud->Respond(request).body;
        CHECK_MESSAGE(answer == Query(request.parameters).Choose(desk.Read("/things")).dump(), last << " " << limit);
      }
  };
  for (int i = 0; i < 200; ++i) {
    // "a-b" is there for the sorting: as a name it follows "a", but as a path "a-b/" comes before
    // "a/", because '-' precedes '/'.
    const std::string key = any(std::vector<std::string>{"a", "a-b", "b", "c", "d"}), value = any(values);
    // The same price can change through a write to itself, to a parent or to the whole child, and
    // the order must follow in each case. The last two rows replace the list or the home just when
    // i is a multiple of 9, and otherwise write beside the list, so that it has time to fill.
    const std::vector<std::pair<std::string, std::string>> writes = {
        {"/things/" + key + "/price/now", value},
        {"/things/" + key + "/price", "{\"now\":" + value + "}"},
        {"/things/" + key + "/other", value},
        {"/things/" + key, value},
        {"/things/" + key, R"({"price":{"now":)" + value + "}}"},
        {i % 9 ? "/other" : "/things", "{\"" + key + R"(":{"price":{"now":)" + value + R"(}},"e":4})"},
        {i % 9 ? "/other" : "", R"({"things":{"f":{"price":1},")" + key + "\":" + value + "}}"}};
    const auto& [place, body] = any(writes);
    desk.Write("PUT", place, body);
    check(place + " " + body);
  }
  // Lets a test change the store behind the cloud's back. The store is a temporary and is closed
  // at the end of its statement, before the cloud opens the same place again.
  const auto leave = [&](const std::function<void(Store&)>& act) {
    desk.cloud.reset();
    std::string error;
    act(*Store::Open(desk.place, error));
    desk.Open();
  };
  // '0' is the character after '/', so the range takes in everything below "orders/". The list
  // itself stays, as if it had been written before there was an order.
  leave([](Store& store) { store.DeleteRange("order", "orders0"); });
  check("old data");

  // By a cloud that keeps no orders: a child is gone, another one has a new price, and one is new.
  desk.Write("PUT", "/things", R"({"a":{"price":{"now":1}},"b":{"price":{"now":2}},"c":{"price":{"now":3}}})");
  // Cutting five characters removes "/tree" from the address, and "tree" goes in front again
  // without its slash, which gives the store's key: tree/users/ID/test/things/.
  const std::string things = "tree" + desk.Home().substr(5) + "/things/";
  leave([&things](Store& store) {
    // The price is all that "a" has, so the child goes with it. "b" moves from 2 to 7 and "d"
    // comes in with 5, so by price the order has to become c, d, b.
    store.Delete(things + "a/price/now");
    store.Set(things + "b/price/now", "7");
    store.Set(things + "d/price/now", "5");
    store.Set("cloud/older", "older 3 5");
  });
  check("an older cloud");
}
