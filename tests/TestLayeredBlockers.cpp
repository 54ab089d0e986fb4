/*
 * Checks blockers that lose layers: what takes a layer, whether they fall, and what they score,
 * show, save or leave behind. Tables of boards before and after cover the plain reactions through
 * CheckBlocker. The other tests play on a BlockerLevel and look at the scene objects, the returned
 * scores or the listeners. In those, time has to run after a hit before pictures and positions are
 * looked at.
 */
#include "BlockerFixture.h"
#include "board/Project.h"
#include "engine/Sprite.h"
#include "engine/SpriteRenderer.h"

TEST_CASE("Crates lose a layer to each match beside them, and to each hit") {
  // The three red chips that touch the crate belong to one match, so 3 becomes 2. The red chip
  // above it touches the crate as well, but isn't joined to the others and stays.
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
    // A date of its own makes each hit count as a new match, not as more of the last one.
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
  // What is saved must be the layers left, 2, and not the 3 it began with.
  level.ChipAt(1, 0).Serialize(saved.Root());
  level.ChipAt(1, 0).Deserialize(saved.Root(), setting);
  CHECK(setting["layer"].Int() == 2);

  // Subcases run the test anew from its top, so both begin with a crate that has two layers.
  SUBCASE("A cage over it takes the damage for it, unless a vacuum comes") {
    level.Place("TestCage", 1, 0);
    CHECK(hit(HitReason::Unknown) == 2);
    CHECK(shown() == "crate_2");
    level.Place("TestCage", 1, 0);
    // The vacuum goes through the cage, for 2, and takes both layers below for 6, where single
    // hits give 1 + 3.
    CHECK(hit(HitReason::Vacuum) == 2 + 6);
  }
  SUBCASE("The last layer counts more") {
    CHECK(hit(HitReason::BombExplosion) == 1);
    CHECK(hit(HitReason::BombExplosion) == 3);
    CHECK(!crate);
  }
}

TEST_CASE("Blockers with layers that differ from crates") {
  CheckBlocker("Pineapple", {{"it falls", {"3", "r", "r"}, "tap 0 0", {".", ".", "2"}}});
  CheckBlocker("Durian", {{"matches do nothing at first", {"2r", "gr"}, "tap 1 0", {"2.", "g."}},
                          {"but after a direct hit", {"2r", "gr"}, "hit 0 1 tap 1 0", {"..", "g."}}});
  CheckBlocker("TeaCup", {{"in its box it stands", {"2", "."}, "", {"2", "."}},
                          {"as a cup it falls", {"2", "."}, "hit 0 1", {".", "1"}},
                          {"nothing sticks where it was", {"r", "2", "."}, "vacuum 0 1", {".", ".", "r"}}});
  // Once open, the bucket stays at the top although both chips below it are gone.
  CheckBlocker("PaintBucket",
               {{"closed it falls", {"2", "."}, "", {".", "2"}},
                {"open it sticks", {"2r", "gr", "gb"}, "tap 1 1 hit 0 1 hit 0 0", {"1.", "..", ".b"}},
                {"nothing sticks where it was", {"b", "2", "g"}, "hit 0 1 hit 0 1 hit 0 0", {".", ".", "b"}}});
  // The green chips fall to where the red ones were, so the second tap strikes the bulb from the
  // same side.
  CheckBlocker("LightBulb", {{"two hits", {".g", ".g", ".r", "2r"}, "tap 1 0 tap 1 0", {"..", "..", "..", ".."}}});
  // The bomb reaches two of the bank's cells but takes just one layer, unlike with a cup.
  CheckBlocker("GiantPiggyBank", {{"matches do nothing", {"3.r", "..r"}, "tap 2 0", {"33.", "33."}},
                                  {"a bomb hits it once", {"3.", "..", "@g"}, "tap 0 0", {"22", "22", ".."}}});
}

TEST_CASE("A chest leaves its power-up and counts once") {
  const std::map<Booster, char> bombs{{Booster::Battery, '%'},
                                      {Booster::Bomb, '@'},
                                      {Booster::HorizontalRocket, '-'},
                                      {Booster::VerticalRocket, '|'},
                                      {Booster::Random, '\0'}};
  // The sign is what the board must show after three hits. A zero sign stands for a random
  // booster, where one of the four signs will do.
  for (const auto& [booster, sign] : bombs) {
    CAPTURE(sign);
    BlockerLevel level("TreasureChest", {"3"});
    SlotContent setting;
    setting["booster"].Booster = booster;
    level.ChipAt(0, 0).As<INeedToBeSetup>()->OnSetupByContentInfo(&level.At(0, 0), setting);
    int counted = 0;
    Project::onSlotContentPrepareToDestroy.Add(level.rule, [&counted](ISlotContent*) { ++counted; });
    level.Play("hit 0 0 hit 0 0 hit 0 0");
    CHECK(counted == 1);
    const char left = level.Read()[0][0];
    CHECK((sign ? left == sign : std::string_view("%@-|").find(left) != std::string_view::npos));
  }
}

TEST_CASE("The nut on a bolt climbs with each hit") {
  BlockerLevel level("BoltNut", {"4"});
  const Ref<SceneObject> nut = level.ChipAt(0, 0).object->FindBelow("Nut");
  // Three hits lift the nut to 0.125, 0.25 and 0.375; the fourth one, below, removes the blocker.
  for (int hits = 1; hits <= 3; ++hits) {
    level.Play("hit 0 0");
    level.Run(0.2f);
    CHECK(nut->LocalPosition().y == doctest::Approx(0.125 * hits));
  }
  level.Play("hit 0 0");
  CHECK(level.Read() == Rows{"."});
}
