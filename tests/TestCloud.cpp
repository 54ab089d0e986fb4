/*
 * Asks a whole cloud in this process, without a network, and checks its tree, files, accounts,
 * links and functions. CloudDesk keeps the data folder, a clock that the tests set forward, and an
 * entry with token and secret for each player who joined. Ask sends a request in a player's name,
 * or in nobody's if the name is empty, and gives back the answer's JSON, or the status as a number
 * when it is refused. Settings such as asksPasswords are followed by Open, which starts the cloud
 * anew on the same folder.
 */
#include <fstream>
#include <iostream>
#include <sstream>

#include "CloudDesk.h"
#include "DiskWatch.h"
#include "cloud/NewPassword.h"
#include "cloud/SecretProof.h"
#include "cloud/Store.h"

TEST_CASE("The tree gives back what was written, also after a new start") {
  CloudDesk desk;
  const std::string home = "/tree/users/" + desk.Join("mira");
  struct Case {
    const char* write;
    const char* read;
  };
  const std::vector<Case> cases = {
      {R"({"a":9007199254740993,"b":[1,[],{},null,"ü"],"c":{}})",
       R"({"a":9007199254740993,"b":[1,[],{},null,"ü"],"c":{}})"},
      {R"({"0":"x","1":"y"})", R"(["x","y"])"},
      {R"({"1":"y","2":"z"})", R"({"1":"y","2":"z"})"},
      {R"({"a":{"b":null}})", "null"},
      {R"({"t":{".sv":"timestamp"}})", R"({"t":1700000000000})"},
  };
  for (const Case& each : cases) {
    CAPTURE(each.write);
    desk.Ask("mira", "PUT", home + "/private.json", each.write);
    desk.Open();
    // The doubled slash and the slash before .json name the same node as the path written to.
    CHECK(desk.Ask("mira", "GET", home + "//private/.json") == nlohmann::json::parse(each.read));
  }
  desk.Ask("mira", "PUT", home + ".json", R"({"a":1})");
  // Keys with slashes reach below the node. The old value 1 gives way to an object, in which the
  // entries of all three keys stand side by side.
  desk.Ask("mira", "PATCH", home + ".json", R"({"a/b":2,"a/c/d":3,"a":{"e":4}})");
  CHECK(desk.Ask("mira", "GET", home + ".json").dump() == R"({"a":{"b":2,"c":{"d":3},"e":4}})");
}

TEST_CASE("Queries choose children in order") {
  CloudDesk desk;
  const std::string home = "/tree/users/" + desk.Join("mira") + ".json";
  desk.Ask("mira", "PUT", home, R"({"a":{"p":3},"b":{"p":1},"c":{"q":0},"d":{"p":2}})");
  const std::vector<std::pair<const char*, const char*>> cases = {
      {"orderBy=\"p\"", "b d a c"},
      {"orderBy=\"p\"&limitToLast=2", "a c"},
      {"orderBy=\"p\"&startAt=2&limitToFirst=1", "d"},
      {"orderBy=\"p\"&endAt=2", "b d"},
      {"orderBy=\"p\"&equalTo=3", "a"},
      {"orderBy=\"$key\"&startAt=\"b\"&endAt=\"c\"", "b c"},
  };
  for (const auto& [query, keys] : cases) {
    Request request("GET", home + "?" + query);
    request.token = desk.players["mira"]["token"];
    std::string found;
    // Parsed as ordered_json, since plain json sorts the keys and would hide the order chosen by
    // the cloud.
    const auto chosen = nlohmann::ordered_json::parse(desk.cloud->Respond(request).body);
    for (const auto& [key, value] : chosen.items()) found += (found.empty() ? "" : " ") + key;
    CHECK_MESSAGE(found == keys, query);
  }
}

TEST_CASE("A player's files are nobody else's") {
  CloudDesk desk;
  const std::string file = "/files/playerdata/" + desk.Join("theo") + "/backup/0.json";
  desk.Join("mira");
  CHECK(desk.Ask("theo", "PUT", file, "5").is_object());
  CHECK(desk.Ask("theo", "GET", file) == 5);
  CHECK(desk.Ask("mira", "GET", file) == 403);
  CHECK(desk.Ask("mira", "PUT", file, "6") == 403);
  // A function that doesn't exist is told apart from one that is forbidden.
  CHECK(desk.Ask("theo", "POST", "/functions/NoSuchThing") == 404);
}

TEST_CASE("Tokens end and are renewed; an account of a provider belongs to one player") {
  CloudDesk desk;
  desk.Join("mira");
  const std::string path = "/tree/config/session_config.json";
  CHECK(desk.Ask("mira", "GET", path).is_object());
  // An hour and a second, in milliseconds. The token has ended by then, while the secret still
  // gets a new one.
  desk.now += 3'601'000;
  CHECK(desk.Ask("mira", "GET", path) == 401);
  const std::string secret = desk.players["mira"]["secret"];
  desk.players["mira"] = desk.Ask("", "POST", "/accounts/renew", R"({"secret":")" + secret + "\"}");
  CHECK(desk.Ask("mira", "GET", path).is_object());

  // Old ones don't pile up.
  const auto countTokens = [&desk] {
    std::string error;
    int count = 0;
    // Looks into the database itself, beside the running cloud, as no request tells how many
    // tokens are kept.
    Store::Open(desk.place, error)->ForNode("token", 1000, [&count](std::string_view, std::string_view) { ++count; });
    return count;
  };
  const int before = countTokens();
  // The answer to the renewal took the place of the whole entry above, so the secret is put back
  // for Renew.
  desk.players["mira"]["secret"] = secret;
  for (int i = 0; i < 20; ++i) desk.Renew("mira");
  CHECK(countTokens() <= before + 3);
  CHECK(desk.Ask("mira", "GET", path).is_object());

  const std::string account = R"({"provider":"apple","account":"M"})";
  CHECK(desk.Ask("mira", "POST", "/accounts/link", account)["providers"].size() == 1);
  desk.Join("theo");
  // The account is mira's already. Linking it again is refused, and signing in with it leads to
  // her and not to a new player.
  CHECK(desk.Ask("theo", "POST", "/accounts/link", account) == 409);
  CHECK(desk.Ask("", "POST", "/accounts/signin", account)["id"] == desk.players["mira"]["id"]);

  // Nor do secrets. The ten stay that were used last, and none goes for one that has ended.
  std::vector<nlohmann::json> devices;
  for (int i = 0; i < 12; ++i) {
    devices.push_back(desk.Ask("", "POST", "/accounts/signin", account));
    if (i % 4 == 3) desk.Ask("", "POST", "/accounts/signout", devices.back().dump());
    // Using mira's first secret in each round keeps it among those used last, so it isn't pushed
    // out by the new ones.
    desk.Renew("mira");
  }
  std::string known;
  for (const nlohmann::json& device : devices)
    known += desk.Ask("", "POST", "/accounts/renew", device.dump()) == 401 ? '-' : '+';
  // Besides these devices, mira's first secret and the one from the sign-in above take up places.
  // Devices 3, 7 and 11 signed out, which frees theirs. Device 10 would be the eleventh and pushes
  // out the earlier sign-in; device 11 then pushes out device 0, before it leaves itself. So 0, 3,
  // 7 and 11 are unknown.
  CHECK(known == "-++-+++-+++-");
  desk.Ask("", "POST", "/accounts/signout", R"({"secret":")" + secret + "\"}");
  CHECK(desk.Ask("", "POST", "/accounts/renew", R"({"secret":")" + secret + "\"}") == 401);
  // The hour of this token isn't over, but its secret was signed out. Theo's is untouched.
  CHECK(desk.Ask("mira", "GET", path) == 401);  // a token ends with its secret
  CHECK(desk.Ask("theo", "GET", path).is_object());
}

TEST_CASE("An e-mail address is one account, however it's written") {
  CloudDesk desk;
  const auto signIn = [&](const std::string& email, const std::string& password) {
    return desk.Ask("", "POST", "/accounts/email", R"({"email":")" + email + R"(","password":")" + password + "\"}");
  };
  const nlohmann::json ann = signIn("Ann@x.de", "open sesame");
  CHECK(signIn("ann@X.de", "open sesame")["id"] == ann["id"]);
  CHECK(signIn("ben@x.de", "open sesame")["id"] != ann["id"]);
  // A password that is too short is refused as such before it is compared, hence 400 and not 401.
  CHECK(signIn("ann@x.de", "short") == 400);
  // Who guesses waits longer each time, but soon may try again.
  for (const int status : {401, 401, 401, 401, 429}) CHECK(signIn("ann@x.de", "wrong word") == status);
  desk.now += 2000;
  for (const int status : {401, 429}) CHECK(signIn("ann@x.de", "wrong word") == status);
  desk.now += 2000;
  CHECK(signIn("ann@x.de", "open sesame") == 429);
  desk.now += 2000;
  CHECK(signIn("ann@x.de", "open sesame")["id"] == ann["id"]);
}

TEST_CASE("Who guesses one account's password keeps nobody beside them from another") {
  CloudDesk desk;
  const auto signIn = [&](const std::string& name, const std::string& password) {
    const nlohmann::json answer = desk.Ask("", "POST", "/accounts/email",
                                           nlohmann::json{{"email", name + "@x.de"}, {"password", password}}.dump());
    // Turns every answer into a status, so that successes and refusals can be compared alike.
    return answer.is_object() ? 200 : answer.get<int>();
  };
  for (int i = 0; i < 30; ++i) CHECK(signIn("pupil" + std::to_string(i), "open sesame") == 200);
  for (const int status : {401, 401, 401, 401, 429, 429}) CHECK(signIn("pupil0", "wrong word") == status);
  // The wait belongs to pupil0's account. All requests here come from the same sender, who must
  // not be shut out as a whole.
  CHECK(signIn("pupil1", "open sesame") == 200);
  // Many accounts by turns have to wait, too, but only for moments.
  for (int i = 1; i < 30; ++i) signIn("pupil" + std::to_string(i), "wrong word");
  // One wrong try on each of 29 accounts stays below the limit of every single one, but together
  // they make accounts new to the cloud wait. Ten seconds later that is over.
  CHECK(signIn("somebody new", "open sesame") == 429);
  CHECK(signIn("pupil1", "open sesame") == 200);  // who was here before needn't
  desk.now += 10'000;
  CHECK(signIn("somebody new", "open sesame") == 200);
}

TEST_CASE("Who guesses a password gets no more tries by other providers, known or made up") {
  CloudDesk desk;
  desk.asksPasswords = true;
  desk.Open();
  const auto signIn = [&](const std::string& provider, const char* password) {
    const nlohmann::json way{{"provider", provider}, {"account", "Ann"}, {"password", password}};
    const nlohmann::json answer = desk.Ask("", "POST", "/accounts/signin", way.dump());
    return answer.is_object() ? 200 : answer.get<int>();
  };
  CHECK(signIn("facebook", "open sesame") == 200);
  for (const int status : {401, 401, 401, 401, 429, 429})
    CHECK(signIn("made up " + std::to_string(desk.now++), "a wrong one") == status);
  CHECK(signIn("apple", "open sesame") == 429);
}

TEST_CASE("In the cloud of a single game nobody else signs in, while browsers need no key") {
  const Folder folder;
  std::string error;
  const auto cloud = Cloud::Open({.data = folder.path, .key = "sesame"}, error);
  const auto ask = [&cloud](const char* method, const char* address) {
    return cloud->Respond(Request(method, address)).status;
  };
  CHECK(ask("POST", "/accounts/new?key=sesame") == 200);
  // A key that is absent, empty or wrong is refused alike, on each way to an account. The short
  // link below is opened by a browser, which has no key to send.
  for (const char* address : {"/accounts/new", "/accounts/new?key=", "/accounts/signin?key=x", "/accounts/email"})
    CHECK(ask("POST", address) == 403);
  CHECK(ask("GET", "/l/?link=x") == 200);
}

TEST_CASE("A power cut takes nothing that a game's own cloud has answered, nor from others what a log-out waits for") {
  for (const std::string key : {"", "sesame"}) {
    CAPTURE(key);
    const Folder folder;
    std::string error;
    const auto cloud = Cloud::Open({.data = folder.path, .key = key}, error);
    const auto waitsForDisk = [&](const std::string& address, const std::string& token) {
      // Counts how often the write-ahead log of the database was brought to the disk, before and
      // after the request. A rise means that the answer waited for it.
      const int before = DiskWatch::Syncs(folder.path + "/cloud.db-wal");
      Request request("POST", address);
      request.token = token;
      CHECK(cloud->Respond(request).status == 200);
      return DiskWatch::Syncs(folder.path + "/cloud.db-wal") > before;
    };
    const std::string token =
        nlohmann::json::parse(cloud->Respond(Request("POST", "/accounts/new?key=" + key)).body)["token"];
    // With a key, the new account is on the disk before it is answered; without one, the answer
    // doesn't wait. SyncRecord turns this round: without a key it has to bring everything to the
    // disk itself, and with one there is nothing left to bring.
    CHECK(waitsForDisk("/accounts/new?key=" + key, "") == !key.empty());
    CHECK(waitsForDisk("/functions/SyncRecord", token) == key.empty());  // the others are there already
  }
}

TEST_CASE("A short link leads to its own cloud, with its parameters") {
  CloudDesk desk;
  for (const auto& [link, place] :
       {std::pair("http://elsewhere.example/sign-in?link=%253Fa%253Db%26c=d", "/l/?link=%3Fa%3Db&c=d"),
        std::pair("http://elsewhere.example/", "/l/")}) {
    // The link is sent as a form value and decoded once: %253F becomes %3F and %26 becomes &. What
    // remains escaped has to stay so in the new address. The host named in the link is dropped.
    const std::string made =
        desk.Ask("", "POST", "/v1/shortLinks", std::string("longDynamicLink=") + link)["shortLink"];
    CHECK(desk.cloud->Respond(Request("GET", made)).location == place);
  }
}

TEST_CASE("An account from before there were passwords gets its first one on the cloud's own machine") {
  CloudDesk desk;
  const auto signIn = [&](const char* sender, const char* password) {
    desk.sender = sender;
    const nlohmann::json way{{"provider", "google.com"}, {"account", "Theo"}, {"password", password}};
    const nlohmann::json answer = desk.Ask("", "POST", "/accounts/signin", way.dump());
    return answer.is_object() ? answer["id"] : answer;
  };
  // Signs in without a password while none is asked for, which leaves an account that has none.
  const nlohmann::json theo = signIn("127.0.0.1", "");
  desk.asksPasswords = true;
  desk.Open();
  // While the account has no password, a sender elsewhere can't choose one and gets 403. The first
  // one given on the machine itself is kept, and from then on it counts from everywhere: a wrong
  // one is an ordinary 401.
  CHECK(signIn("10.0.0.7", "a stranger's") == 403);
  CHECK(signIn("127.0.0.1", "Theo's own") == theo);
  CHECK(signIn("10.0.0.7", "a stranger's") == 401);
  CHECK(signIn("10.0.0.7", "Theo's own") == theo);
}

TEST_CASE("Who has forgotten a password gets a new one from whoever runs the cloud, while it runs") {
  CloudDesk desk;
  desk.asksPasswords = true;
  desk.Open();
  const auto signIn = [&](const char* provider, const char* password) {
    const nlohmann::json way{{"provider", provider}, {"account", "Ann"}, {"password", password}};
    const nlohmann::json answer = desk.Ask("", "POST", "/accounts/signin", way.dump());
    return answer.is_object() ? answer["id"] : answer;
  };
  const auto replace = [&](const char* name, const std::string& typed) {
    std::istringstream terminal(typed);
    // The question reads from std::cin, so its buffer is exchanged for the typed text. It has to
    // be put back before returning, because the text's stream ends with this function.
    std::streambuf* const before = std::cin.rdbuf(terminal.rdbuf());
    const int result = NewPassword::Ask(desk.place, name);
    std::cin.rdbuf(before);
    return result;
  };
  const nlohmann::json ann = signIn("facebook", "forgotten");
  CHECK(signIn("apple", "forgotten") == ann);
  // Two entries that differ, a password that is too short and a name without an account all give 1
  // and leave the old password in force, as the sign-in by "google" shows.
  CHECK(replace("Ann", "open sesame\nopen sesamy\n") == 1);
  CHECK(replace("Ann", "short\nshort\n") == 1);
  CHECK(replace("Ben", "open sesame\nopen sesame\n") == 1);
  CHECK(signIn("google", "forgotten") == ann);
  CHECK(replace("Ann", "open sesame\nopen sesame\n") == 0);
  // The three providers lead to one account, so a single new password serves them all, and the
  // cloud takes it without being opened again.
  for (const char* provider : {"facebook", "apple", "google"}) CHECK(signIn(provider, "open sesame") == ann);
  CHECK(signIn("apple", "forgotten") == 401);
}

TEST_CASE("What can't be read is told as a fault, not as nothing, and no cloud starts on it") {
  CloudDesk desk;
  const std::string home = "/tree/users/" + desk.Join("mira") + ".json";
  nlohmann::json record;
  // Enough text to fill many pages, so that the middle of the file lies among the record's data.
  for (int i = 0; i < 3000; ++i) record[std::to_string(i)]["text"] = std::string(50, 'x');
  desk.Ask("mira", "PUT", home, record.dump());
  desk.Open();
  std::string error;
  {
    const auto other = Store::Open(desk.place, error);
    const std::string path = desk.folder.path + "/cloud.db";
    constexpr std::size_t page = 4096;  // one is overwritten, as by a failing disk
    std::fstream file(path, std::ios::in | std::ios::out | std::ios::binary);
    // Dividing and multiplying by the page size rounds down to a page's beginning: a file of 101
    // pages is written at page 50, counted from 0. So exactly one page is spoilt.
    file.seekp(static_cast<std::streamoff>(std::filesystem::file_size(path) / 2 / page * page));
    file << std::string(page, '\x5a') << std::flush;
    other->Set("a", "b");  // what was read before is read anew
    CHECK(desk.Ask("mira", "GET", home).dump().substr(0, 10) == "500");
  }
  // The running cloud lets go of the database first, so the next Open has to read the damaged file
  // itself.
  desk.cloud.reset();
  CHECK_FALSE(Cloud::Open({.data = desk.place}, error));
  CHECK(error.ends_with("malformed"));
}

TEST_CASE("A cloud proves that it knows a secret, at the address where it was asked, without being told it") {
  CloudDesk desk;
  desk.Join("mira");
  const std::string hash = SecretProof::HashOf(desk.players["mira"]["secret"]);
  const auto proofs = [&](const std::string& beginning) {
    // The second beginning belongs to no secret here. It must bring no proof and no fault, so the
    // answer holds one proof only.
    const nlohmann::json question{{"word", "tea"}, {"secrets", {beginning, std::string(16, '0')}}};
    return desk.Ask("", "POST", "/accounts/known", question.dump());
  };
  // The braces around a single value make a JSON list of one.
  CHECK(proofs(SecretProof::BeginningOf(hash))["proofs"] == nlohmann::json{SecretProof::Of("tea", "", hash)});
  CHECK(proofs(hash.substr(0, 2)) == 400);  // nobody looks through all of them
  // The address goes into the proof, so one made for a certain address doesn't fit another.
  CHECK(SecretProof::Of("tea", "", hash) != SecretProof::Of("tea", "192.168.1.5:8080", hash));
}

TEST_CASE("An invitation makes two players friends, who hear of each other") {
  CloudDesk desk;
  const std::string mira = desk.Join("mira"), theo = desk.Join("theo");
  desk.Ask("mira", "PUT", "/tree/users/" + mira + ".json",
           R"({"public":{"a":"Mira","b":49,"o":"animal1_face"},"private":{"ap":2,"d":"1.0.0"}})");
  // Theo's name is an object instead of text, which must not keep the two from becoming friends.
  desk.Ask("theo", "PUT", "/tree/users/" + theo + ".json", R"({"public":{"a":{"odd":1}}})");
  const std::string invited = R"({"my_name":"Theo","my_facebook_id":"","my_level":3,"inviteId":")";
  // The invitation is opened twice, a second apart. The times checked below are still those of the
  // first opening, so the second one doesn't write the entries anew.
  for (int i = 0; i < 2; ++i, desk.now += 1000)
    CHECK(desk.Ask("theo", "POST", "/functions/UpdateFriends", invited + mira + "\"}")["success"] == true);
  const auto box = [&](const std::string& who, const std::string& id) {
    return desk.Ask(who, "GET", "/tree/users/" + id + "/social.json");
  };
  CHECK(
      box("theo", theo)["e"][mira].dump() ==
      R"({"a":"Mira","d":1700000000000,"f":"49","g":"","h":1700000000000,"i":"2","j":"1.0.0","m":true,"n":"animal1_face"})");
  CHECK(box("mira", mira)["e"][theo]["l"] == true);
  CHECK(box("mira", mira)["e"][theo]["f"] == "3");
  CHECK(box("mira", mira)["f"] == 1'700'000'000'000);
  // Whoever has lost the other gets them back when the invitation is opened again.
  for (const auto& [loser, other] : {std::pair(mira, theo), std::pair(theo, mira)}) {
    const std::string who = loser == mira ? "mira" : "theo", kept = other == mira ? "mira" : "theo";
    const nlohmann::json before = box(kept, other)["e"];
    desk.Ask(who, "DELETE", "/tree/users/" + loser + "/social/e/" + other + ".json");
    desk.Ask("theo", "POST", "/functions/UpdateFriends", invited + mira + "\"}");
    CHECK(box(who, loser)["e"].contains(other));
    CHECK(box(kept, other)["e"] == before);
  }
  // Nobody can invite themselves, and an id that is unknown, holds a slash or is empty is refused
  // as well.
  for (const std::string& nobody : {theo, std::string("another"), std::string("a/b"), std::string()})
    CHECK(desk.Ask("theo", "POST", "/functions/UpdateFriends", invited + nobody + "\"}") >= 400);

  desk.Ask("theo", "PUT", "/tree/users/" + theo + "/social/e/" + mira + "/k.json", "true");
  const nlohmann::json news = desk.Ask("theo", "POST", "/functions/GetAndUpdateFriendsData", "[\"" + mira + "\"]");
  // The k that theo's entry was given comes back along with mira's data.
  CHECK(news["data"][mira].dump() == R"({"a":"Mira","f":"49","g":"","i":"2","j":"1.0.0","k":true,"n":"animal1_face"})");
}
