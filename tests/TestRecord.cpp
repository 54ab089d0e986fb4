/*
 * Walks through the player's record by its type descriptions to find keys that two members share,
 * and checks the path and JSON that CloudValue works out for a member. KeyCheck goes down
 * recursively through records, lists, maps and optional values; a new KeyCheck for each record
 * means that keys have to differ within one record, not between two.
 */
#include <set>

#include "GameFixture.h"
#include "engine/Json.h"
#include "foundation/CloudValue.h"
#include "foundation/SaveManager.h"

namespace {

// Describes a value and, by one example each, what its lists and maps hold.
struct KeyCheck final : Fields {
  explicit KeyCheck(std::string place) : place(std::move(place)) {}

  void Field(const char* name, const Type& type, void* member) override {
    // Names the record in the message if the check below fails.
    CAPTURE(place);
    CHECK_MESSAGE(keys.insert(name).second, std::string(name) << " stands for two members");
    Visit(place + "/" + name, type, member);
  }

  static void Visit(const std::string& place, const Type& type, void* value) {
    if (type.kind == Type::Kind::Record) {
      KeyCheck inside(place);
      static_cast<const RecordType&>(type).Describe(value, inside);
    } else if (type.kind == Type::Kind::List) {
      const auto& list = static_cast<const ListType&>(type);
      // An empty list would have no element to look into.
      list.Resize(value, 1);
      list.ForEach(value, [&](std::size_t, void* element) { Visit(place, list.Element(), element); });
    } else if (type.kind == Type::Kind::Map) {
      const auto& map = static_cast<const MapType&>(type);
      // A map that takes no such key gives no element and is passed over.
      if (void* element = map.Insert(value, "0")) Visit(place, map.Element(), element);
    } else if (type.kind == Type::Kind::Optional) {
      const auto& optional = static_cast<const OptionalType&>(type);
      Visit(place, optional.Element(), optional.Fill(value));
    }
  }

  const std::string place;
  std::set<std::string> keys;
};

}  // namespace

TEST_CASE("each member of the player's record has a key of its own") {
  PlayerData player;
  KeyCheck::Visit("", TypeOf<PlayerData>(), &player);
}

TEST_CASE_FIXTURE(Game, "a member of the player's record finds its place in the cloud") {
  PlayerData& player = SaveManager::playerData();
  player.privateData.lives = 3;
  player.privateData.lastTimeLivesChanged = DateTime(1970, 1, 1, 0, 0, 2);
  // A member's address is all that is given, so it has to lie in the live record.
  const CloudValues values{&player.privateData.lives, &player.privateData.lastTimeLivesChanged, &player.publicData};
  CHECK(values[0].path == "private/ag");
  CHECK(values[0].json == "3");
  CHECK(values[1].path == "private/af");
  // Dates are sent as milliseconds since 1970: 2 seconds make 2000.
  CHECK(values[1].json == "2000");
  CHECK(values[2].path == "public/");
  CHECK(values[2].json == Json::Write(player.publicData));
  // This member has no place in the cloud.
  CHECK_THROWS(CloudValue(&player.currentLanguage));
}
