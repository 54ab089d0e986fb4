/*
 * Checks the furniture rules, ownership, prices, unlocking and complete rooms, and then the
 * artwork that the decor table asks for. The fixture starts Core and keeps one reference to the
 * rules. The earlier cases build pieces or write into the save and the settings, and read back
 * what the rules make of it. The last two walk through the whole decor table instead and name the
 * sprite that fails.
 */
#include <algorithm>
#include <set>

#include "GameFixture.h"
#include "backend/bundles/AssetBundleManager.h"
#include "engine/Sprite.h"
#include "foundation/SaveManager.h"
#include "foundation/Utilities.h"
#include "pilot/Packages.h"
#include "shell/Core.h"
#include "shell/Settings.h"
#include "vaza/decoration/DecorData.h"
#include "vaza/decoration/DecorManager.h"
#include "vaza/rooms/ClientRoomData.h"

namespace {

// A new player in the living room, with the game's own tables.
struct Home : Game {
  // Init has to run before the rules are fetched. Doing both in one function lets the reference
  // member be bound in its initialiser.
  static DecorManager& Started() {
    Core::Instance()->Init();
    return FurnitureRules();
  }

  PrivateData& player() { return SaveManager::privateData(); }
  int Category(const char* name, int room = 0) { return DecorData::Instance().CategoryIndexOf(room, name); }
  const DecorManager& rules = Started();
};

}  // namespace

TEST_CASE_FIXTURE(Home, "what is owned is what was paid for") {
  const int wall = Category("Wall"), sofa = Category("Sofa");
  CHECK(rules.IsOwned(0, wall, 0));
  // Without a look the question is about the category as a whole, and look 0, which a new player
  // has already, doesn't count for it.
  CHECK_FALSE(rules.IsOwned(0, wall));
  rules.Build(wall, 1);
  rules.Build(sofa, 2);
  CHECK(rules.GetBoughtDecorCount(0, wall) == 1);
  CHECK(rules.IsOwned(0, sofa));
  // Building look 2 doesn't bring look 1 along.
  CHECK_FALSE(rules.IsOwned(0, sofa, 1));
  CHECK(rules.GetCategoryDecorBoughtCount(0) == 2);
  // For a room in which the player has nothing the answer is a plain no.
  CHECK_FALSE(rules.IsOwned(7, 3));
  CHECK_FALSE(rules.IsAllDecorCategoryBought(7));
}

TEST_CASE_FIXTURE(Home, "prices by room") {
  struct Case {
    int room;
    float price;
    int paid;
  };
  // In room 2 a price of 100 or 333 falls to 35 percent: 333 gives 116.55, cut to 116. 99.9 isn't
  // reduced and just loses its fraction. Room 7 takes three quarters, 281.25 cut to 281, and room
  // 8 the full price.
  for (const auto& [room, price, paid] :
       {Case{2, 100, 35}, {2, 99.9f, 99}, {2, 333, 116}, {7, 375, 281}, {8, 100, 100}}) {
    DecorDataRow row;
    row.RoomIdx = room;
    row.Price = price;
    CAPTURE(price);
    CHECK(rules.GetDecorPrice(row) == paid);
    // The type of the row at 0 is switched, whichever room the price is for; while it is seasonal
    // no price is reduced.
    ClientRoomData::Instance().Rows[0].RoomType = RoomType::SEASONAL;
    CHECK(rules.GetDecorPrice(row) == static_cast<int>(price));
    // The table outlives this pass, so the type goes back before the next price is checked.
    ClientRoomData::Instance().Rows[0].RoomType = RoomType::REGULAR;
  }
}

TEST_CASE_FIXTURE(Home, "what was open once stays open") {
  const int wall = Category("Wall");
  CHECK_FALSE(rules.IsCategoryUnlocked(0, wall));
  CHECK_FALSE(rules.IsUnlocked(0, wall, 1));
  Settings::Get().unlockAllFeatures = true;
  CHECK(rules.IsUnlocked(0, wall, 1));
  // The switch opens things while it is on and leaves nothing behind in the save.
  Settings::Get().unlockAllFeatures = false;
  CHECK_FALSE(rules.IsUnlocked(0, wall, 1));
  player().decorItemBought[0][Category("Sofa")] = player().decorItemBought[0][Category("Rug")] = 2;
  CHECK(rules.IsCategoryUnlocked(0, wall));
  CHECK(rules.IsUnlocked(0, wall, 1));
  // This takes away part of what opened the wall, so the checks below pass because the opening was
  // remembered.
  player().decorItemBought[0][Category("Sofa")] = 0;
  CHECK(rules.IsCategoryUnlocked(0, wall));
  CHECK(rules.IsUnlocked(0, wall, 1));
}

TEST_CASE_FIXTURE(Home, "complete rooms count up to the first locked one") {
  for (int room : {0, 2})
    for (int& bought : player().decorItemBought[room]) bought = 3;
  // Rooms 0 and 2 are both fully bought, but locked room 1 between them ends the count at 1.
  SaveManager::publicData().roomUnlocked = {true, false, true};
  CHECK(rules.IsAllDecorCategoryBought(2));
  CHECK(rules.GetRoomCompleteCount(RoomType::REGULAR) == 1);
}

TEST_CASE_FIXTURE(Home, "what hangs from above a phone's picture reaches the ceiling on a tablet") {
  constexpr float phone = 5.63f, tablet = 7.49f;
  const auto top = [](const std::string& place, const std::string& sprite) {
    // The upper edge is the centre plus half the height, at 100 pixels to the unit: a sprite 400
    // high at y 4 ends at 6, which is above the phone's picture and fails for the tablet.
    return Utilities::ToVector2(place).y + Sprite::Find(sprite)->size.y / 200;
  };
  for (const auto& [room, rows] : DecorData::Instance().Data)
    for (const DecorDataRow& row : rows) {
      float highest = top(row.Position[0], row.PieceSprite(0));
      if (highest < phone) continue;
      // A shadow may reach higher than its piece, and then it is enough that the shadow gets to
      // the ceiling.
      if (!row.ShadowPosition.empty()) highest = std::max(highest, top(row.ShadowPosition[0], row.ShadowSprite(0)));
      CHECK_MESSAGE(highest >= tablet, row.PieceSprite(0));
    }
}

TEST_CASE_FIXTURE(Home,
                  "every room has its sketch and every look its pictures, in the game or in the package of its room") {
  Packages::Open();
  CHECK(DecorData::Instance().Data.size() == 5);
  std::set<std::string> packed;
  for (const auto& [version, package] : AssetBundleManager::Instance()->kept)
    for (const Sprite* sprite : package.sprites) packed.insert(sprite->name);
  for (const auto& [room, rows] : DecorData::Instance().Data) {
    const auto expect = [&](const std::string& sprite) {
      // A packed picture counts from DEFAULT_DECOR_ROOM_COUNT on. An earlier room must find its
      // picture in the game itself, even if a package holds one of the same name.
      const bool isPacked = room >= ClientRoomData::DEFAULT_DECOR_ROOM_COUNT && packed.contains(sprite);
      CHECK_MESSAGE((isPacked || Sprite::Find(sprite)), sprite);
    };
    expect("sketch_" + std::to_string(room));
    for (const DecorDataRow& row : rows) {
      for (std::size_t i = 0; i < row.Position.size(); ++i) expect(row.PieceSprite(i));
      for (std::size_t i = 0; i < row.ShadowPosition.size(); ++i) expect(row.ShadowSprite(i));
      for (std::size_t i = 0; i < row.LinePosition.size(); ++i) expect(row.LineSprite(i));
      expect(row.IconSprite());
    }
  }
}
