/*
 * Furnishes the player's own room with pieces from the real catalogue and checks that placing,
 * moving, storing and selling keep the room, the saved list and the gems in agreement. The fixture
 * fills the catalogue, gives the pieces plain pictures and opens the room; tests then drive the
 * editor directly or by the names of its buttons. The longest test plays random actions and
 * compares the game after each step with its own small record of saved places and gems. A restart
 * replaces the scene, so the editor has to be looked up again after it.
 */
#include <algorithm>
#include <map>
#include <random>
#include <set>

#include "GameFixture.h"
#include "engine/Button.h"
#include "engine/Random.h"
#include "engine/SceneObject.h"
#include "engine/Scenes.h"
#include "engine/Text.h"
#include "engine/Texture.h"
#include "foundation/DataTable.h"
#include "foundation/SaveManager.h"
#include "freedecor/FreeDecorData.h"
#include "freedecor/FreeDecorItemsController.h"
#include "freedecor/FreeDecorSceneController.h"
#include "freedecor/Snapping.h"
#include "shell/Core.h"
#include "shell/SceneID.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WindowManager.h"
#include "vaza/home/DecorSceneController.h"

namespace {

// This is a reference into the save itself, so clearing the list takes the furniture from the
// player. Adding or selling can move its elements, which is why the tests hold on to ids and not
// to pieces.
std::vector<FreeDecorSaveData>& Owned() { return SaveManager::privateData().freeDecorSaveDatas; }

// The player is in the own room. Each piece of the catalogue has a plain picture.
struct OwnRoom : Game {
  OwnRoom() { Enter(); }
  void Enter() {
    Scenes::Add(SceneID::DecorScene, "DecorScene");
    Core::Instance()->Init();
    std::vector<FreeDecorDataRow> rows;
    REQUIRE(DataTable::Parse("free_decor", *Files::Read(Files::Assets() + "/bundles/free_decor.json"), rows));
    FreeDecorData& catalogue = *FreeDecorData::Instance();
    for (FreeDecorDataRow& row : rows) {
      // Both maps are given copies of the row, so this has to come first or the copies would lack
      // what it fills in.
      row.SetAttributeDictionary();
      catalogue.allData[row.Id()] = catalogue.verifiedData[row.Id()] = row;
      // The sizes vary so that pieces of several shapes are tried. Multiplication and remainder go
      // before the addition: category 12 gives 444 % 400 = 44 and so a width of 144, and variant 1
      // a height of 133.
      const int width = 100 + 37 * row.CategoryIdx % 400, height = 80 + 53 * row.VariantIdx % 300;
      pictures.push_back(std::make_unique<Texture>(
          width, height, [=] { return Texture::Pixels(std::size_t{4} * width * height, 255); }));
      catalogue.decorSpriteDictionary[row.Id() + "_image"] = &pictures.back()->AsSprite();
    }
    PlayerData& player = SaveManager::playerData();
    // With the dialogues marked as seen, none should open over the room and get in the way of the
    // clicks.
    player.privateData.dialogueShowed.assign(200, true);
    player.privateData.isFreeDecorRoom = true;
    Core::Instance()->LoadScene(SceneID::DecorScene);
    Frames(2);
    REQUIRE(DecorSceneController::Find());
  }
  void Restart() {
    Game::Restart();
    Enter();
  }
  static FreeDecorSceneController& Editor() { return *DecorSceneController::Find()->freeDecorSceneController; }
  // Waits for the question to open, presses the button and waits for what follows. If no question
  // is open nothing is pressed, so callers needn't know whether the game asks.
  static void Answer(const char* button) {
    Frames(0.5f);
    if (auto* question = World::Find<WInfo>()) question->OnButtonClick(button);
    Frames(0.5f);
  }

  // The catalogue keeps bare pointers to the sprites of these textures. Behind unique_ptr they
  // stay at their addresses while the vector grows, and entering again adds to them without
  // freeing the earlier ones.
  std::vector<std::unique_ptr<Texture>> pictures;
};

}  // namespace

TEST_CASE("Wherever a piece is dropped, it comes to rest in its area and stays chosen") {
  OwnRoom game;
  Random::Seed(5);
  for (const auto& [id, row] : FreeDecorData::Instance()->allData) {
    const std::string piece = FreeDecorData::CreateNewDecor(row);
    FreeDecorItemsController* item = OwnRoom::Editor().PlaceDecor(piece);
    item->SelectItem();
    for (const float scale : {0.7f, 1.f, 1.3f}) {
      item->SetScale(scale);
      item->object->SetPosition({Random::Range(-14.f, 14.f), Random::Range(-9.f, 9.f)});
      item->ConstrainColliders();
      Game::Frames(0.12f);
      const Vector2 rest = item->object->Position();
      CAPTURE(row.DecorName);
      REQUIRE(row.Colliders.size() == 1);
      const Box* area = OwnRoom::Editor().FindArea(row.Colliders[0]);
      REQUIRE(area);
      // A place of rest is one that settling doesn't change. Settling the piece's box a second
      // time has to give the same point, within a thousandth.
      const Vector2 again = Snapping::Settle(row.ColliderDirection[0], *area, Box::Around(rest, item->Bounds().Size()));
      CHECK((again - rest).Length() < 0.001f);
      CHECK(rest.x >= area->min.x - 0.001f);
      CHECK(rest.x <= area->max.x + 0.001f);
      CHECK(OwnRoom::Editor().DecorItemSelected() == item);
    }
    // Clears the room for the next piece, so that pieces don't pile up in the course of the
    // catalogue.
    OwnRoom::Editor().RemoveItem(*item);
  }
}

TEST_CASE("Whoever sells the first furniture gets no other") {
  OwnRoom game;
  REQUIRE(Owned().size() == 3);
  for (int sold = 0; sold < 3; ++sold) {
    // What is sold leaves the list and the next piece moves to the front, so index 0 reaches all
    // three.
    OwnRoom::Editor().SellItemDecor(Owned()[0].uniqueId);
    OwnRoom::Answer("pos");
  }
  CHECK(SaveManager::privateData().totalGems > 0);
  game.Restart();
  // Owning nothing must not be mistaken for being a new player, who starts with three pieces.
  CHECK(Owned().empty());
}

TEST_CASE("Whatever is done with furniture, none is lost or doubled, and no saved place changes by itself") {
  OwnRoom game;
  const std::vector<std::string> kinds{"1-1", "1-2", "2-1", "3-1", "7-1"};
  for (int seed = 1; seed <= 6; ++seed) {
    std::mt19937 chance(seed);  // a new run begins the game's own chance anew
    const auto below = [&chance](std::size_t count) { return chance() % count; };
    // The empty list is saved before the restart, so that the run begins with what was written and
    // not with furniture of the run before.
    Owned().clear();
    SaveManager::SaveGame();
    game.Restart();
    double gems = SaveManager::privateData().totalGems;
    std::map<std::string, std::string> places;  // of what stands in the room, as it was saved
    for (const FreeDecorSaveData& piece : Owned()) CHECK(!piece.hasPlaced);
    // Called just after the actions that may change saved places: confirming, storing and selling.
    // If another action changes one, the comparison after the step fails.
    const auto note = [&] {
      places.clear();
      for (const FreeDecorSaveData& piece : Owned())
        if (piece.hasPlaced) places[piece.uniqueId] = piece.position + "/" + piece.scale;
    };
    for (int step = 0; step < 60; ++step) {
      const std::size_t act = below(8);
      CAPTURE(seed);
      CAPTURE(step);
      CAPTURE(act);
      FreeDecorSceneController& editor = OwnRoom::Editor();
      const std::string piece = Owned().empty() ? "" : Owned()[below(Owned().size())].uniqueId;
      const std::size_t before = Owned().size();
      // Without a piece there is nothing to place or sell, so the step adds one whatever was
      // drawn.
      if (act == 0 || piece.empty()) {
        FreeDecorData::CreateNewDecor(FreeDecorData::Instance()->allData.at(kinds[below(kinds.size())]));
        SaveManager::SaveGame();
        CHECK(Owned().size() == before + 1);
      } else if (act <= 2) {
        editor.PlaceDecor(piece)->SelectItem();
      } else if (act == 3 && editor.DecorItemSelected()) {
        editor.DecorItemSelected()->object->SetPosition(
            {static_cast<float>(below(19)) - 9, static_cast<float>(below(11)) - 5});
        editor.DecorItemSelected()->ConstrainColliders();
      } else if (act == 4) {
        editor.OnButtonClick("confirm_customize_decor");
        note();
      } else if (act == 5) {
        editor.OnButtonClick("store_item");
        note();
      } else if (act == 6) {
        // The part of a piece's id before the underscore is its id in the catalogue. It is read
        // before the sale takes the piece away.
        const FreeDecorDataRow& row = *FreeDecorData::Instance()->Find(piece.substr(0, piece.find('_')));
        editor.SellItemDecor(piece);
        OwnRoom::Answer("pos");
        CHECK(!FreeDecorData::FindOwned(piece));
        gems += row.SellPrice;
        note();
      } else if (editor.DecorItemSelected()) {
        editor.OnButtonClick("back_customize_decor");
        OwnRoom::Answer("pos");
        CHECK(!editor.DecorItemSelected());
      } else {
        game.Restart();
      }
      std::set<std::string> ids;
      for (const FreeDecorSaveData& each : Owned()) {
        ids.insert(each.uniqueId);
        if (!each.hasPlaced) continue;
        // For a piece that was never noted, the brackets yield an empty string. That can't equal a
        // text with a slash in it, so an unexpected placement fails here too.
        CHECK(places[each.uniqueId] == each.position + "/" + each.scale);
        CHECK(OwnRoom::Editor().FindItem(each.uniqueId));
      }
      // A set drops duplicates, so equal sizes mean that no two pieces share an id.
      CHECK(ids.size() == Owned().size());
      std::set<std::string> shown;
      for (const auto& item : OwnRoom::Editor().decorItemList) {
        shown.insert(item->uniqueId);
        // While a piece is being moved, the room may rightly differ from the save.
        if (OwnRoom::Editor().DecorItemSelected()) continue;
        // Once the tools have left, all that is seen is kept.
        const FreeDecorSaveData& kept = *FreeDecorData::FindOwned(item->uniqueId);
        FreeDecorSaveData seen;
        item->WriteTo(seen);
        CHECK(kept.hasPlaced);
        CHECK(seen.position == kept.position);
      }
      CHECK(shown.size() == OwnRoom::Editor().decorItemList.size());
      // This needs both ranges sorted, which sets are. What stands in the room has to be owned,
      // though not the other way round.
      CHECK(std::ranges::includes(ids, shown));
      CHECK(SaveManager::privateData().totalGems == gems);
    }
  }
}

TEST_CASE("In the list of rooms only the chosen tab looks chosen, its letters included") {
  OwnRoom game;
  const SceneObject* tabs = Windows().ShowWindow("Decor/WChangeRoom")->FindBelow("Tabs");
  game.Frames(0.5f);
  const auto outline = [tabs](const char* tab) { return tabs->Find(tab)->GetBelow<Text>(true)->outlineColor; };
  const Color chosen = outline("Free Decor"), other = outline("Regular");
  // If both outlines were alike, the exchange checked below would prove nothing.
  CHECK_FALSE(chosen == other);
  tabs->Find("Regular")->Get<Button>()->Click();
  CHECK(outline("Regular") == chosen);
  CHECK(outline("Free Decor") == other);
}
