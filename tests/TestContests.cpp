#include <chrono>

#include "CloudDesk.h"

using namespace std::chrono;

namespace {

constexpr std::int64_t day = 24LL * 3600 * 1000;

// A cloud on a Monday on which a contest begins.
struct ContestDesk : CloudDesk {
  ContestDesk() {
    now = duration_cast<milliseconds>(sys_days(2027y / March / 1).time_since_epoch()).count() + day / 2;
    cloud.reset();
    std::string error;
    cloud = Cloud::Open({.folder = folder.path, .content = Files::Built() + "/bundles", .now = [this] { return now; }},
                        error);
    REQUIRE(cloud);
    for (const char* who : {"ann", "bob"}) Join(who);
  }
  void Wait(int days) {
    now += days * day;
    for (const char* who : {"ann", "bob"}) Renew(who);
  }
  nlohmann::json Read(const std::string& path) { return Ask("ann", "GET", "/tree/" + path + ".json"); }
  std::string Contest() {
    const nlohmann::json settings = Read("freeDecor/votingGP/settings");
    for (const auto& [id, setting] : settings.items())
      if (!setting["internalTesting"]) return id;
    return "";
  }
  nlohmann::json Call(const std::string& who, const std::string& function, const nlohmann::json& arguments) {
    return Ask(who, "POST", "/functions/" + function, arguments.dump());
  }
};

}  // namespace

TEST_CASE("A week's contest takes designs, then votes, then gives prizes") {
  ContestDesk desk;
  const std::string id = desk.Contest();
  CHECK(id.ends_with("_2027_9"));
  const std::string rows = "freeDecor/votingGP/" + id + "/submissions";
  const std::size_t first = desk.Read(rows).size();
  CHECK(first > 3);
  CHECK(desk.Call("ann", "GetVotingDataGP", {{"votingId", id}, {"voteCount", 10}}) == 403);

  desk.Wait(3);
  const nlohmann::json designs = desk.Call("ann", "GetVotingDataGP", {{"votingId", id}, {"voteCount", 10}});
  REQUIRE(designs.contains("data"));
  CHECK(designs["data"].size() == 10);
  nlohmann::json votes;
  for (const auto& [player, row] : designs["data"].items()) votes[player] = votes.size() % 2 == 0;
  CHECK(desk.Call("ann", "SendVotingDataGP", {{"votingId", id}, {"data", votes}}).contains("data"));
  CHECK(desk.Read(rows).size() == 40);

  desk.Wait(2);
  CHECK(desk.Call("ann", "SendVotingDataGP", {{"votingId", id}, {"data", votes}}) == 403);
  desk.Wait(2);
  CHECK(desk.Contest() != id);
}
