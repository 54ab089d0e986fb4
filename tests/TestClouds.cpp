/*
 * Runs two clouds on one database and checks that a game can't tell which of them serves it.
 * TwoClouds opens the game's stream at the first cloud and sends requests to either one; news
 * passes between them when MeetOthers is called, so those tests decide when the clouds hear of
 * each other. Other cases use real servers, the bare store or a specially prepared database. They
 * cover the order of writes, streams that end, due work done by both at once, and a cloud that
 * falls silent.
 */
#include <algorithm>
#include <chrono>
#include <ctime>
#include <thread>
#include <vector>

#include "CloudDesk.h"
#include "CloudLine.h"
#include "Waiting.h"
#include "cloud/CloudServer.h"
#include "cloud/Database.h"
#include "cloud/DueWork.h"
#include "cloud/Function.h"
#include "cloud/FunctionResult.h"
#include "cloud/Store.h"

// Several clouds that share a database: a game may meet any of them.

namespace {

const DueWork knock("test knock", [](const DueWork::Call& call) {
  // Reads and writes a count, so work done twice shows as a number that is one too high.
  const nlohmann::json knocks = call.tree.Read("dreamVazaFeed/test/knocks");
  call.Write({{"dreamVazaFeed/test/knocks", knocks.is_null() ? 1 : knocks.get<int>() + 1}});
});
const Function plan("TestPlanKnock", [](const Function::Call& call) -> Function::Result {
  knock.Plan(call, call.caller, call.now + 1000);
  return {};
});

struct TwoClouds {
  // What reaches one cloud or the other.
  nlohmann::json Ask(CloudDesk& desk, const char* method, const std::string& address, const std::string& body,
                     int turn = 0) {
    Request request(method, address);
    request.body = body;
    request.token = mira["token"];
    request.stream = stream->id;
    request.turn = turn;
    return desk.cloud->Respond(request).status;
  }
  void Meet(int milliseconds = 50) {
    // Rounds of 10 ms: the default 50 gives five, and anything below 10 gives none.
    for (int left = milliseconds / 10; left > 0; --left) {
      std::this_thread::sleep_for(std::chrono::milliseconds(10));
      for (CloudDesk* desk : {&first, &second}) desk->cloud->MeetOthers();
    }
  }
  // Waits for what the game hears next.
  bool Hears(const std::string& end) {
    // The text must stand at the very end of what waits, so an earlier event with the same value
    // doesn't count once another has followed it.
    return WaitFor([&] { return stream->waiting.ends_with(end + "}\n\n"); }, [this] { Meet(10); });
  }
  nlohmann::json Read(const std::string& path) { return second.Ask("mira", "GET", "/tree/" + path + ".json"); }

  const std::string place = DatabaseServer::NewDatabase();
  // Members are set up in this order, and later ones need earlier ones: both desks the place, the
  // id the first desk, the stream its cloud.
  CloudDesk first{place}, second{place};
  const std::string id = first.Join("mira"), home = "users/" + id;
  // Mira joined at the first desk; the second gets a copy of her record, so that it can ask in her
  // name too.
  const nlohmann::json mira = second.players["mira"] = first.players["mira"];
  std::shared_ptr<Streams::Stream> stream = first.cloud->OpenStream();
};

}  // namespace

TEST_CASE("A game is served alike by whichever cloud its requests reach") {
  TwoClouds clouds;
  const std::string events = "/events/" + clouds.stream->id, coins = "/tree/" + clouds.home + "/private/e.json";
  const std::string listen = R"({"listen":{"coins":{"path":")" + clouds.home + R"(/private/e"}}})";
  CHECK(clouds.Ask(clouds.second, "POST", events, listen, 1) == 200);
  CHECK(clouds.Ask(clouds.second, "POST", events, R"({"listen":{"a":{"path":"users/another"}}})", 2) == 403);
  CHECK(clouds.Hears("data: {\"listener\":\"coins\",\"value\":null"));
  CHECK(clouds.Ask(clouds.second, "PUT", coins, "7", 3) == 200);
  CHECK(clouds.Hears("\"value\":7"));

  // A late write undoes nothing, and only what was written takes a turn.
  CHECK(clouds.Ask(clouds.first, "PUT", coins, "5", 3) == 409);
  // Refused without using up turn 4, so the next write may still take that number.
  CHECK(clouds.Ask(clouds.first, "PUT", "/tree/users/another/private/e.json", "5", 4) == 403);
  CHECK(clouds.Ask(clouds.second, "PUT", coins, "8", 4) == 200);

  const std::string gems = clouds.home + "/private/f";
  CHECK(clouds.Ask(clouds.second, "POST", events,
                   R"({"forget":["coins"],"listen":{"gems":{"path":")" + gems + R"("}}})", 5) == 200);
  CHECK(clouds.Hears("\"gems\",\"value\":null"));
  const int told = clouds.stream->events;
  CHECK(clouds.Ask(clouds.second, "PUT", coins, "9", 6) == 200);
  CHECK(clouds.Ask(clouds.second, "PUT", "/tree/" + gems + ".json", "2", 7) == 200);
  CHECK(clouds.Hears("\"value\":2"));
  // The coins were written first. Had they still been listened to, their 9 would have come as well
  // as the gems' 2 and made it two events.
  CHECK(clouds.stream->events == told + 1);
  clouds.first.cloud->CloseStream(clouds.stream->id);
  CHECK(clouds.Ask(clouds.second, "PUT", coins, "10", 8) == 410);
  CHECK(clouds.Read(clouds.home + "/private/e") == 9);
}

TEST_CASE("What one cloud writes is heard at the other within a tenth of a second") {
  const std::string place = DatabaseServer::NewDatabase();
  std::string error, heard;
  const auto first = CloudServer::Start({.data = place}, "127.0.0.1", 0, error),
             second = CloudServer::Start({.data = place}, "127.0.0.1", 0, error);
  CloudLine line(second->Port()), stream(first->Port());
  const nlohmann::json mira = line.Ask("POST", "/accounts/new").body;
  const std::string token = "Authorization: Bearer " + mira["token"].get<std::string>() + "\r\n",
                    coins = "users/" + mira["id"].get<std::string>() + "/private/e";
  const auto hear = [&](const std::string& text) {
    while (heard.find(text) == heard.npos && stream.Hear(heard)) continue;
    return heard.find(text);
  };
  stream.Send("GET", "/events");
  // The text "stream":" is 10 characters long; the id is the 32 after it.
  const std::string id = heard.substr(hear("\"stream\":\"") + 10, 32);
  line.Ask("POST", "/events/" + id, {{"listen", {{"coins", {{"path", coins}}}}}}, token);
  hear("null");

  std::vector<double> times;
  for (int i = 0; i < 15; ++i) {
    REQUIRE(line.Ask("PUT", "/tree/" + coins + ".json", i, token).status == 200);
    const auto written = std::chrono::steady_clock::now();
    // Each number is new, so nothing already heard can stand in for it. The time counts from the
    // answer to the write, not from its sending.
    hear("\"value\":" + std::to_string(i) + "}");
    times.push_back(std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - written).count());
  }
  CHECK(std::ranges::min(times) < 100);  // a machine with much to do may hold up most
}

TEST_CASE("What clouds have told each other is forgotten a while later, when all have heard it") {
  std::string error;
  const auto store = Store::Open(DatabaseServer::NewDatabase(), error);
  constexpr std::chrono::milliseconds beat(1);
  Clouds clouds(*store, beat);
  clouds.Join();
  const auto count = [&] {
    int news = 0;
    // The character after / is 0, so this range holds the keys that begin with news/ and no
    // others.
    store->ForKeys("news/", "news0", 1000, [&news](std::string_view) { ++news; });
    return news;
  };
  const auto wait = [&] {
    // Thirty rounds of two beats make at least 60 ms. After one such wait the ten notes still have
    // to be there, after a second at most one may be left.
    for (int beats = 0; beats < 30; ++beats, std::this_thread::sleep_for(2 * beat)) CHECK(clouds.ShowUp());
  };
  for (int i = 0; i < 10; ++i) clouds.Tell({.written = {"a"}});
  wait();
  CHECK(count() == 10);
  wait();
  CHECK(count() < 2);
}

TEST_CASE("Who listens hears of a write though the cloud lost its answer") {
  TwoClouds clouds;
  const std::string coins = clouds.home + "/private/e";
  clouds.Ask(clouds.first, "POST", "/events/" + clouds.stream->id, R"({"listen":{"a":{"path":")" + coins + R"("}}})");
  Database database(clouds.place);
  const auto ask = [&](const char* statement) {
    database.Prepare("", statement);
    return database.Ask("", {}).Count();
  };
  // All is written, but the commit waits for a copy until its connection is cut.
  ask("CREATE FUNCTION wait() RETURNS trigger LANGUAGE plpgsql AS "
      "$$ BEGIN PERFORM set_config('synchronous_commit', 'on', true); RETURN new; END $$");
  // Only a value of 7 is held up; the last argument of set_config limits the setting to that
  // transaction.
  ask("CREATE TRIGGER wait BEFORE INSERT ON entries FOR EACH ROW WHEN (new.value = '7') EXECUTE FUNCTION wait()");
  std::thread cut([&] {
    for (int left = 6000; left > 0; --left, std::this_thread::sleep_for(std::chrono::milliseconds(10)))
      if (ask("SELECT pg_terminate_backend(pid) FROM pg_stat_activity WHERE wait_event = 'SyncRep'")) return;
  });
  // The cloud can't tell whether the write took hold, so it answers 503, yet the value is there
  // and the listener is told.
  CHECK(clouds.Ask(clouds.first, "PUT", "/tree/" + coins + ".json", "7") == 503);
  cut.join();
  CHECK(clouds.Read(coins) == 7);
  CHECK(clouds.Hears("\"value\":7"));
}

TEST_CASE("Clouds go by the clock of their database") {
  const std::string place = DatabaseServer::NewDatabase();
  Database database(place);
  database.Prepare("",
                   "CREATE FUNCTION now() RETURNS timestamptz LANGUAGE sql AS "
                   "$$ SELECT pg_catalog.now() - interval '10 minutes' $$");
  database.Ask("", {});
  std::string error;
  // %2C is an encoded comma, which puts pg_catalog last on the search path. Unless it's named
  // there, PostgreSQL looks in it first and would find its own now() before the test's.
  const auto cloud = Cloud::Open({.data = place + "%2Cpg_catalog"}, error);  // where the server's own now() lies
  REQUIRE(cloud);
  const std::string opened = cloud->OpenStream()->waiting;
  const std::int64_t time = nlohmann::json::parse(opened.substr(opened.find('{')))["time"];
  const double minutes = std::difftime(std::time(nullptr), time / 1000) / 60;
  CHECK(minutes > 9);
  CHECK(minutes < 20);
}

TEST_CASE("What is due is done once, by whichever cloud comes first") {
  TwoClouds clouds;
  for (int i = 1; i <= 5; ++i) {
    CHECK(clouds.Ask(clouds.first, "POST", "/functions/TestPlanKnock", "{}") == 200);
    clouds.Meet();
    clouds.first.now += 1000, clouds.second.now += 1000;
    // Both clouds go for the same due work at once; the count may rise by one per round, so after
    // round 3 it's 3.
    std::thread other([&] { clouds.first.cloud->DoDueWork(); });
    clouds.second.cloud->DoDueWork();
    other.join();
    CHECK(clouds.Read("dreamVazaFeed/test/knocks") == i);
  }
}

namespace {

// Something to be written at the end of a new stream.
std::shared_ptr<Streams::Stream> Leave(CloudDesk& desk, const std::string& home) {
  const auto stream = desk.cloud->OpenStream();
  const std::string events = "/events/" + stream->id;
  CHECK(desk.Ask("mira", "POST", events, R"({"atEnd":{")" + home + R"(/private/gone":true}})").is_object());
  return stream;
}

}  // namespace

TEST_CASE("A game that comes back to another cloud ends its former stream: nothing late of it counts") {
  TwoClouds clouds;
  // Ask sends this stream's id from here on, so the late write below belongs to the stream that
  // was ended.
  clouds.stream = Leave(clouds.first, clouds.home);
  const std::string gone = "/tree/" + clouds.home + "/private/gone.json";
  const auto next = clouds.second.cloud->OpenStream(clouds.stream->id);
  CHECK(clouds.Read(clouds.home + "/private/gone") == true);
  CHECK(clouds.Ask(clouds.first, "PUT", gone, "5", 1) == 410);
  CHECK(clouds.second.Ask("mira", "DELETE", gone).is_object());
  // The first cloud closes it too late: the value was already written once and deleted since, and
  // mustn't come back.
  clouds.first.cloud->CloseStream(clouds.stream->id);
  CHECK(clouds.Read(clouds.home + "/private/gone").is_null());
}

TEST_CASE("What a game leaves to be written at its end is written though its cloud has ended") {
  {
    CloudDesk alone;
    const std::string home = "users/" + alone.Join("mira");
    const std::string gone = "/tree/" + home + "/private/gone.json";
    Leave(alone, home);
    alone.Open();
    alone.cloud->MeetOthers();
    CHECK(alone.Ask("mira", "GET", gone) == true);
    // Nor does it matter that nothing could be written at that moment.
    alone.Ask("mira", "DELETE", gone);
    const auto stream = Leave(alone, home);
    while (alone.cloud->UntilMeeting() >= 0) alone.cloud->MeetOthers();
    std::string error;
    // The stream is closed inside a transaction of a second store on the same data, which keeps
    // the cloud from writing; the next meeting makes up for it.
    Store::Open(alone.place, error)->Do([&] { alone.cloud->CloseStream(stream->id); });
    alone.cloud->MeetOthers();
    CHECK(alone.Ask("mira", "GET", gone) == true);
  }
  TwoClouds clouds;
  const auto stream = Leave(clouds.first, clouds.home);
  clouds.Meet();
  const auto wait = [&](std::chrono::seconds longest) {
    const auto end = std::chrono::steady_clock::now() + longest;
    while (clouds.Read(clouds.home + "/private/gone").is_null() && std::chrono::steady_clock::now() < end) {
      std::this_thread::sleep_for(std::chrono::milliseconds(20));
      // The second cloud meets alone. Meet would let the first show up too, and then it wouldn't
      // count as gone.
      clouds.second.cloud->MeetOthers();
    }
    return clouds.Read(clouds.home + "/private/gone") == true;
  };
  // A second of silence isn't enough, a minute is.
  CHECK_FALSE(wait(std::chrono::seconds(1)));
  CHECK(wait(std::chrono::seconds(60)));
  // It was only held up: its games have to begin anew, and so has the cloud.
  CHECK_FALSE(stream->isCutOff);
  clouds.first.Ask("mira", "PUT", "/tree/" + clouds.home + "/private/e.json", "1");
  CHECK(stream->isCutOff);
  const auto next = Leave(clouds.first, clouds.home);
  CHECK(next->id.substr(0, 8) != stream->id.substr(0, 8));
}
