/*
 * Plays short moves on small drawn boards and compares the rows that are left, one blocker kind
 * after another. A case holds a description, the rows from top to bottom, the moves, and the rows
 * expected after everything has fallen. Cells in moves are given as x and y, counted from the
 * lower left corner. A digit in a drawing stands for a blocker and its state, a capital letter for
 * one with a colour. The later tests look at colours, generation and saving directly, without
 * comparing rows.
 */
#include "BlockerFixture.h"
#include "board/BoardContents.h"
#include "board/blockers/PaperLantern.h"

TEST_CASE("Blockers that go with one hit") {
  CheckBlocker("IronCrate", {{"a match does nothing to it", {"1r", ".r"}, "tap 1 0", {"1.", ".."}},
                             {"a bomb breaks it", {"1g", "@r"}, "tap 0 0", {"..", ".."}}});
  // Unlike the iron crate above, which hangs over the emptied cell, this one falls: the 1 is in
  // the lower row afterwards.
  CheckBlocker("PiggyBank", {{"a match does nothing to it", {"1r", ".r"}, "tap 1 0", {"..", "1."}},
                             {"a bomb breaks it", {"1g", "@r"}, "tap 0 0", {"..", ".."}}});
  // In the last case the match in column 2 breaks the stone at 1 0, and the g above drops into its
  // place. The stone at 0 0 touches only the broken one and stays, so breaking doesn't spread.
  CheckBlocker("StoneChip", {{"a match beside it", {"1r", "gr"}, "tap 1 0", {"..", "g."}},
                             {"or a rocket", {"1|g"}, "tap 1 0", {"..g"}},
                             {"but no other stone", {"1gr", "11r"}, "tap 2 0", {"1..", "1g."}}});
  CheckBlocker("GiftBox", {{"a match beside it", {"1r", "gr"}, "tap 1 0", {"..", "g."}},
                           {"but no rocket", {"1|g"}, "tap 1 0", {"1.g"}}});
  CheckBlocker("Cactus", {{"nothing breaks it", {"1r", "gr"}, "tap 1 0 blast 0 1 vacuum 0 1", {"1.", "g."}}});
  // The cactus is drawn once, at its upper left cell, but read back in all four that it fills.
  // With the pair below gone it sinks by one row.
  CheckBlocker("BigCactus", {{"it sinks in one piece", {"1.", "..", "rr"}, "tap 0 0", {"..", "11", "11"}}});
}

TEST_CASE("Blockers that break by their colour") {
  // The crate stays where it is while the b beside it falls. The gift box below falls along with
  // it.
  CheckBlocker("ColorCrate", {{"another colour", {"Gb", "rr"}, "tap 0 0", {"G.", ".b"}},
                              {"its own", {"Rb", "rr"}, "tap 0 0", {"..", ".b"}},
                              {"a bomb needs none", {"Rb", "@r"}, "tap 0 0", {"..", ".."}}});
  CheckBlocker("ColorGiftBox", {{"another colour", {"Gb", "rr"}, "tap 0 0", {"..", "Gb"}},
                                {"its own", {"Rb", "rr"}, "tap 0 0", {"..", ".b"}}});
  // The colour moves on after the match has been judged: R beside a green pair survives and is G
  // afterwards, while R beside a red pair breaks.
  CheckBlocker("PaperLantern", {{"its colour changes with each move", {"Rb", "gg"}, "tap 0 0", {"..", "Gb"}},
                                {"the one that it shows counts", {"Rb", "rr"}, "tap 0 0", {"..", ".b"}},
                                {"after the last comes the first", {"Cb", "gg"}, "tap 0 0", {"..", "Rb"}}});
  // Three pairs lie on top of each other beside the vase, so each tap at 1 0 brings the next one
  // down to it. Red colours it, green does nothing, and the second red breaks it.
  const Rows column{".r", ".r", ".g", ".g", ".r", "2r"};
  CheckBlocker("Vase",
               {{"any match colours it", column, "tap 1 0", {"..", "..", ".r", ".r", ".g", "1g"}},
                {"then another does nothing", column, "tap 1 0 tap 1 0", {"..", "..", "..", "..", ".r", "1r"}},
                {"and its own breaks it", column, "tap 1 0 tap 1 0 tap 1 0", {"..", "..", "..", "..", "..", ".."}},
                {"a bomb spares it once", {"2r.", "gr@"}, "tap 2 0", {"2..", "g.."}}});
}

TEST_CASE("Blockers that change after each move") {
  // The pair tapped at 3 0 is too far off to hit the box, so that move passes without a hit and
  // the 1 goes back to 2.
  for (const std::string kind : {"JewelleryBox", "CuckooClock"})
    CheckBlocker(kind, {{"the first hit opens it", {"2r.g", "br.g"}, "tap 1 0", {"1..g", "b..g"}},
                        {"without another it closes", {"2r.g", "br.g"}, "tap 1 0 tap 3 0", {"2...", "b..."}},
                        {"which would break it", {".g", ".g", ".r", "2r"}, "tap 1 0 tap 1 0", {"..", "..", "..", ".."}},
                        {"a bomb that goes beside it does nothing", {"2|r"}, "tap 1 0", {"2.r"}}});
  // The safe is drawn as 1 whether open or shut, so only a hit tells the difference. It changes
  // after the move, so the first match beside it finds it closed and the second finds it open.
  CheckBlocker("CoinSafe",
               {{"closed, nothing opens it", {"1r", "gr"}, "blast 0 1", {"1r", "gr"}},
                {"but a vacuum", {"1r", "gr"}, "vacuum 0 1", {".r", "gr"}},
                {"after a move it is open", {".g", ".g", ".r", "1r"}, "tap 1 0 tap 1 0", {"..", "..", "..", ".."}},
                {"and after the next closed", {"1r.g", "br.g"}, "tap 1 0 tap 3 0 blast 0 1", {"1...", "b..."}}});
}

TEST_CASE("A gift box keeps the colour that it is made in, a crate doesn't") {
  for (const bool isKept : {true, false}) {
    CAPTURE(isKept);
    BlockerLevel level(isKept ? "ColorGiftBox" : "ColorCrate", {"."});
    // Emptied first, so that blue is the only colour in play and any colour that goes through the
    // mask must come out as blue.
    level.Session().colorMask = {};
    level.Session().colorMask[ItemColor::Red] = ItemColor::Blue;
    auto* original = Content::GetTemplate<ISlotContent>(isKept ? "ColorGiftBox" : "ColorCrate");
    BoardContents::Add(original, &level.At(0, 0), ItemColor::Yellow);
    CHECK(level.At(0, 0).Color() == (isKept ? ItemColor::Yellow : ItemColor::Blue));
    // A universal colour isn't one that the gift box could keep, so both kinds take theirs from
    // the mask.
    BoardContents::Add(original, &level.At(0, 0), ItemColor::Universal);
    CHECK(level.At(0, 0).Color() == ItemColor::Blue);
  }
}

TEST_CASE("A lantern shows every colour also where one is in play twice") {
  BlockerLevel level("PaperLantern", {"R"});
  // Two keys lead to red. Going through the keys would show red twice in a row; the lantern has to
  // go from red to blue and back.
  level.Session().colorMask = {
      {ItemColor::Red, ItemColor::Red}, {ItemColor::Green, ItemColor::Red}, {ItemColor::Blue, ItemColor::Blue}};
  auto* lantern = level.ChipAt(0, 0).As<PaperLantern>();
  lantern->Repaint(ItemColor::Red);
  for (const ItemColor next : {ItemColor::Blue, ItemColor::Red}) {
    lantern->AfterMove();
    CHECK(lantern->color == next);
  }
}

TEST_CASE("New ones come as long as the goal wants more than there are") {
  for (const std::string kind : {"GiftBox", "ColorGiftBox", "LightBulb", "PaperLantern"})
    for (const int asked : {0, 2, 3}) {
      CAPTURE(kind);
      CAPTURE(asked);
      const BlockerLevel level(kind, {"2.2"}, asked);
      const auto* generated = Content::GetTemplate<ISlotContent>(kind)->As<IGeneratedWithCondition>();
      // The board holds two, so a goal of 2 is already covered and only 3 asks for more.
      CHECK(generated->GenerationCondition() == (asked > 2));
    }
}

TEST_CASE("Blockers stay as they are in a saved level") {
  struct Case {
    std::string kind, drawn, acts, another;
  };
  // The safe has a 1 in both drawings. What differs is that the tap has opened the first one, so
  // this row covers a state that the drawing doesn't show.
  const std::vector<Case> cases{{"Crate", "3..", "hit 0 0", "1"},    {"LavaLamp", "3..", "", "5"},
                                {"ColorCrate", "P..", "", "R"},      {"PaperLantern", "P..", "", "R"},
                                {"CoinSafe", "1rr", "tap 1 0", "1"}, {"VacuumCleaner", "7..", "", "1"}};
  for (const Case& one : cases) {
    CAPTURE(one.kind);
    const auto save = [](const BlockerLevel& level) {
      XmlDocument saved("slot");
      level.ChipAt(0, 0).Serialize(saved.Root());
      return saved.Write();
    };
    std::string saved;
    {
      BlockerLevel level(one.kind, {one.drawn});
      level.Play(one.acts);
      saved = save(level);
    }
    BlockerLevel level(one.kind, {one.another + ".."});
    // The two must differ beforehand, or the comparison at the end would prove nothing.
    CHECK(save(level) != saved);
    SlotContent setting;
    // Reading comes before setup: it fills the setting that the setup is then given.
    level.ChipAt(0, 0).Deserialize(XmlDocument::Parse(saved).Root(), setting);
    level.ChipAt(0, 0).As<INeedToBeSetup>()->OnSetupByContentInfo(&level.At(0, 0), setting);
    CHECK(save(level) == saved);
  }
}
