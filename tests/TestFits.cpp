// Long names and many prizes stay where there is room for them.
#include "GameFixture.h"
#include "engine/Box.h"
#include "engine/LayoutGroup.h"
#include "engine/Rectangle.h"
#include "engine/Templates.h"
#include "engine/Text.h"
#include "foundation/DataTexts.h"
#include "shell/Core.h"

namespace {

// The longest that may be chosen.
const std::vector<std::string> names{"Maximiliane Hofmeier", "さくらんぼのおうちのはなこちゃんですよね"};

// The core is initialised while the fixture is built, so it is ready before the body of each test
// begins, and each test gets a game of its own.
struct Shown : Game {
  Shown() { Core::Instance()->Init(); }
  // Its left and its right end.
  static std::pair<float, float> Ends(const SceneObject& object, const Box& box) {
    // Only the world x of two opposite corners is read, so the pair is left and then right as long
    // as the object is neither turned nor mirrored.
    return {(object.WorldMatrix() * box.min).x, (object.WorldMatrix() * box.max).x};
  }
  static std::pair<float, float> Ends(const SceneObject& object) { return Ends(object, object.Rect()->LocalBox()); }
  // Switches on the object and each of its parents up to the root, since one parent left off would
  // keep the object hidden.
  static SceneObject& Show(SceneObject& object) {
    for (SceneObject* at = &object; at; at = at->Parent()) at->SetActive(true);
    return object;
  }
  // The row already holds one prize, so one copy fewer is made than asked for: 5 prizes need 4
  // copies. With 1 or less nothing is copied and the first prize stays.
  static SceneObject& FillRow(SceneObject& row, int prizes) {
    SceneObject* prize = row.FindBelow("Prize");
    while (--prizes > 0) prize->Copy(&row);
    Show(row);
    // Laid out at once, because the tests read the places of the children without running a frame
    // in between.
    row.Get<LayoutGroup>()->LayOutNow();
    return row;
  }
};

}  // namespace

TEST_CASE_FIXTURE(Shown, "A name that players may choose stays in its place") {
  for (const auto& [screen, place] : {std::pair<std::string, std::string>("Common/Player", "Name"),
                                      {"Windows/AllScene/WSettings", "Player Name/Name"},
                                      {"Windows/Decor/WLeaderboard", "Place 1/Name"},
                                      {"Windows/Decor/WLeaderboard", "Place 3/Name"},
                                      {"Windows/Decor/WLeaderboard/Row", "Name"},
                                      {"Windows/Decor/WProfile", "Title"},
                                      {"Windows/Decor/WTournament/Row", "Name"}})
    for (const std::string& name : names) {
      CAPTURE(screen);
      CAPTURE(name);
      SceneObject* at = Templates::Make(screen);
      // Follows the path one part at a time, each search starting at what the last one found. A
      // part that is missing ends the test here, before the null pointer is used below.
      for (const std::string& part : Utilities::Split(place, "/")) REQUIRE((at = at->FindBelow(part)));
      Text& text = *at->GetBelow<Text>(true);
      text.SetText(name);
      CHECK(text.PreferredSize().x <= text.Bounds().Size().x + 1);
    }
}

TEST_CASE_FIXTURE(Shown, "A designer's name begins beside the face") {
  SceneObject* design = Templates::Make("Decor/ContestDesign");
  Text& text = *design->FindBelow("Name")->GetBelow<Text>(true);
  for (const std::string& name : names) {
    CAPTURE(name);
    text.SetText(name);
    // The text may be narrower than its bounds, so its ends are taken from a box of its preferred
    // width around their centre: bounds from 0 to 10 and a width of 6 give 2 to 8. The height of 1
    // is arbitrary, as Ends reads only x.
    const Vector2 size{text.PreferredSize().x, 1};
    CHECK(Ends(*text.object, Box::Around(text.Bounds().Center(), size)).first >=
          Ends(*design->FindBelow("Face")).second);
  }
}

TEST_CASE_FIXTURE(Shown, "Five presents lie beside the button that takes them") {
  SceneObject* window = Templates::Make("Windows/Decor/WInbox");
  SceneObject& row = FillRow(*window->FindBelow("Prizes"), 5);
  CHECK(Ends(*row.Children().back()).second <= Ends(*window->FindBelow("Accept")).first);
}

TEST_CASE_FIXTURE(Shown, "Four prizes of the Level of the Day lie beside the client") {
  SceneObject* window = Templates::Make("Windows/Decor/WLevelOfTheDay");
  SceneObject& row = FillRow(*window->FindBelow("Rewards"), 4);
  CHECK(Ends(*row.Children().front()).first >= Ends(*window->FindBelow("Honey")).second);
  CHECK(Ends(*row.Children().back()).second <= Ends(*window).second);
}
