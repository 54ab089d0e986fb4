/*
 * Lets two players visit one cloud for two simulated years and checks that what it stores stops
 * growing. The desk's clock is moved by hand: a visit signs in, claims, races, submits a design,
 * votes and chats, and some of what succeeds is counted. After a year the cloud is shut, its store
 * is read and summed by kind, and the cloud is opened again on the same data. The sums of the
 * second year are then held against those of the first.
 */
#include <map>

#include "CloudDesk.h"
#include "SentPhoto.h"
#include "cloud/Store.h"
#include "cloud/TreePath.h"
#include "engine/Vault.h"

namespace {

constexpr std::int64_t minute = 60'000, day = 24 * 60 * minute;

// A cloud that two players visit for years, each time for whatever leaves something there.
struct Years : CloudDesk {
  Years() {
    now = 1'809'216'000'000;  // the second of May 2027
    Open();
    for (const std::string who : {"ann", "bob"}) {
      SignIn(who);
      const std::string home = "users/" + Id(who);
      Write(who, home, {{"public", {{"a", who}, {"b", 30}}}, {"private", {{"ap", 0}}}});
      Call(who, "CreateTeam",
           {{"teamName", who}, {"description", ""}, {"badge", "b"}, {"country", "GB"}, {"open", true}});
    }
  }
  void Open() {
    // The former cloud is given up before another opens the same place. The new one asks this desk
    // for the time, so a later change of now reaches it at once.
    cloud.reset();
    std::string error;
    cloud = Cloud::Open({.data = place,
                         .content = Files::Built() + "/bundles",
                         .seeds = Files::Assets() + "/cloud/seeds.json",
                         .now = [this] { return now; }},
                        error);
    REQUIRE(cloud);
  }

  std::string Id(const std::string& who) { return players[who]["id"]; }
  void SignIn(const std::string& who) {
    players[who] = Ask("", "POST", "/accounts/signin", R"({"provider":"google","account":")" + who + "\"}");
  }
  nlohmann::json Read(const std::string& who, const std::string& path) {
    return Ask(who, "GET", "/tree/" + path + ".json");
  }
  void Write(const std::string& who, const std::string& path, const nlohmann::json& value) {
    Ask(who, "PUT", "/tree/" + path + ".json", value.dump());
  }
  nlohmann::json Call(const std::string& who, const std::string& function, const nlohmann::json& arguments) {
    return Ask(who, "POST", "/functions/" + function, arguments.dump());
  }
  void Claim(const std::string& who, const std::string& mark) {
    claimed += Call(who, "Claim", {{"id", Vault::RandomId()}, {"mark", mark}}).is_object();
  }

  void Visit(const std::string& who) {
    now += minute;
    sender = "10.0.0." + std::to_string(who[0]);
    SignIn(who);
    const std::string id = Id(who);
    Write(who, "users/" + id + "/public/b", ++levels);
    Call(who, "TrackLevelReached", {{"level", levels}});
    const nlohmann::json mails = Read(who, "users/" + id + "/social/g");
    for (const auto& [mail, letter] : mails.items()) Claim(who, "users/" + id + "/social/g/" + mail);
    Race(who);
    Design(who);
    Talk(who);
  }
  void Race(const std::string& who) {
    const nlohmann::json races = Read(who, "tournament/settings"), months = Read(who, "tournament/leaderboard");
    for (const auto& [race, setting] : races.items()) {
      const std::string entry = "tournament/" + race + "/players/" + Id(who);
      if (setting["endDate"] < now) {
        if (Read(who, entry + "/rank") > 0) Claim(who, entry + "/hasClaimed");
      } else {
        Write(who, entry + "/progress", 20);
        Call(who, "JoinTournamentV3", {{"tournament", race}, {"playerName", who}});
      }
    }
    for (const auto& [month, setting] : months.items())
      Claim(who, "tournament/leaderboard/claimedPlayers/" + month + "/" + Id(who));
  }
  void Design(const std::string& who) {
    const nlohmann::json contests = Read(who, "freeDecor/votingGP/settings");
    for (const auto& [contest, setting] : contests.items()) {
      const nlohmann::json design{{"imagebinary", photo}, {"userid", Id(who)}, {"votingid", contest}};
      designs += Ask(who, "POST", "/images/user/submit_voting", design.dump()).is_object();
      nlohmann::json votes = Call(who, "GetVotingDataGP", {{"votingId", contest}});
      if (!votes.is_object()) continue;
      // The designs come keyed by player; overwriting each row with true turns the answer into the
      // ballot that goes back.
      for (nlohmann::json& vote : votes["data"]) vote = true;
      Call(who, "SendVotingDataGP", {{"votingId", contest}, {"data", votes["data"]}});
    }
  }
  void Talk(const std::string& who) {
    // Needs the team made in the constructor: null doesn't convert to a string but throws.
    const std::string team = Read(who, "team/players/" + Id(who) + "/teamId");
    Write(who, "team/chat/" + team + "/" + std::to_string(now),
          {{"userId", Id(who)}, {"type", 0}, {"message", "Tea?"}});
    Call(who, "AskTeamLives", {});
  }

  // Of all that is kept, by its kind.
  std::map<std::string, std::int64_t> Bytes() {
    cloud.reset();
    std::map<std::string, std::int64_t> bytes;
    std::string error;
    // The store lives until this statement ends, so it's closed again before Open starts the
    // cloud.
    Store::Open(place, error)->ForEach("", "\xFF", 1'000'000, [&](std::string_view key, std::string_view value) {
      const std::size_t depth = key.starts_with("tree/") ? 2 : 1;
      bytes[TreePath::First(key, depth)] += static_cast<std::int64_t>(key.size() + value.size());
    });
    Open();
    return bytes;
  }

  const std::string photo = Vault::ToBase64(SentPhoto());
  int levels = 30, claimed = 0, designs = 0;
};

}  // namespace

TEST_CASE("A cloud that players visit for a second year is no larger after it") {
  Years desk;
  std::map<std::string, std::int64_t> before;
  for (int year = 1; year <= 2; ++year) {
    for (int days = 0; days < 392; days += 8) {
      for (const char* who : {"ann", "bob"}) desk.Visit(who);
      // Two visits have used two minutes, so a round takes exactly 8 days and the weekday moves on
      // by one. 49 rounds make 392 days, or 56 weeks, and meet contests at different stages.
      desk.now += 8 * day - 2 * minute;
    }
    const auto after = desk.Bytes();
    for (const auto& [kind, bytes] : after) {
      CAPTURE(kind);
      // A tenth more plus 15,000 bytes is allowed: 100,000 may become just under 125,000. A kind
      // that is new this year counts as 0 before and has to stay below 15,000.
      if (year == 2) CHECK(bytes < before[kind] * 11 / 10 + 15'000);
    }
    before = after;
  }
  // Without these counts a cloud that refused everything would pass, since it wouldn't grow
  // either.
  CHECK(desk.claimed > 100);
  CHECK(desk.designs > 20);
}
