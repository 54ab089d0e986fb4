#include <sys/resource.h>

#include <algorithm>
#include <chrono>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <functional>
#include <map>
#include <nlohmann/json.hpp>
#include <thread>
#include <vector>

#include "CloudFixture.h"
#include "CloudSocket.h"
#include "SentPhoto.h"
#include "cloud/Growth.h"
#include "cloud/Limits.h"
#include "cloud/Refusal.h"
#include "engine/Photo.h"
#include "engine/Vault.h"

namespace {

// A cloud with one player whom nobody may disturb.
struct Siege : CloudFixture {
  Siege() : account(SignUp()), player(port, account["token"]), home(HomeOf(account)) {}

  nlohmann::json SignUp() const {
    const CloudSocket guest(port);
    guest.Ask("POST", "/accounts/new");
    const std::string answer = guest.Read();
    return nlohmann::json::parse(answer.substr(answer.find("\r\n\r\n")));
  }
  static std::string HomeOf(const nlohmann::json& account) { return "/tree/users/" + account["id"].get<std::string>(); }

  // The player's writes are quick meanwhile. What the cloud works until its answer is counted apart: on a busy machine
  // that alone tells whether others are served first. A hitch may hold up some.
  void CheckPlayer(
      const std::function<void()>& attack = [] {}, const std::string& place = "/private") const {
    std::vector<double> times, work;
    for (int i = 0; i < 20; ++i) {
      attack();
      const auto start = std::chrono::steady_clock::now();
      const std::clock_t before = std::clock();
      nlohmann::json values;
      for (const char* name : {"e1", "e2", "e3", "e4", "e5", "e6", "e7", "e8", "e9"}) values[name] = i;
      player.Ask("PATCH", home + place + ".json", values.dump());
      CHECK(player.Status() == 200);
      times.push_back(std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
      work.push_back(1000. * static_cast<double>(std::clock() - before) / CLOCKS_PER_SEC);
    }
    std::ranges::sort(times);
    std::ranges::sort(work);
    CHECK(work[work.size() / 2] < 50);
    CHECK(times[times.size() / 2] < 1000);
  }

  const nlohmann::json account;
  const CloudSocket player;
  const std::string home;
};

// One that has room for few. Connections are open files, and what the cloud needs beside them is there before.
struct FewFiles {
  FewFiles() {
    { const CloudFixture first; }
    getrlimit(RLIMIT_NOFILE, &files);
    const rlimit few{.rlim_cur = 300, .rlim_max = files.rlim_max};
    setrlimit(RLIMIT_NOFILE, &few);
  }
  ~FewFiles() { setrlimit(RLIMIT_NOFILE, &files); }
  rlimit files{};
};
struct SmallSiege : Siege {
  explicit SmallSiege(const FewFiles& = {}) {}
};

// Less than a password check needs.
struct LittleMemory {
  LittleMemory() {
    std::size_t pages = 0;
    std::ifstream("/proc/self/statm") >> pages;
    getrlimit(RLIMIT_AS, &memory);
    const rlimit little{.rlim_cur = pages * static_cast<std::size_t>(sysconf(_SC_PAGESIZE)) + (8 << 20),
                        .rlim_max = memory.rlim_max};
    setrlimit(RLIMIT_AS, &little);
  }
  ~LittleMemory() { setrlimit(RLIMIT_AS, &memory); }
  rlimit memory{};
};

// Its id.
std::string OpenStream(const CloudSocket& events) {
  events.Ask("GET", "/events");
  std::string opened = events.Read();
  while (opened.find("\"stream\":\"") == opened.npos) opened += events.Read();
  return opened.substr(opened.find("\"stream\":\"") + 10, 32);
}

}  // namespace

TEST_CASE("Bad requests are refused, and the server goes on") {
  const std::vector<std::string> bad = {
      "GET /tree/a%2Fb.json HTTP/1.1\r\nHost: x\r\n\r\n",
      "GET /tree/%zz HTTP/1.1\r\nHost: x\r\n\r\n",
      "GET /../../etc/passwd HTTP/1.1\r\nHost: x\r\n\r\n",
      "GET /content/x/..%2f..%2fcloud.db HTTP/1.1\r\nHost: x\r\n\r\n",
      "PUT /tree/a.json HTTP/1.1\r\nHost: x\r\nContent-Length: 100000000\r\n\r\n",
      "POST /accounts/signin HTTP/1.1\r\nHost: x\r\nContent-Length: 5\r\n\r\n{\"a\":",
      "POST /accounts/signin HTTP/1.1\r\nHost: x\r\nContent-Length: 4\r\n\r\n[[[[",
      "GET /tree HTTP/1.1\r\nHost: x\r\nAuthorization: Bearer nobody\r\n\r\n",
  };
  const Siege cloud;
  const CloudSocket halfSent(cloud.port);  // holds up nobody
  halfSent.Send("GET /config HTT");
  for (const std::string& text : bad) {
    const CloudSocket guest(cloud.port);
    guest.Send(text);
    CHECK_MESSAGE(guest.Status() / 100 == 4, text);
  }
  cloud.CheckPlayer();
}

TEST_CASE("No guest can end the cloud or another's stream by names that are no text") {
  const Siege cloud;
  const nlohmann::json guest = cloud.SignUp();
  const CloudSocket hostile(cloud.port, guest["token"]);
  {
    const CloudSocket events(cloud.port), other(cloud.port);
    const std::string stream = "/events/" + OpenStream(events);
    hostile.Ask("POST", stream, "{\"listen\":{\"a\":{\"path\":\"users/\xff\"}}}");
    CHECK(hostile.Status() == 400);
    hostile.Ask("POST", stream, "{\"atEnd\":{\"users/\xff\":1}}");
    CHECK(hostile.Status() == 400);
    for (const char* path : {"/private/%FF.json", "/%C3.json", "/%ED%A0%80.json"}) {
      CAPTURE(path);
      hostile.Ask("PUT", Siege::HomeOf(guest) + path, "1");
      CHECK(hostile.Status() == 400);
    }
    hostile.Ask("PATCH", cloud.home + "/social/g/%FF.json",
                R"({"a":")" + guest["id"].get<std::string>() + R"(","e":1})");
    CHECK(hostile.Status() == 400);
  }
  cloud.CheckPlayer();
}

TEST_CASE("Nobody holds up the cloud by much at once") {
  const Siege cloud;
  const nlohmann::json guest = cloud.SignUp();
  const std::string theirs = Siege::HomeOf(guest) + "/private.json";

  // Large bodies are refused by their heads: with a token, and much smaller ones without.
  std::vector<CloudSocket> strangers;
  for (int i = 0; i < 100; ++i) {
    strangers.emplace_back(cloud.port).Ask("POST", "/accounts/signin", "x", 5 << 20);
    CHECK(strangers.back().Status() == 413);
  }
  const CloudSocket large(cloud.port, guest["token"]);
  large.Ask("PUT", theirs, "\"", 7 << 20);
  CHECK(large.Status() == 413);

  // Nor may a body come in crumbs.
  std::string crumbs;
  for (int i = 0; i < 1000; ++i) crumbs += "1\r\n \r\n";
  strangers[0].Ask("POST", "/accounts/new");
  CHECK(strangers[0].Status() == 200);
  strangers[0].Send("POST /accounts/new HTTP/1.1\r\nHost: x\r\nTransfer-Encoding: chunked\r\n\r\n" + crumbs +
                    "0\r\n\r\n");
  CHECK(strangers[0].Status() == 0);

  // Only so many values; a full record has some ten thousand, and a room's picture up to a megabyte.
  const CloudSocket hostile(cloud.port, guest["token"]);
  for (const auto& [count, status] : {std::pair(15'000, 200), std::pair(50'000, 413)}) {
    hostile.Ask("PUT", theirs, nlohmann::json(std::vector<int>(count, 7)).dump());
    CHECK(hostile.Status() == status);
  }
  const std::string id = guest["id"];
  const std::string photo = SentPhoto(Photo::width, Photo::height, 95);
  CHECK(photo.size() > 1 << 20);
  hostile.Ask("POST", "/images/user/upload_visit_image",
              R"({"userid":"_v2/)" + id + R"(","imagebinary":")" + Vault::ToBase64(photo) + "\"}");
  CHECK(hostile.Status() == 200);

  // Too many listeners, and one that never reads what it asked for.
  const CloudSocket events(cloud.port);
  const std::string stream = "/events/" + OpenStream(events);
  const auto listen = [&](int count) {
    nlohmann::json wishes;
    for (int i = 0; i < count; ++i) wishes["listen"][std::to_string(i)]["path"] = theirs.substr(6, theirs.size() - 11);
    hostile.Ask("POST", stream, wishes.dump());
    return hostile.Status();
  };
  CHECK(listen(50) == 200);
  CHECK(listen(51) == 413);
  nlohmann::json longNames;
  for (int i = 0; i < 50; ++i) longNames["listen"][std::string(98, 'x') + std::to_string(10 + i)]["path"] = "config";
  hostile.Ask("POST", stream, longNames.dump());
  CHECK(hostile.Status() == 413);
  const std::string megabyte = "\"" + std::string(1 << 20, 'x') + "\"";
  cloud.CheckPlayer([&] {
    hostile.Ask("PUT", theirs, megabyte);
    CHECK(hostile.Status() == 200);
  });
}

TEST_CASE("Whoever asks for much, on however many connections, waits for those who ask for little") {
  const Siege cloud;
  const nlohmann::json guest = cloud.SignUp();
  const std::string theirs = Siege::HomeOf(guest) + "/private";
  const CloudSocket writer(cloud.port, guest["token"]);
  writer.Ask("PUT", theirs + ".json", nlohmann::json{{"list", std::vector<int>(20'000, 7)}}.dump());
  CHECK(writer.Status() == 200);
  const auto areMostWaiting = [](const std::vector<CloudSocket>& sockets) {
    return std::ranges::count_if(sockets, &CloudSocket::HasNews) < std::ssize(sockets) / 2;
  };
  const auto askForLittle = [&cloud] {
    cloud.player.Ask("GET", cloud.home + "/private/e.json");
    CHECK(cloud.player.Status() == 200);
  };

  std::vector<CloudSocket> readers;
  for (int i = 0; i < 40; ++i) readers.emplace_back(cloud.port, guest["token"]).Ask("GET", theirs + ".json");
  askForLittle();
  CHECK(areMostWaiting(readers));
  for (const CloudSocket& reader : readers) CHECK(reader.Status() == 200);

  // Each listens differently to the same large node.
  std::vector<CloudSocket> listeners;
  for (int i = 1; i <= 40; ++i) {
    const CloudSocket& events = listeners.emplace_back(cloud.port);
    writer.Ask("POST", "/events/" + OpenStream(events),
               R"({"listen":{"a":{"path":")" + theirs.substr(6) + R"(/list","orderBy":"$key","limitToLast":)" +
                   std::to_string(i) + "}}}");
    CHECK(writer.Status() == 200);
    CHECK(events.Read().find("value") != std::string::npos);
  }
  writer.Ask("PUT", theirs + "/list/9999.json", "8");
  CHECK(writer.Status() == 200);
  askForLittle();
  CHECK(areMostWaiting(listeners));
  for (const CloudSocket& events : listeners) CHECK(events.Read().find(":8}") != std::string::npos);
}

TEST_CASE("To have much put in order takes little more than to read it, and so do names of very many places") {
  const Siege cloud;
  const nlohmann::json guest = cloud.SignUp();
  const CloudSocket hostile(cloud.port, guest["token"]);
  const std::string theirs = Siege::HomeOf(guest) + "/private.json";
  nlohmann::json many;
  for (int i = 10'000; i < 35'000; ++i) many["a name as long as others " + std::to_string(i)] = 1;
  hostile.Ask("PUT", theirs, many.dump());
  CHECK(hostile.Status() == 200);
  const auto workFor = [&](const std::string& order, const char* method = "GET", const std::string& body = {}) {
    const CloudSocket asker(cloud.port, guest["token"]);
    const std::clock_t before = std::clock();
    asker.Ask(method, theirs + order, body);
    CHECK(asker.Status() == (body.empty() ? 200 : 413));
    return std::clock() - before;
  };
  std::string longPath;
  for (int i = 0; i < 3000; ++i) longPath += "a/";
  const std::clock_t usual = workFor("");
  CHECK(workFor("?orderBy=%22$value%22") < 8 * usual);
  CHECK(workFor("?limitToFirst=1&orderBy=%22" + longPath + "%22") < 8 * usual);

  nlohmann::json places;
  for (int i = 0; i < 100'000; ++i) places["p" + std::to_string(i)] = 1;
  const std::string text = places.dump();
  CHECK(workFor("", "PATCH", text) < 2 * workFor("", "PUT", text));
}

TEST_CASE("Whoever listens to a player, and however often, doesn't hold up what the player writes") {
  const Siege cloud;
  const CloudSocket hostile(cloud.port, cloud.SignUp()["token"]);
  nlohmann::json wishes;
  for (int i = 0; i < 50; ++i) wishes["listen"][std::to_string(i)]["path"] = cloud.home.substr(6) + "/public";
  std::vector<CloudSocket> listeners;
  for (int i = 0; i < 200; ++i) {
    hostile.Ask("POST", "/events/" + OpenStream(listeners.emplace_back(cloud.port)), wishes.dump());
    CHECK(hostile.Status() == 200);
  }
  cloud.CheckPlayer([] {}, "/public");
  // Each hears of it, late as it may be.
  for (const CloudSocket& events : listeners) {
    std::string heard;
    for (std::string part = "."; !part.empty() && heard.find("\"e9\":19") == heard.npos;) heard += part = events.Read();
    CHECK(heard.find("\"e9\":19") != heard.npos);
  }
}

TEST_CASE("Who writes to a place again and again doesn't cost its listeners all of it each time") {
  const Siege cloud;
  const CloudSocket hostile(cloud.port, cloud.SignUp()["token"]), events(cloud.port);
  constexpr std::size_t writes = 100, size = 20'000;
  cloud.player.Ask("PUT", cloud.home + "/social/g/large.json", '"' + std::string(size, 'x') + '"');
  CHECK(cloud.player.Status() == 200);
  cloud.player.Ask("POST", "/events/" + OpenStream(events),
                   R"({"listen":{"a":{"path":")" + cloud.home.substr(6) + R"(/social"}}})");
  CHECK(cloud.player.Status() == 200);
  for (std::size_t i = 1; i <= writes; ++i) {
    hostile.Ask("PUT", cloud.home + "/social/a.json", std::to_string(i));
    CHECK(hostile.Status() == 200);
  }
  std::string heard;
  for (std::string part = "."; !part.empty() && heard.find("\"a\":100,") == heard.npos;) heard += part = events.Read();
  CHECK(heard.find("\"a\":100,") != heard.npos);
  CHECK(heard.size() < writes * size / 4);
}

TEST_CASE("What was written bit by bit isn't removed at once") {
  const Siege cloud;
  const nlohmann::json guest = cloud.SignUp();
  const CloudSocket hostile(cloud.port, guest["token"]);
  const std::string theirs = Siege::HomeOf(guest) + "/private",
                    many = nlohmann::json(std::vector<int>(25'000, 7)).dump();
  const auto ask = [&hostile](const char* method, const std::string& path, const std::string& body = {}) {
    hostile.Ask(method, path + ".json", body);
    return hostile.Status();
  };
  for (const char* part : {"/a", "/b", "/c", "/d", "/e"}) CHECK(ask("PUT", theirs + part, many) == 200);
  CHECK(ask("DELETE", theirs) == 413);
  CHECK(ask("PUT", theirs, "1") == 413);
  CHECK(ask("DELETE", theirs + "/a") == 200);
  CHECK(ask("DELETE", theirs + "/b") == 200);
  CHECK(ask("DELETE", theirs) == 200);

  // Long texts take as long as very many short ones.
  const std::string text = '"' + std::string(1'900'000, 'x') + '"';
  for (int i = 0; i < 60; ++i) CHECK(ask("PUT", theirs + "/long/" + std::to_string(i) + "x", text) == 200);
  CHECK(ask("DELETE", theirs + "/long") == 413);
  for (int i = 0; i < 20; ++i) CHECK(ask("DELETE", theirs + "/long/" + std::to_string(i) + "x") == 200);
  CHECK(ask("DELETE", theirs + "/long") == 200);
}

TEST_CASE("Who fetches none of the answers fills no memory") {
  const Siege cloud;
  const nlohmann::json guest = cloud.SignUp();
  const CloudSocket hostile(cloud.port, guest["token"]);
  const std::string theirs = Siege::HomeOf(guest) + "/private";
  hostile.Ask("PUT", theirs + ".json", "\"" + std::string(1'900'000, 'x') + "\"");
  CHECK(hostile.Status() == 200);

  const auto megabytes = [] {
    std::size_t all = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> all >> resident;
    return resident * static_cast<std::size_t>(sysconf(_SC_PAGESIZE)) >> 20;
  };
  const std::size_t before = megabytes();
  std::vector<CloudSocket> readers;
  for (int i = 0; i < 100; ++i) {
    readers.emplace_back(cloud.port, guest["token"]).Ask("GET", theirs + ".json");
    const std::string stream = OpenStream(readers.emplace_back(cloud.port));
    hostile.Ask("POST", "/events/" + stream, R"({"listen":{"a":{"path":")" + theirs.substr(6) + "\"}}}");
    CHECK(hostile.Status() == 200);
  }
  cloud.CheckPlayer();
  CHECK(megabytes() < before + 250);
}

TEST_CASE("When all is full, who holds most gives way, not who comes next") {
  const SmallSiege cloud;
  std::vector<CloudSocket> crowd;
  for (int i = 0; i < 500; ++i) crowd.emplace_back(cloud.port, "", "127.0.0.2").Send("GET /con");
  cloud.CheckPlayer();
  const CloudSocket late(cloud.port);
  late.Ask("GET", "/config");
  CHECK(late.Status() == 200);
  CHECK(crowd.front().HasNews());  // its end
  crowd.clear();

  // And so are bodies that never end.
  const nlohmann::json guest = cloud.SignUp();
  for (int i = 0; i < 95; ++i) {
    const std::string part(i < 10 ? 1'950'000 : 1'600'000, 'x');
    crowd.emplace_back(cloud.port, guest["token"]).Ask("PUT", Siege::HomeOf(guest) + ".json", part, 2'000'000);
  }
  cloud.CheckPlayer();
  const auto countEnded = [&crowd] { return std::ranges::count_if(crowd, &CloudSocket::HasNews); };
  for (int i = 0; i < 1000 && !countEnded(); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(10));
  const auto ended = countEnded();
  CHECK(ended > 0);
  CHECK(ended < 30);
}

TEST_CASE("A crowd that waits for dear answers shuts out nobody, and nothing is read for those who have gone") {
  const SmallSiege cloud;
  const nlohmann::json guest = cloud.SignUp();
  const std::string theirs = Siege::HomeOf(guest) + "/private.json";
  const auto connect = [&] { return CloudSocket(cloud.port, guest["token"], "127.0.0.2"); };
  {
    const CloudSocket writer = connect();
    writer.Ask("PUT", theirs, nlohmann::json(std::vector<int>(20'000, 7)).dump());
    CHECK(writer.Status() == 200);
  }
  const auto workForOne = [&] {
    const std::clock_t before = std::clock();
    const CloudSocket reader = connect();
    reader.Ask("GET", theirs);
    CHECK(reader.Status() == 200);
    return std::clock() - before;
  };
  const auto countFiles = [] { return std::distance(std::filesystem::directory_iterator("/proc/self/fd"), {}); };
  const std::clock_t usual = workForOne();
  const std::ptrdiff_t before = countFiles();

  std::vector<CloudSocket> crowd;
  for (int i = 0; i < 600; ++i) crowd.push_back(connect()), crowd.back().Ask("GET", theirs);
  const CloudSocket late(cloud.port);
  late.Ask("GET", "/config");
  CHECK(late.Status() == 200);
  CHECK(countFiles() - before - std::ssize(crowd) < 300);  // on the cloud's side

  crowd.clear();
  CHECK(workForOne() < 20 * usual);  // though it comes after the 200 that waited
}

TEST_CASE("However many fetch a package at the same time, each gets all of it") {
  const Siege cloud;
  const std::size_t size = Files::Read(Files::Built() + "/bundles/decor_3").value().size();
  std::vector<CloudSocket> players;
  for (std::size_t bytes = 0; bytes < 2 * Limits::held; bytes += size)
    players.emplace_back(cloud.port).Ask("GET", "/content/x/decor_3");
  for (const CloudSocket& player : players) {
    std::size_t got = 0;
    for (std::size_t part = 1; part && got < size; got += part) part = player.Read().size();
    CHECK(got >= size);
  }
}

TEST_CASE("No address fills the cloud's disk, nor do many") {
  constexpr std::int64_t all = 80'000'000, portion = 100'000;
  Growth growth;
  std::int64_t left = all;
  const auto fill = [&](const std::string& address, std::int64_t now) {
    try {
      for (;; left -= portion) growth.Add(address, portion, left, now);
    } catch (const Refusal& refusal) {
      CHECK(refusal.status == 503);
    }
  };
  fill("1.1.1.1", 0);
  CHECK(left > all * 9 / 10);
  CHECK_THROWS_AS(growth.Add("1.1.1.1", portion, left, 1000), Refusal);
  growth.Add("2.2.2.2", portion, left, 1000);   // others go on,
  growth.Add("1.1.1.1", -portion, left, 1000);  // and so does who makes room
  growth.Add("1.1.1.1", portion / 2, left, 1000);
  for (int i = 0; i < 30; ++i) fill(std::to_string(i), 1000);
  CHECK(left > 0);
  const std::int64_t before = left;
  fill("1.1.1.1", 3'600'000);
  CHECK(left < before);
}

TEST_CASE("A password that can't be checked for want of memory is neither right nor wrong") {
  const Siege cloud;
  const CloudSocket guest(cloud.port);
  const auto ask = [&guest](const char* email) {
    guest.Ask("POST", "/accounts/email", R"({"email":")" + std::string(email) + R"(","password":"open sesame"})");
    return guest.Status();
  };
  CHECK(ask("ann@x.de") == 200);
  {
    const LittleMemory memory;
    for (int i = 0; i < 5; ++i) CHECK(ask("ann@x.de") == 503);
    CHECK(ask("new@x.de") == 503);
  }
  CHECK(ask("ann@x.de") == 200);
}

TEST_CASE("Who guesses passwords holds up nobody") {
  const Siege cloud;
  std::vector<CloudSocket> guessers;
  for (int i = 0; i < 8; ++i) guessers.emplace_back(cloud.port);
  const auto guess = [](const CloudSocket& guesser) {
    guesser.Ask("POST", "/accounts/email", R"({"email":"ann@x.de","password":"open sesame"})");
  };
  guess(guessers[0]);
  CHECK(guessers[0].Status() == 200);
  for (const CloudSocket& guesser : guessers)
    guesser.Ask("POST", "/accounts/email", R"({"email":"ann@x.de","password":"wrong word"})");
  cloud.CheckPlayer();
  // Of many at once only as many are answered as one after the other.
  std::map<int, int> answers;
  for (const CloudSocket& guesser : guessers) ++answers[guesser.Status()];
  CHECK(answers == std::map<int, int>{{401, 4}, {429, 4}});
  guess(guessers[0]);
  CHECK(guessers[0].Status() == 429);
}

TEST_CASE("Who comes through a proxy is whom that names itself, and needs a password") {
  const CloudFixture cloud;
  const auto signIn = [&cloud](const std::string& lines, const std::string& body) {
    const CloudSocket proxy(cloud.port);
    proxy.Send("POST /accounts/signin HTTP/1.1\r\nHost: x\r\n" + lines +
               "Content-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body);
    return proxy.Status();
  };
  const auto from = [](const std::string& address) { return "X-Forwarded-For: " + address + "\r\n"; };
  const std::string name = R"({"provider":"google","account":"Ann")", right = name + R"(,"password":"open sesame"})",
                    wrong = name + R"(,"password":"a wrong one"})";
  CHECK(signIn(from("10.0.0.1"), name + "}") == 400);
  CHECK(signIn(from("10.0.0.1"), right) == 200);
  CHECK(signIn("", name + "}") == 200);  // on the machine itself

  // All that a stranger makes up stands before it.
  for (const int status : {401, 401, 401, 401, 429}) CHECK(signIn(from("10.0.0.9"), wrong) == status);
  CHECK(signIn(from("10.0.0.1, 10.0.0.9"), right) == 429);
  CHECK(signIn(from("10.0.0.1") + from("10.0.0.9"), right) == 429);
  CHECK(signIn(from("10.0.0.9") + from("10.0.0.1"), right) == 200);
  CHECK(signIn(from("::ffff:10.0.0.9"), right) == 429);
  // A home with IPv6 has very many addresses.
  for (const int status : {401, 401, 401, 401, 429})
    CHECK(signIn(from("2001:db8:1:2::" + std::to_string(status)), wrong) == status);
  CHECK(signIn(from("2001:db8:1:2:3:4:5:6"), right) == 429);
  CHECK(signIn(from("2001:db8:1:3::1"), right) == 200);
}

TEST_CASE("A proxy passes events on at once, and a browser reads its address") {
  const CloudFixture cloud;
  const auto answerTo = [&cloud](const std::string& path, const std::string& lines) {
    const CloudSocket proxy(cloud.port);
    proxy.Send("GET " + path + " HTTP/1.1\r\nHost: play.example.org\r\n" + lines + "\r\n");
    return proxy.Read();
  };
  CHECK(answerTo("/events", "").find("\r\nX-Accel-Buffering: no\r\n") != std::string::npos);
  for (const auto& [lines, address] :
       {std::pair("", "=http://play.example.org "), {"X-Forwarded-Proto: https\r\n", "=https://play.example.org "}})
    CHECK(answerTo("/", lines).find(address) != std::string::npos);
}
