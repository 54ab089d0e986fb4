#include <set>

#include "GameFixture.h"
#include "engine/Clock.h"
#include "engine/MainThread.h"
#include "engine/Sprite.h"
#include "engine/SpritePages.h"

namespace {

// Frames without a screen: where each sprite lies tells enough.
struct Fixture : Game {
  bool IsThere(const char* name) { return !pages.Find(*Sprite::Find(name)).coming; }
  void Begin(bool simulated) {
    Clock::Advance(0.02f, simulated);
    pages.Begin(1);
  }

  SpritePages pages;
};

}  // namespace

TEST_CASE_FIXTURE(Fixture, "A frame waits for the sprites that it needs, and for all if its step is fixed") {
  Begin(false);
  CHECK_FALSE(IsThere("Match3BG"));
  SpritePages::Need(pages.Find(*Sprite::Find("circle_blue_bg")));
  pages.Load();
  CHECK(IsThere("circle_blue_bg"));
  CHECK(WaitFor([this] { return IsThere("Match3BG"); },
                [this] {
                  Begin(false);
                  pages.Load();
                }));

  // What lies hidden behind something else is no longer needed.
  SpritePages::Need(pages.Find(*Sprite::Find("title_logo")));
  pages.NeedNothing();
  pages.Load();
  Begin(true);
  CHECK(IsThere("title_logo"));
}

TEST_CASE_FIXTURE(Fixture, "What is on the screen stays there while much else comes and goes, on a few textures") {
  std::vector<const Sprite*> others;
  for (const char* sheet : {"shop", "icons", "rooms", "title", "living_room", "dining_room"})
    for (const Sprite* sprite : Sprite::AllOn(sheet)) others.push_back(sprite);
  std::set<const Texture*> textures;
  float pixels = 0;
  for (const Sprite* other : others) {
    Begin(false);
    const SpritePages::Spot spot = pages.Find(*other);
    SpritePages::Need(spot);
    textures.insert(spot.texture);
    pixels += other->area.Size().x * other->area.Size().y;
    if (other == others.front())
      SpritePages::Need(pages.Find(*Sprite::Find("circle_blue_bg")));
    else
      REQUIRE(IsThere("circle_blue_bg"));
    pages.Load();
  }
  REQUIRE(pixels > 14 * 2048 * 1024);  // of so many textures
  CHECK(textures.size() <= 8);
}

TEST_CASE_FIXTURE(Fixture, "A screen that stands still has all its sprites after some frames, however many it shows") {
  for (float wanted = 4; wanted < 9; wanted += 0.3f) {
    SpritePages pages;
    std::vector<const Sprite*> shown;
    float left = wanted * 2048 * 1024;
    for (const char* sheet :
         {"living_room_1", "living_room_2", "bedroom_1", "bedroom_2", "dining_room_1", "dining_room_2"})
      for (const Sprite* sprite : Sprite::AllOn(sheet))
        if (left > 0) {
          shown.push_back(sprite);
          left -= sprite->area.Size().x * sprite->area.Size().y;
        }
    REQUIRE(left <= 0);
    int lastChange = 0;
    for (int frame = 0; frame < 60; ++frame) {
      Clock::Advance(0.02f, true);
      pages.Begin(1);
      for (const Sprite* sprite : shown) pages.Find(*sprite);
      if (pages.Load()) lastChange = frame;
    }
    INFO("sprites for ", wanted, " pages");
    CHECK(lastChange < 30);
  }
}

TEST_CASE_FIXTURE(Game, "Work of other threads comes back in a frame, in a fixed one at once") {
  static std::string found;
  const auto ask = [](int number) {
    MainThread::TakeFrom([number] { return std::to_string(number); }, [](const std::string& text) { found += text; });
  };
  ask(1);
  ask(2);
  CHECK(found.empty());
  Engine::Frame(0.02f);
  CHECK(found == "12");
  ask(3);
  CHECK(WaitFor([] { return found == "123"; }, [] { Engine::Frame(0.02f, false); }));
  ask(4);
  Restart();
  Engine::Frame(0.02f);
  CHECK(found == "123");
}
