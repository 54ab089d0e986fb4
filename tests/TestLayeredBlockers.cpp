#include "BlockerFixture.h"
#include "board/Project.h"
#include "engine/Sprite.h"
#include "engine/SpriteRenderer.h"

TEST_CASE("Crates lose a layer to each match beside them, and to each hit") {
  CheckBlocker("Crate",
               {
                   {"three chips beside it take one layer", {"brg", "r3r", "rrr"}, "tap 0 0", {".r.", ".2.", "b.g"}},
                   {"the next match takes the next", {"2rr", "bbg"}, "tap 1 1 tap 0 0", {"...", "..g"}},
                   {"a chip at its corner takes none", {"1b", "gr", "gr"}, "tap 1 0", {"1.", "g.", "gb"}},
                   {"a bomb hits it, but not the chips that the bomb takes", {"g3g", "r@r"}, "tap 1 0", {".2.", "..."}},
                   {"a vacuum takes all layers", {"r3g"}, "vacuum 1 0", {"r.g"}},
                   {"it never falls", {"1", "r", "r"}, "tap 0 0", {".", ".", "."}},
               });
}

TEST_CASE("What a hit on a crate gives, and what is seen of it") {
  BlockerLevel level("Crate", {"r3g"});
  const Ref<SceneObject> crate = level.ChipAt(1, 0).object;
  const auto shown = [&crate] {
    std::string pictures;
    for (const auto* picture : crate->GetAllBelow<SpriteRenderer>())
      if (picture->object->IsActiveInTree()) pictures += picture->sprite->name;
    return pictures;
  };
  const auto hit = [&level](HitReason reason) {
    ++level.Session().rule->matchDate;
    const int score = level.At(1, 0).Hit(reason);
    level.Run(0.1f);
    return score;
  };
  CHECK(shown() == "crate_3");
  CHECK(hit(HitReason::Unknown) == 1);
  CHECK(shown() == "crate_2");

  XmlDocument saved("slot");
  SlotContent setting;
  level.ChipAt(1, 0).Serialize(saved.Root());
  level.ChipAt(1, 0).Deserialize(saved.Root(), setting);
  CHECK(setting["layer"].Int() == 2);

  SUBCASE("A cage over it takes the damage for it, unless a vacuum comes") {
    level.Place("TestCage", 1, 0);
    CHECK(hit(HitReason::Unknown) == 2);
    CHECK(shown() == "crate_2");
    level.Place("TestCage", 1, 0);
    CHECK(hit(HitReason::Vacuum) == 2 + 6);
  }
  SUBCASE("The last layer counts more") {
    CHECK(hit(HitReason::BombExplosion) == 1);
    CHECK(hit(HitReason::BombExplosion) == 3);
    CHECK(!crate);
  }
}
