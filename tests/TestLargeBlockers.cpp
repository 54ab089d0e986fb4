/*
 * Plays tiny boards to show how blockers that fill several cells, act in groups or collect chips
 * react to matches, bombs, hits and vacuums. A case gives a board, the acts on it and the board
 * that must be left; a digit shows a blocker's state, and row 0 is the bottom one. CheckBlocker
 * takes such tables, while a test holds a BlockerLevel itself where it needs announcements,
 * colours, goals or single frames. Acts on one level add up, so their order matters.
 */
#include "BlockerFixture.h"
#include "board/BoardContents.h"
#include "board/Project.h"
#include "board/goals/CollectionGoal.h"
#include "engine/Engine.h"
#include "session/rules/MatchClickRule.h"

namespace {

// A listener to what counters of a kind are told.
std::string Announced(BlockerLevel& level, const std::string& acts) {
  std::string numbers;
  Project::onChipDestroyLayer.Add(level.rule, [&numbers](int left, const std::string& kind) {
    numbers += (numbers.empty() ? "" : " ") + kind + std::to_string(left);
  });
  level.Play(acts);
  // The listener writes into a local string, so it has to go before the return.
  Project::onChipDestroyLayer.Remove(level.rule);
  return numbers;
}

}  // namespace

TEST_CASE("Cups fall one by one") {
  // One digit is drawn, but four cells are read back. Two red chips touch the cup, 9 - 2 = 7; in
  // the next case one of them meets just its corner, which leaves 8.
  CheckBlocker("Cup", {{"each chip beside them takes one", {"rrg", "9..", "..."}, "tap 0 2", {"...", "77.", "77g"}},
                       {"none at a corner", {"..r", "9.r", "..g"}, "tap 2 2", {"...", "88.", "88g"}},
                       {"a bomb one for each cell", {"9.", "..", "@g"}, "tap 0 0", {"77", "77", ".."}}});
  BlockerLevel level("Cup", {"9.9.", "...."});
  // Both cups are counted together: 18 - 1 = 17, then the vacuum takes the second cup's 9 at once
  // and 8 is told twice.
  CHECK(Announced(level, "hit 0 1 vacuum 2 0") == "Cup17 Cup8 Cup8");
}

TEST_CASE("Lamps break by their colour") {
  CheckBlocker("LavaLamp",
               {{"one lamp of that colour a match", {"rr", "3.", ".."}, "tap 0 2", {"..", "22", "22"}},
                {"if there is one", {"pp", "3.", ".."}, "tap 0 2", {"..", "33", "33"}},
                {"a bomb breaks one", {"3.", "..", "@g"}, "tap 0 0", {"22", "22", ".."}},
                {"the last one takes the stand along", {"r.", "r.", "1.", ".."}, "tap 0 2", {"..", "..", "..", ".."}}});
  BlockerLevel level("LavaLamp", {"3.2.", "...."});
  CHECK(Announced(level, "hit 0 1 vacuum 0 1 hit 2 0") == "LavaLamp4 LavaLamp2 LavaLamp2 LavaLamp1");
}

TEST_CASE("Pieces that touch go together") {
  // Five hits use up one piece. Those joined to it by their sides go too, with strips left, but
  // the piece at 3 1 meets 2 0 only by a corner and stays.
  const std::string fiveHits = "hit 0 1 hit 0 1 hit 0 1 hit 0 1 hit 0 1";
  CheckBlocker("Wallpaper", {{"a match tears one strip", {"5r", "gr"}, "tap 1 0", {"4.", "g."}},
                             {"the last strip of one takes all", {"55.5", "g55."}, fiveHits, {"...5", "g..."}}});
  CheckBlocker("WoodConveyor", {{"a piece breaks and stays", {"22r", ".gr"}, "tap 2 0 blast 1 1", {"29.", ".g."}},
                                {"until all are broken", {"22r", "2.r"}, "tap 2 0 hit 0 1 hit 0 0", {"...", "..."}},
                                {"corners don't join", {"2.", ".2"}, "hit 0 1", {"..", ".2"}}});

  BlockerLevel level("WoodConveyor", {"22."});
  CHECK(Announced(level, "hit 0 0") == "WoodConveyor1");
  // One that comes later stands for itself.
  BoardContents::Add(Content::GetTemplate<ISlotContent>("WoodConveyor"), &level.At(2, 0));
  // The new piece touches the 2 but isn't of its group, so a single hit removes it.
  level.Play("hit 2 0");
  CHECK(level.Read() == Rows{"92."});
}

TEST_CASE("Wallpaper can come down from two sides, a frame apart") {
  BlockerLevel level("Wallpaper", {"555."});
  level.Play("hit 0 0 hit 0 0 hit 0 0 hit 0 0 hit 2 0 hit 2 0 hit 2 0 hit 2 0");
  // Both ends are down to one strip. This hit goes straight to the slot, so that one frame, run by
  // hand, lies between it and the next.
  level.At(0, 0).HitAndScore();
  Engine::Frame(0.02f);
  level.Play("hit 2 0");
  CHECK(level.Read() == Rows{"...."});
}

TEST_CASE("A vacuum cleaner fills with chips of its colour and sweeps its line") {
  BlockerLevel level("VacuumCleaner", {"g3.gb", "rrgbg"});
  const ItemColor red = level.ChipAt(0, 0).As<IColored>()->color;
  level.ChipAt(1, 1).Repaint(red);
  level.Place("TestCage", 3, 1);

  level.Play("tap 0 0");
  CHECK(level.Read() == Rows{".11Gb", "g.gbg"});
  level.Play("hit 1 1");  // not full yet
  CHECK(level.Read() == Rows{".11Gb", "g.gbg"});
  // Two red chips brought 3 down to 1; this third one fills the cleaner, which then clears the
  // caged chip too.
  level.ChipAt(3, 0).Repaint(red);
  level.Play("blast 3 0");
  CHECK(level.Read() == Rows{".....", "g.g.g"});
}

TEST_CASE("A vacuum cleaner that comes into a deep level's window fills too") {
  BlockerLevel level("VacuumCleaner", {"ggrb", "rrbg", "gbrr", "brgb", "1.gb"});
  level.ChipAt(0, 0).Repaint(level.ChipAt(0, 3).As<IColored>()->color);
  SessionInfo& session = level.Session();
  session.design.deep = true;
  session.design.deepHeight = 5;
  session.design.fieldSize.y = 3;
  // The window covers rows 2 to 4, so the cleaner in row 0 is still below it.
  session.deepIndex = 2;
  session.activeArea = {{0, 2}, session.design.fieldSize};
  Slot::CalculateActiveSlots();
  session.rule->needToFilledChipList.clear();
  auto* goal = Content::Emit<CollectionGoal>("CrateGoal");
  goal->target = Content::GetTemplate<ISlotContent>("VacuumCleaner");
  session.goals = {goal};

  level.Play("tap 0 4");
  CHECK(session.deepIndex == 0);
  level.Played<MatchClickRule>().Tap(&level.At(2, 2));
  level.RunUntil(PlayingMode::Wait, 5);  // the level is won now
  CHECK(!ILiveContent::Contains<INeedToFilled>());
}

TEST_CASE("Toasters and mixers feed their goals") {
  for (const std::string kind : {"Toaster", "ConcreteMixer"}) {
    CAPTURE(kind);
    BlockerLevel level(kind, {"1rg1", "rrgg"}, 2);
    ILevelGoal& goal = *level.Session().goals.back();
    level.Play("tap 1 0");
    CHECK(goal.GetCurrentTargetLeft() == 1);
    level.Play("blast 3 1");
    CHECK(goal.GetCurrentTargetLeft() == 0);
    // A fed toaster stays on the board, a mixer goes.
    CHECK(level.Read()[0] == (kind == "Toaster" ? "1.g1" : "..g."));
  }
}
