/*
 * Lets the pilot, which plays the game by the names of objects, work on a small window and at last
 * on the game itself. The fixture builds that window with a button that counts taps and a text
 * that can be looked for. Journeys are files with one act on each line, and their tests go by the
 * error of the first line that fails. Much is checked by the words of the message, since it's what
 * tells whoever wrote a journey what was there instead.
 */
#include <filesystem>
#include <memory>

#include "Folder.h"
#include "LogLines.h"
#include "Testing.h"
#include "engine/Button.h"
#include "engine/Canvas.h"
#include "engine/Clock.h"
#include "engine/Image.h"
#include "engine/Preferences.h"
#include "engine/Rectangle.h"
#include "engine/SceneObject.h"
#include "engine/Setup.h"
#include "engine/Text.h"
#include "engine/Texture.h"
#include "engine/Tween.h"
#include "engine/World.h"
#include "pilot/Journey.h"
#include "pilot/Pilot.h"

namespace {

struct Fixture {
  // Builds the window under a canvas, as the pilot finds things by their names in the scene and
  // not by pointers.
  Fixture() {
    SceneObject* ground = SceneObject::Make("Canvas");
    ground->Add<Rectangle>();
    ground->Add<Canvas>();
    window = SceneObject::Make("WInfo(Clone)", ground);
    window->Add<Rectangle>()->SetSize({600, 400});
    auto* button = Box("Positive", {100, -100})->Add<Button>();
    button->clicked.Add(button, [this] { ++taps; });
    Box("Message", {0, 100})->Add<Text>()->SetText("55");
  }

  // Boxes made later lie above earlier ones, which lets a test cover the button by putting another
  // box at the same place.
  SceneObject* Box(const char* name, Vector2 place) {
    SceneObject* box = SceneObject::Make(name, window);
    box->Add<Rectangle>()->SetSize({200, 100});
    box->SetLocalPosition(place);
    box->Add<Image>();
    return box;
  }

  // Stands before the pilot because members are made in this order, and the pilot needs the
  // folder's path.
  const Folder folder;
  Pilot pilot{folder.path, folder.path};
  SceneObject* window;
  int taps = 0;
};

// Plays a journey from a file and returns the first line of its error, or nothing if it went well.
// Run must say the same as the error does.
std::string ErrorOf(const std::string& journey) {
  const Folder folder;
  Files::Write(folder.path + "/test", journey);
  Journey played(folder.path + "/test", folder.path);
  CHECK(played.Run() == played.Error().empty());
  return played.Error().substr(0, played.Error().find('\n'));
}

}  // namespace

TEST_CASE_FIXTURE(Fixture, "the pilot taps what it can reach") {
  pilot.Tap("WInfo/Positive");
  CHECK(taps == 1);
  SceneObject* cover = Box("Cover", {100, -100});
  CHECK_THROWS_WITH(pilot.Tap("Positive"), "Positive lies behind Canvas/WInfo(Clone)/Cover");
  cover->Destroy();
  pilot.Tap("Positive");
  CHECK(taps == 2);
  CHECK_THROWS_WITH(pilot.Tap("Negative"), "Negative is not there");
}

TEST_CASE_FIXTURE(Fixture, "of several the pilot takes the first, once it has come to rest") {
  // Has the same name but came later and lies elsewhere, so a tap that reached it wouldn't be
  // counted.
  SceneObject* second = Box("Positive", {200, 100});
  pilot.Tap("Positive");
  CHECK(taps == 1);
  second->Destroy();

  auto* counter = window->GetBelow<Text>();
  // Counts from 55 up by one each sixtieth of a second and rests at 90. The 70 is only passed on
  // the way, so seeing it has to fail, and the message names the number at rest.
  Repeat(counter, 0, 1 / 60.f, [counter] {
    const int number = std::stoi(counter->text);
    if (number < 90) counter->SetText(std::to_string(number + 1));
  });
  CHECK_THROWS_WITH(pilot.See("Message", "70"), "Message \"70\" is not there, but \"90\"");
  pilot.See("Message", "90");
}

TEST_CASE_FIXTURE(Fixture, "a film goes on through what follows until it is full") {
  pilot.TakeFilm("film.png", 0.5f, "Positive", 300);
  pilot.Wait(0.2f);
  // Nothing is written while pictures are still missing, even though the film has begun.
  CHECK(!std::filesystem::exists(folder.path + "/film.png"));
  SUBCASE("until then") {}
  SUBCASE("also through a restart") { pilot.Restart(); }
  pilot.FinishFilm();
  const std::unique_ptr<Texture> sheet = Texture::Decode(Files::Read(folder.path + "/film.png").value_or(""));
  REQUIRE(sheet);
  // Ten pictures need two rows of six places, and each is as high as it's wide, so the height is
  // two sixths of the width.
  CHECK(sheet->Height() == 2 * sheet->Width() / 6);  // ten pictures, six in a row
}

TEST_CASE_FIXTURE(Fixture, "the pilot sees objects and their texts") {
  pilot.See("WInfo", "55");
  // The whole text has to match: "5" is a part of "55" and still isn't found.
  CHECK_THROWS_WITH(pilot.See("Message", "5"), "Message \"5\" is not there, but \"55\"");
  CHECK_THROWS_WITH(pilot.SeeGone("Message"), "Message is still there");
  window->SetActive(false);
  pilot.SeeGone("Message");
}

TEST_CASE_FIXTURE(Fixture, "a restart keeps the player's data and the date") {
  CHECK(Clock::UtcNow().Iso().starts_with("2026-03-02T09:00:00"));
  Preferences::SetInt("level", 7);
  pilot.TurnClock("+1d");
  pilot.Restart();
  CHECK(Preferences::GetInt("level") == 7);
  CHECK(Clock::UtcNow().Day() == 3);
  // The scene is gone after the restart, so the level and the date can't have survived by way of
  // an object.
  CHECK(World::Roots().empty());
}

TEST_CASE("a journey stops at the first line that fails") {
  CHECK(ErrorOf("# nothing\n\nwait 0.1\nclock +2h\nrestart\ngone Button") == "");
  // The number after the name is the line of the journey, counted from 1. The third line is no
  // longer played.
  CHECK(ErrorOf("wait 1\nsee Button\nwait 1").ends_with("/test:2: Button is not there"));
  CHECK(ErrorOf("jump").ends_with(":1: there is no act jump"));
  CHECK(ErrorOf("tap").ends_with(":1: too few or too many words for tap"));
  CHECK(ErrorOf("wait long").ends_with(":1: no number: long"));
  CHECK(ErrorOf("clock tomorrow").ends_with(":1: no date: tomorrow"));
  CHECK(ErrorOf("key Any").ends_with(":1: there is no key Any"));
}

TEST_CASE("A terminal stays empty while a game goes well, from its first start to the second level") {
  const Folder folder;
  // Collects what is logged during the whole game. One line is enough to fail the check at the
  // end.
  const LogLines log(Log::Level::Info);
  Pilot pilot(folder.path, folder.path);
  Setup::Set("cloud.address", "own");
  pilot.PlayGame();
  pilot.Tap("Background");
  pilot.Tap("Play");
  pilot.Tap("WHeadStartBooster/Play");
  pilot.PlayLevel("");
  pilot.Tap("Quit Backdrop");
  pilot.See("Play", "Level 2");
  CHECK(log.lines == std::vector<std::string>());
}
