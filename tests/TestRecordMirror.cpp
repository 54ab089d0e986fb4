/*
 * Alters the members of the player's record one by one, saves, and compares each with what the
 * cloud then holds at its path. The walk follows the type descriptions that Describe hands out, so
 * a member described there is tested without another line here. A second test asks which changes
 * move lastSavedDate forward, with and without a connection. Both work on the one record behind
 * SaveManager, and frames have to run after a save before the cloud is asked.
 */
#include <set>

#include "CloudGame.h"
#include "backend/auth/BackendUser.h"
#include "backend/cloud/HeldWrites.h"
#include "backend/http/HttpClient.h"
#include "engine/Fields.h"
#include "foundation/Outside.h"

namespace {

// Makes a value another one, as deep inside as it goes.
void Alter(const Type& type, void* value) {
  switch (type.kind) {
    case Type::Kind::Bool: *static_cast<bool*>(value) ^= true; return;
    case Type::Kind::Enum: {
      const auto& names = static_cast<const EnumType&>(type);
      return names.SetNumber(value, names.Number(value) + 1);
    }
    case Type::Kind::Date: {
      DateTime& date = *static_cast<DateTime*>(value);
      date = date.IsUnset() ? DateTime(2026, 3, 1) : date.AddSeconds(1);
      return;
    }
    case Type::Kind::List: {
      const auto& list = static_cast<const ListType&>(type);
      // An empty list has no element to go into, so it gets one. Of several, just the last is
      // altered.
      if (list.Count(value) == 0) list.Resize(value, 1);
      return list.ForEach(value, [&](std::size_t i, void* element) {
        if (i + 1 == list.Count(value)) Alter(list.Element(), element);
      });
    }
    case Type::Kind::Map: {
      const auto& map = static_cast<const MapType&>(type);
      // A null entry means that the map didn't take this word as a key, and then a number is
      // tried.
      void* entry = map.Insert(value, "Christmas");  // a season, too
      return Alter(map.Element(), entry ? entry : map.Insert(value, "7"));
    }
    case Type::Kind::Optional: {
      const auto& optional = static_cast<const OptionalType&>(type);
      return Alter(optional.Element(), optional.Inside(value) ? optional.Inside(value) : optional.Fill(value));
    }
    case Type::Kind::Record: {
      Members members;
      static_cast<const RecordType&>(type).Describe(value, members);
      return Alter(*members.all.back().type, members.all.back().value);
    }
    default: break;
  }
  const auto& scalar = static_cast<const ScalarType&>(type);
  const std::string before = scalar.Write(value);
  // A text counts if it can be read and the value is then written differently: where the first is
  // refused, a 7 stays as it was after "7" and goes on to "8". If none fits, the caller's
  // comparison with the former JSON fails.
  for (const char* other : {"1772323200000", "7", "8", R"({"7":true})"})
    if (scalar.Read(value, other) && scalar.Write(value) != before) return;
}

template <class Part>
void CheckEachMember(Part& part, const std::string& folder) {
  Members members;
  part.Describe(members);
  for (const Members::Member& member : members.all) {
    const PrivateData& data = SaveManager::privateData();
    // Compared by address, since member.value points into the live record. Saving moves
    // lastSavedDate by rules of its own, which the second test checks.
    if (member.value == &data.lastSavedDate || member.value == &data.lastWrite) continue;
    const std::string path = folder + std::string(member.name), before = Json::Write(*member.type, member.value);
    CAPTURE(path);
    Alter(*member.type, member.value);
    CHECK(Json::Write(*member.type, member.value) != before);
    SaveManager::SaveGame();
    Game::Frames(0.03f);
    // Read again, because saving may touch the member too. Both sides are parsed, so spacing and
    // the order of keys don't matter.
    const std::string now = Json::Write(*member.type, member.value);
    CHECK(CloudGame::Read("users/$uid/" + path) == nlohmann::json::parse(now));
  }
}

}  // namespace

TEST_CASE("Whatever changes in the record and is saved reaches the cloud by itself") {
  CloudFixture cloud;
  CloudGame game(cloud.address);
  CheckEachMember(SaveManager::privateData(), "private/");
  CheckEachMember(SaveManager::publicData(), "public/");
  CHECK(HeldWrites::IsEmpty());
  CHECK(CloudGame::Remote() == CloudGame::Local());

  // So does what this game has and a copy of the cloud's lacks, as an older version may have left it.
  const std::string gems = "users/" + BackendManager::User()->UserId + "/private/f";
  // A null takes the node out of the cloud. The copy without it is then loaded, and a plain save
  // has to send the value although nobody changed it here.
  BackendManager::UpdateData({{gems, "null"}}, {});
  Game::Frames(0.1f);
  const nlohmann::json copy = CloudGame::Read("users/$uid");
  REQUIRE_FALSE(copy["private"].contains("f"));
  SaveManager::PopulateSaveData(copy["private"].dump(), copy["public"].dump(), "", {});
  SaveManager::SaveGame();
  Game::Frames(0.1f);
  CHECK(CloudGame::Remote() == CloudGame::Local());
}

TEST_CASE("Only what the player does makes the record newer, and at the moment when it's done") {
  struct Case {
    std::string what;
    void (*change)(PlayerData& player);
    bool isDeed;
  };
  const Case cases[]{
      {"nothing", [](PlayerData&) {}, false},
      {"a level", [](PlayerData& player) { ++player.publicData.currentLevelPlayed; }, true},
      {"a challenge level", [](PlayerData& player) { ++player.privateData.currentChallengingLevel; }, true},
      {"coins", [](PlayerData& player) { player.privateData.totalCoins += 5; }, true},
      {"a look of the sofa", [](PlayerData& player) { player.privateData.decorItemLevel.at(0).at(0) = 2; }, true},
      {"a day", [](PlayerData& player) { player.publicData.lastTimePlayed = outside->now(); }, false},
      {"a life that came back", [](PlayerData& player) { ++player.privateData.lives; }, false},
      {"new tasks", [](PlayerData& player) { player.privateData.taskData->refreshDailyTasksCount = 9; }, false},
  };
  for (const bool isOnline : {true, false}) {
    CAPTURE(isOnline);
    CloudFixture cloud;
    CloudGame game(cloud.address);
    if (!isOnline) cloud.Stop();
    Game::Frames(1);
    // Static, so that the handler can use it without a capture. The handler just counts and
    // disturbs no request.
    static RunState<int> dates;  // that were sent
    *HttpClient::trouble = [](const HttpRequest& request) {
      *dates += request.body.find("/private/ai") != std::string::npos;
      return HttpClient::Trouble{};
    };
    for (const Case& each : cases) {
      CAPTURE(each.what);
      PlayerData& player = SaveManager::playerData();
      const DateTime before = player.privateData.lastSavedDate, now = outside->now();
      each.change(player);
      SaveManager::SaveGame();
      Game::Frames(10);
      CHECK((player.privateData.lastSavedDate > before) == each.isDeed);
      // The frames above ran for 10, so a date less than 1 after now was taken at the deed and not
      // at the end of the wait.
      if (each.isDeed) CHECK(player.privateData.lastSavedDate - now < 1);
      // The counter is set back for the next case. The bool compares as 0 or 1, so a deed is sent
      // with its date exactly once.
      CHECK(std::exchange(*dates, 0) == (each.isDeed && isOnline));
    }
    if (!isOnline) cloud.Restart();
    Game::Frames(70);
    CHECK(HeldWrites::IsEmpty());
    CHECK(CloudGame::Remote() == CloudGame::Local());
  }

  // Where the clock is behind it grows by chance: two devices that follow the same record never come to the same date.
  CloudFixture cloud;
  CloudGame game(cloud.address);
  Game::Frames(1);
  PrivateData& data = SaveManager::privateData();
  // With the date an hour ahead, the clock can't give the next one, and the date has to grow from
  // its own value. Five equal steps would leave a single entry in the set below.
  data.lastSavedDate = outside->now().AddMinutes(60);
  std::set<double> steps;
  for (int deeds = 0; deeds < 5; ++deeds) {
    const DateTime before = data.lastSavedDate;
    ++data.totalCoins;
    SaveManager::SaveGame();
    Game::Frames(0.05f);
    CHECK(data.lastSavedDate > before);
    steps.insert(data.lastSavedDate - before);
  }
  CHECK(steps.size() > 1);
}
