/*
 * Sets off single bombs on drawn boards and compares what is left, then looks at the pace of rays,
 * objects wider than a cell, the counting of power-ups, and saved colours. Nothing falls here, so
 * a hole in the result is exactly a cell that was cleared. A test draws the board, explodes the
 * bomb at a cell and runs time until no lock on gravity is left. Cells count from the lower left,
 * while rows are listed from the top.
 */
#include "BoardFixture.h"
#include "board/GameStatus.h"
#include "board/bombs/CrossGrayBomb.h"

namespace {

// The game's own bombs on a board where nothing falls.
struct BombBoard : Board {
  BombBoard() {
    UseGameTemplates();
    rule->mode = PlayingMode::Matching;
  }
  // All coloured bombs are red.
  void Draw(const Rows& rows) {
    Board::Draw(rows);
    for (Slot* slot : *Slot::all)
      if (slot->chip && slot->chip->As<IBomb>()) slot->chip->Repaint(ItemColor::Red);
  }
  // The cast to a reference throws if the cell holds no bomb, so a wrongly drawn case fails at
  // once.
  void SetOff(int2 cell) { dynamic_cast<IBomb&>(ChipAt(cell.x, cell.y)).Explode(); }
  // What was hit last still has to begin.
  float RunUntilQuiet() {
    float time = 0;
    // Five frames in a row without a lock, 0.1 s, count as quiet, and one lock starts the count
    // again. The limit of 10 seconds ends a run that doesn't settle, which the check for less than
    // 5 then reports.
    for (int quiet = 0; quiet < 5 && time < 10; time += 0.02f) {
      Run(0.02f, 0.02f);
      quiet = ISlotContent::gravityLockers->IsEmpty() ? quiet + 1 : 0;
    }
    return time;
  }
};

}  // namespace

TEST_CASE("What bombs hit") {
  struct Case {
    std::string what;
    int2 bomb;
    Rows before, after;
  };
  // The chain "one sets off another" runs like this: the rocket at 0 0 clears the lowest row and
  // meets the upright one at 2 0, whose ray reaches the bomb at 2 1. That bomb takes columns 1 to
  // 3, so only the two g of column 0 are left.
  const std::vector<Case> cases{
      {"a level rocket", {1, 1}, {"rgbr", "g-rb", "bgrg"}, {"rgbr", "....", "bgrg"}},
      {"an upright rocket", {1, 1}, {"rgb", "g|r", "bgr"}, {"r.b", "g.r", "b.r"}},
      {"a bomb", {2, 2}, {"rgbrr", "gr@gb", "bgrgg", "rgbgr"}, {"r...r", "g...b", "b...g", "rgbgr"}},
      {"a bomb in a corner", {0, 0}, {"rgb", "gbr", "@gr"}, {"rgb", "..r", "..r"}},
      {"the swap rule's lines", {1, 0}, {"rgb", "g=b"}, {"rgb", "..."}},
      {"upright", {1, 0}, {"rgb", "g!b"}, {"r.b", "g.b"}},
      {"and crossed", {1, 1}, {"rgb", "g+b", "bgr"}, {"r.b", "...", "b.r"}},
      {"rays go on over holes and stones", {0, 0}, {"-g #r"}, {".. #."}},
      {"a cage takes one hit for its chip", {0, 0}, {"-Rg"}, {".r."}},
      {"for a bomb too", {1, 0}, {"RGR", "G@R"}, {"rgr", "g.r"}},
      {"a battery takes the plain chips of its colour", {0, 1}, {"rgR", "%r=", "grg"}, {".gR", "..=", "g.g"}},
      {"the colour bomb all that shows its colour", {0, 0}, {"rgR", "xrg"}, {".gR", "..g"}},
      {"one sets off another", {0, 0}, {"grgr", "gr@r", "-g|b"}, {"g...", "g...", "...."}},
      {"also one that was hit before", {0, 0}, {"@@@@g"}, {"....."}},
  };
  for (const Case& one : cases) {
    CAPTURE(one.what);
    BombBoard board;
    board.Draw(one.before);
    board.SetOff(one.bomb);
    CHECK(board.RunUntilQuiet() < 5);
    CHECK(board.Read() == one.after);
  }
}

TEST_CASE("Rays run a cell each 0.06 seconds and end at the board's window") {
  BombBoard board;
  board.Draw({"ggg-ggg"});
  SessionInfo::current->activeArea.size.x = 6;
  // Changing the size alone isn't enough; the active slots have to be worked out again. Column 6
  // is then outside, and its g is still there at the end.
  Slot::CalculateActiveSlots();
  board.SetOff({3, 0});
  std::vector<std::string> seen;
  for (int frame = 0; frame < 60; ++frame) {
    // Steps of 0.01 s are finer than the 0.06 s that a ray needs for a cell, so no stage is
    // skipped.
    board.Run(0.01f, 0.01f);
    if (const std::string row = board.Read()[0]; seen.empty() || row != seen.back()) seen.push_back(row);
  }
  // The rocket itself stays visible until its longer ray, three cells to the left, is done.
  CHECK(seen == Rows{"ggg-ggg", "gg.-.gg", "g..-..g", "...-..g", "......g"});
}

TEST_CASE("A ray hits what lies across several of its cells once, and floors over the rest of it") {
  for (const bool isOnRay : {true, false}) {
    CAPTURE(isOnRay);
    BombBoard board;
    board.Draw(isOnRay ? Rows{"gggg", "-S.g", "gggg"} : Rows{"gS.g", "-ggg", "gggg"});
    const int row = isOnRay ? 1 : 2;
    auto* sofa = board.ChipAt(1, row).As<TestSofa>();
    // The carpet lies under the sofa's second cell, not the one it is drawn at.
    auto* carpet = board.Place("Carpet", 2, row)->As<TestCarpet>();
    // With this offset the rays also sweep the rows above and below: those lose columns 1 to 3,
    // and only the g in column 0 stay.
    board.ChipAt(0, 1).As<CrossGrayBomb>()->offset = 1;
    board.SetOff({0, 1});
    board.RunUntilQuiet();
    CHECK(sofa->hits == 1);
    // The floor under the sofa is hit in the ray's own row, but not in a row at its side.
    CHECK(carpet->hits == (isOnRay ? 1 : 0));
    CHECK(board.Read() == (isOnRay ? Rows{"g...", ".SS.", "g..."} : Rows{"gSS.", "....", "g..."}));
  }
}

TEST_CASE("Power-ups count when they go off, but not in the bonus of a won level") {
  for (const bool inBonus : {false, true}) {
    CAPTURE(inBonus);
    BombBoard board;
    // A new session comes first, so that the counts below are those of this board alone.
    GameStatus::Instance().NewGameSession();
    board.Draw({"-|@%="});
    board.rule->targetIsReached = inBonus;
    board.SetOff({0, 0});
    board.RunUntilQuiet();
    for (const Status status : {Status::destroy_power_up, Status::generate_keys}) {
      CAPTURE(EnumName(status));
      // The first rocket's ray sets off the other four, so one explosion counts five times, or not
      // at all in the bonus.
      CHECK(GameStatus::Instance().CurrentSessionStatus()[status] == (inBonus ? 0 : 5));
    }
  }
}

TEST_CASE("Coloured bombs keep their colour in a saved level, and find one of their own") {
  for (const char* name : {"HorizontalLineBomb", "ColorBomb", "BatteryBomb"}) {
    CAPTURE(std::string(name));
    BombBoard board;
    board.Draw({".."});
    auto* first = board.Place(name, 0, 0);
    first->As<INeedToBeSetup>()->OnSetup(first->slot);
    CHECK(ItemColorUtils::IsPhysicalColor(board.At(0, 0).Color()));

    // A fixed colour replaces the one that setup chose, so the check at the end knows what to
    // expect.
    first->Repaint(ItemColor::Purple);
    XmlDocument saved(name);
    first->Serialize(saved.Root());
    SlotContent setting;
    // The template does the reading and the setting carries the colour, so the second bomb gets it
    // through its setup alone.
    Content::GetTemplate<ISlotContent>(name)->Deserialize(saved.Root(), setting);
    auto* second = board.Place(name, 1, 0);
    second->As<INeedToBeSetup>()->OnSetupByContentInfo(second->slot, setting);
    CHECK(board.At(1, 0).Color() == ItemColor::Purple);
  }
}
