/*
 * Draws small boards as rows of letters, lets time pass with Run or Settle, and reads them back to
 * see what fell, landed or came in. Rows are written from the top down while slots count y from
 * the bottom, so At(0, 0) is the first letter of the last row. Some cases go through many frame
 * lengths, as the result must not depend on them, and chance is seeded where it decides the way.
 */
#include "BoardFixture.h"
#include "board/DropSlot.h"
#include "board/Project.h"
#include "board/SimpleChip.h"
#include "board/SlotGenerator.h"
#include "board/Teleport.h"
#include "engine/Classes.h"
#include "engine/Random.h"

namespace {

struct CountedChip : SimpleChip {
  void OnLand() override { ++landings; }
  int landings = 0;
};
struct Balloon final : IChip, IDropItem {};
// Its lid lies over its picture.
struct Chest final : IChip {
  void SetSorting() override { lidOrder = slot->SortingOrder() + 1; }
  int lidOrder = 0;
};

}  // namespace

template struct Registered<CountedChip>;
template struct Registered<Balloon>;
template struct Registered<Chest>;

TEST_CASE("Chips fall any distance at any frame rate, and land once") {
  for (const float rate : {24.f, 30.f, 31.f, 45.f, 59.9f, 60.f, 75.f, 90.f, 120.f, 144.f, 240.f})
    for (int cells = 1; cells <= 12; ++cells) {
      CAPTURE(rate);
      CAPTURE(cells);
      Board board;
      board.Register<CountedChip>("Counted");
      board.Draw(Rows(static_cast<std::size_t>(cells) + 1, "."));
      auto* chip = board.Place("Counted", 0, cells)->As<CountedChip>();
      const float seconds = board.Settle(1 / rate);

      CHECK(board.At(0, 0).chip == chip);
      CHECK(chip->object->LocalPosition() == Vector2());
      CHECK(chip->landings == 1);
      CHECK(chip->velocity == 0);
      // It starts with 4 units a second and gains 20 each second up to 17.
      const float way = static_cast<float>(cells) * 0.7f, gain = 0.65f, wayOfGain = 4 * gain + 10 * gain * gain;
      // Solves 4t + 10t² = way while the chip gains speed, and adds the rest at 17 after 0.65
      // seconds and 6.825 units. Five cells are 3.5 units and take (-4 + sqrt(156)) / 20, about
      // 0.42 seconds; twelve are 8.4 and take 0.65 + 1.575 / 17, about 0.74. With scale(1) the
      // tolerance stays above a tenth of a second, for a single cell takes only 0.13, and a frame
      // at rate 24 is already 0.04.
      const float expected = way < wayOfGain ? (-4 + std::sqrt(16 + 40 * way)) / 20 : gain + (way - wayOfGain) / 17;
      CHECK(seconds == doctest::Approx(expected).epsilon(0.1).scale(1));
    }
}

TEST_CASE("What falls where") {
  struct Case {
    const char* what;
    Rows before, after;
  };
  // A space is a hole in the board, # a stone, o a bubble and R a red chip within one. The sofa is
  // two cells wide: it is drawn as S with its other half left empty, and read back as SS.
  const std::vector<Case> cases{
      {"a whole column, in order", {"r", "g", ".", "b", "."}, {".", ".", "r", "g", "b"}},
      {"never sideways", {"rg", ".#", ".."}, {".g", ".#", "r."}},
      {"over a hole in the board", {"r", " ", " ", "."}, {".", " ", " ", "r"}},
      {"stones and what lies on them stay", {"r", "#", "."}, {"r", "#", "."}},
      {"a cage keeps its chip and what is above", {"r", "G", "."}, {"r", "G", "."}},
      {"through bubbles", {"r", "o", "."}, {".", "o", "r"}},
      {"and into them", {"r", "o"}, {".", "R"}},
      {"a sofa as one, with what lies on it", {"rg", "S.", "..", ".."}, {"..", "..", "rg", "SS"}},
      {"it needs room for both halves", {"S.", "..", "r."}, {"..", "SS", "r."}},
      {"also below a hole", {"S.", ". ", ".."}, {"..", ". ", "SS"}},
  };
  for (const Case& one : cases) {
    CAPTURE(one.what);
    Board board;
    board.Draw(one.before);
    board.Settle();
    CHECK(board.Read() == one.after);
  }
}

TEST_CASE("A column drops as one stack, new chips too, whatever was made first") {
  for (const float rate : {20.f, 30.f, 41.f, 60.f, 90.f, 144.f}) {
    CAPTURE(rate);
    Board board;
    // As fast as falling gets, so all chips keep one speed from the start, and a gap can only come
    // from the order or time in which they are moved.
    Project::main->chip_start_velosity = 17;
    board.Register<SlotGenerator>("Generator");
    board.Draw(Rows(9, "."));
    // From the top down, so the upper chips are older than those they follow; the generator adds
    // the other four of the nine.
    for (int y = 8; y > 3; --y) board.Place("SimpleChip", 0, y);
    SlotContent setting;
    board.Place("Generator", 0, 8)->As<SlotGenerator>()->OnSetupByContentInfo(&board.At(0, 8), setting);
    float widest = 0;
    for (int frame = 0; frame < 60; ++frame) {
      board.Run(1 / rate, 1 / rate);
      const IChip* below = nullptr;
      // Counts on the slots of the column being listed from the bottom up; below is then the next
      // chip down, even across empty slots.
      for (const Slot* slot : *Slot::all) {
        if (below && slot->chip)
          widest = std::max(widest, slot->chip->object->Position().y - below->object->Position().y);
        if (slot->chip) below = slot->chip;
      }
    }
    CHECK(ILiveContent::Count<SimpleChip>() == 9);
    CHECK(widest == doctest::Approx(0.7f).epsilon(0.03));
  }
}

TEST_CASE("What falls sorts all its parts into each slot that it passes") {
  Board board;
  board.Register<Chest>("Chest");
  board.Draw({".", ".", "."});
  const auto* chest = board.Place("Chest", 0, 2)->As<Chest>();
  for (int frame = 0; frame < 60; ++frame) {
    board.Run(0.01f, 0.01f);
    // The sorting has to follow when slot changes, and not wait for the landing, so each frame is
    // checked.
    if (chest->slot != &board.At(0, 2)) CHECK(chest->lidOrder == chest->slot->SortingOrder() + 1);
  }
  CHECK(chest->slot == &board.At(0, 0));
}

TEST_CASE("Chips under a floor are hidden until it goes") {
  Board board;
  board.rule->mode = PlayingMode::Matching;
  board.Draw({"rS."});
  const auto isShown = [&board](int x) { return board.ChipAt(x, 0).object->LocalScale() == Vector2{1, 1}; };
  const auto cover = [&board](int x) {
    board.Place("Carpet", x, 0);
    board.Run(0.05f);
  };
  cover(0);
  cover(1);
  CHECK_FALSE(isShown(0));
  CHECK(isShown(1));  // half of it looks out
  cover(2);
  CHECK_FALSE(isShown(1));
  board.At(0, 0).block->Hide();
  board.Run(0.05f);
  CHECK(isShown(0));
}

TEST_CASE("Two ways to fall are taken by chance") {
  int left = 0;
  constexpr int times = 40;
  for (int i = 0; i < times; ++i) {
    Board board;
    // A seed of its own for each round makes the chance the same in every run of the test.
    Random::Seed(static_cast<std::uint64_t>(i));
    board.Draw({".r."});
    board.At(1, 0).falling = {{Side::Left, nullptr}, {Side::Right, nullptr}};
    board.At(1, 0).CulculateFallingSlot();
    // The side slots lead nowhere, so the chip stops where its first step took it.
    board.At(0, 0).falling = board.At(2, 0).falling = {};
    board.Settle();
    CHECK(board.Read() != Rows{".r."});
    left += board.At(0, 0).chip ? 1 : 0;
  }
  // Nine to 31 of the 40 must go left.
  CHECK(left > times / 5);
  CHECK(left < times * 4 / 5);
}

TEST_CASE("Nothing falls while something has to end first, or out of the mode for it") {
  Board board;
  board.Draw({"r", "#"});
  ISlotContent::gravityLockers->Add(&board.ChipAt(0, 0));
  board.At(0, 0).SetChip(nullptr);  // the stone goes, and with it the locker that it forgot
  const auto holds = [&] {
    board.Run(0.02f);
    return board.Read() == Rows{"r", "."};
  };
  // Each subcase runs the whole case again from the top, so each begins with the locked board.
  SUBCASE("a forgotten locker") {
    board.Run(0.1f);
    board.Settle();
    CHECK(board.Read() == Rows{".", "r"});
  }
  SUBCASE("a living one") {
    ISlotContent::gravityLockers->Add(&board.ChipAt(0, 1));
    board.Run(0.3f);
    CHECK(holds());
  }
  SUBCASE("another mode") {
    board.rule->mode = PlayingMode::Wait;
    board.Run(0.3f);
    CHECK(holds());
  }
}

TEST_CASE("An exit takes what can leave, and that is the end of its fall") {
  Board board;
  board.Register<DropSlot>("DropSlot");
  board.Register<Balloon>("Balloon");
  board.Draw({".", ".", "."});
  board.Place("DropSlot", 0, 1);
  ISlotContent* balloon = board.Place("Balloon", 0, 2);
  Ref<ISlotContent> collected;
  Project::onDropItemCollected.Add(board.rule, [&](ISlotContent* item) { collected = item; });
  const Ref<ISlotContent> alive = balloon;
  for (int i = 0; i < 60 && !collected; ++i) board.Run(0.01f);
  board.Run(0.1f);
  // The item is gone by now and the Ref reads as false; WasSet still knows that it once pointed to
  // one.
  CHECK(collected.WasSet());
  CHECK_FALSE(alive);
  CHECK(board.Read() == Rows{".", ".", "."});
}

TEST_CASE("Generators refill the board") {
  Board board;
  auto* generator = board.Register<SlotGenerator>("Generator");
  board.Draw({"..", "..", ".."});
  SlotContent setting;
  for (const int x : {0, 1})
    board.Place("Generator", x, 2)->As<SlotGenerator>()->OnSetupByContentInfo(&board.At(x, 2), setting);
  auto* charged = board.At(0, 2).GetModifier<SlotGenerator>();
  charged->charge = {ItemColor::Cyan, ItemColor::Green, ItemColor::Cyan};
  board.Run(0.1f);
  board.Settle();
  CHECK(ILiveContent::Count<SimpleChip>() == 6);
  // The charge is used up before chance decides, so these three cells are certain.
  CHECK(board.Read()[0][0] == 'c');
  CHECK(board.Read()[1][0] == 'g');
  CHECK(board.Read()[2][0] == 'c');

  charged->charge = {ItemColor::Red, ItemColor::Blue};
  XmlDocument saved("Generator");
  charged->Serialize(saved.Root());
  SlotContent restored;
  // The template turns the saved text into a setting instead of taking it for itself; the colours
  // are written as their numbers, Red as 0 and Blue as 2.
  generator->Deserialize(saved.Root(), restored);
  CHECK(restored["charge"].Text == "0;2");
}

TEST_CASE("Generators make special chips by probability and condition") {
  struct Rare final : IChip, IGeneratedWithProbability {};
  struct Wanted final : IChip, IGeneratedWithCondition {
    // Templates must not count here, or the condition would fail before the first one is made.
    bool GenerationCondition() const override { return Count<Wanted>() < 1; }
  };
  Board board;
  board.Register<SlotGenerator>("Generator");
  board.AddTemplate("Rare")->Add<Rare>();
  board.AddTemplate("Wanted")->Add<Wanted>();
  GeneratedChips& chips = GeneratedChips::Get();
  REQUIRE(chips.kinds.size() == 2);
  CHECK(chips.mainChip->object->name == "SimpleChip");
  CHECK(chips.Choose({0, 0}) == chips.mainChip);
  // Kinds with a condition stand before those with a probability, though Rare was added first.
  chips.kinds[0].condition[{1, 1}] = true;
  CHECK(chips.Choose({1, 1})->object->name == "Wanted");
  chips.kinds[1].probability[{0, 0}] = 1;
  CHECK(chips.Choose({0, 0})->object->name == "Rare");
}

TEST_CASE("A chip that something else brings to its place lands there") {
  Board board;
  board.Draw({"r"});
  IChip& chip = board.ChipAt(0, 0);
  chip.object->SetLocalPosition({0.5f, 0});
  board.Run(0.02f);
  // Being off the middle of its slot is enough to count as falling.
  CHECK(chip.falling);
  chip.object->SetLocalPosition({});
  board.Run(0.02f);
  CHECK_FALSE(chip.falling);
}

TEST_CASE("Teleports bring chips on, once their target is free") {
  Board board;
  board.Register<Teleport>("Teleport");
  board.Draw({"r  .", "g  ."});
  SlotContent setting;
  setting["target"].Coordinate = {3, 1};
  board.Place("Teleport", 0, 0)->As<Teleport>()->OnSetupByContentInfo(&board.At(0, 0), setting);
  board.Run(1);
  board.Settle();
  // The g goes to the top right and drops a row; r then falls into the teleport and follows as
  // soon as the target is free.
  CHECK(board.Read() == Rows{".  r", ".  g"});

  // One without a target is no use.
  SlotContent lost;
  board.Place("Teleport", 0, 1)->As<Teleport>()->OnSetupByContentInfo(&board.At(0, 1), lost);
  CHECK(board.At(0, 1).modifiers.empty());
}
