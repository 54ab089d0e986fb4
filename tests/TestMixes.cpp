/*
 * Lays out small boards as rows of letters, sets off a mix of two bombs by a tap or a swap, and
 * compares the board with the expected rows. MixLevel switches gravity off, so that the holes stay
 * where the mix made them. The last two tests go below the rules: they prepare an IChipMix by hand
 * with a chip that notes who mixed with whom, or fails. Those need no level, only a Board.
 */
#include <algorithm>

#include "LevelFixture.h"
#include "board/GameStatus.h"
#include "board/bombs/IChipMix.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "session/rules/MatchClickRule.h"
#include "session/rules/MatchThreeSwapRule.h"

using enum PlayingMode;

namespace {

// A level by one of the game's own rules in which nothing falls, so that the patterns stay to be seen.
struct MixLevel : Level {
  // The templates must be there before the rule can be looked up by its name. The goal of one y
  // isn't on most boards here, so mixes there can't end the level.
  MixLevel(const Rows& rows, const char* ruleName) : Level(rows) {
    UseGameTemplates();
    design.type = Content::GetTemplate<LevelRule>(ruleName);
    AskFor('y', 1);
    Start();
    for (Slot* slot : *Slot::all) {
      // Set after Start, on slots that exist by then.
      slot->gravity = false;
      // With one known colour, a mix that works on a colour has a known target. In the case of a
      // battery and a bomb, the red chips at the top left and the bottom right become bombs, and
      // each takes the part of its three by three that lies on the board.
      if (slot->chip && slot->chip->As<IBomb>()) slot->chip->Repaint(Session().colorMask[ItemColor::Red]);
    }
  }
};

// Stands in for a bomb that knows how to mix, and writes down that it was the one to do it.
struct Mixer final : IChip, IMixable {
  void Describe(Fields& f) override { f("priority", priority); }
  int GetMixingLogicPriority() const override { return priority; }
  Routine<> Mixing(Ref<IChip> secondChip) override {
    // Noted before the first wait, so a test can read it right after Activate, without running a
    // frame.
    story = object->name + " with " + secondChip->object->name;
    co_await NextFrame();
    // Thrown a frame later, when Activate has long returned, so its caller can't catch it.
    if (fails) throw std::runtime_error("no mix");
  }
  int priority = 0;
  bool fails = false;
  static inline std::string story;
};

}  // namespace

template struct Registered<Mixer>;

TEST_CASE("What the tap rule's mixes hit") {
  struct Case {
    std::string what;
    // Column from the left and row from the bottom, both from 0: {4, 1} is the left bomb in the
    // last row but one.
    int2 tapped;
    Rows before, after;
    // Only what is listed is compared; other counts may change unnoticed.
    std::map<Status, int> counts;
  };
  const std::vector<Case> cases{
      {"two rockets cross",
       {2, 2},
       {"rgbgr", "gbrbg", "br--b", "gbrbg", "rgbgr"},
       {"rg.gr", "gb.bg", ".....", "gb.bg", "rg.gr"},
       {{Status::combine_drill_drill, 1}, {Status::generate_keys, 2}}},
      {"a rocket and a bomb: three wide",
       {2, 2},
       {"rgbgr", "gbrbg", "br|@b", "gbrbg", "rgbgr"},
       {"r...r", ".....", ".....", ".....", "r...r"},
       {{Status::combine_drill_drill, 1}, {Status::generate_keys, 6}}},
      {"two rockets and a bomb: five wide",
       {3, 3},
       {"rgbgrbg", "gbrbgrb", "brgbrgb", "gbr|@-r", "rgbgrbg", "gbrbgrb", "brgbrgb"},
       {"r.....g", ".......", ".......", ".......", ".......", ".......", "b.....b"},
       {{Status::combine_drill_drill, 1}, {Status::generate_keys, 10}}},
      {"two bombs: seven by seven",
       {4, 1},
       {"rgbgrbgrb", "gbrbgrbgr", "brgbrgbrg", "gbrbgrbgr", "rgbg@@grb", "gbrbgrbgr"},
       {"rgbgrbgrb", "g.......r", "b.......g", "g.......r", "r.......b", "g.......r"},
       {{Status::combine_bomb_bomb, 1}, {Status::generate_keys, 5}}},
      {"two batteries: everything",
       {1, 1},
       {"rgb", "b%%", "r g"},
       {"...", "...", ". ."},
       {{Status::combine_battery_battery, 1}, {Status::generate_keys, 20}}},
      {"a battery and a bomb: bombs in place of its colour",
       {2, 1},
       {"rgggg", "ggggg", "gg%@g", "ggggr"},
       {"..ggg", "..ggg", "gg...", "ggg.."},
       {{Status::destroy_tile_any, 7}, {Status::destroy_power_up, 4}, {Status::generate_keys, 2}}},
  };
  for (const Case& one : cases) {
    CAPTURE(one.what);
    MixLevel level(one.before, "ClickRule");
    // The pattern centres on the tapped slot. For two bombs at {4, 1} that is columns 1 to 7 and
    // rows up to 4, which leaves the top row and both outer columns.
    level.Played<MatchClickRule>().Tap(&level.At(one.tapped.x, one.tapped.y));
    level.RunUntil(Gravity);
    CHECK(level.Read() == one.after);
    for (const auto& [status, count] : one.counts)
      CHECK(GameStatus::Instance().CurrentSessionStatus()[status] == count);
    CHECK(level.Session().GetMovesCount() == 9);
  }
}

// The two upper rows hold 12 red chips, and the battery turns them into rockets. Those have to be
// seen before they go off.
TEST_CASE("A battery and a rocket make rockets of both forms") {
  MixLevel level({"rrrrrr", "rrrrrr", "gg%-gg"}, "ClickRule");
  level.Played<MatchClickRule>().Tap(&level.At(2, 0));
  Rows made;
  const auto count = [&made](char letter) {
    return std::count(made[0].begin(), made[0].end(), letter) + std::count(made[1].begin(), made[1].end(), letter);
  };
  // Goes in steps of 0.01 seconds and stops at the first look without red chips, when all have
  // been replaced.
  do {
    level.Run(0.01f, 0.01f);
    made = level.Read();
  } while (count('r') > 0);
  CHECK(count('-') + count('|') == 12);
  // The form is drawn by chance, so only a lower bound can be asked: at least two of each among
  // 12.
  CHECK(count('-') > 1);
  CHECK(count('|') > 1);
  level.RunUntil(Gravity);
  made = level.Read();
  // Once the rockets are through, nothing is left in the two rows.
  CHECK(count('.') == 12);
}

TEST_CASE("What the swap rule's mixes hit") {
  struct Case {
    std::string what;
    Rows before, after;
  };
  // Bombs are red. The bomb in the middle of the third row is swapped with the one on its right.
  const std::vector<Case> cases{
      {"two lines cross", {"rgbgr", "gbrbg", "br=!b", "gbrbg", "rgbgr"}, {"rgb.r", "gbr.g", ".....", "gbr.g", "rgb.r"}},
      {"a line and a cross: three wide",
       {"rgbgrg", "gbrbgb", "br=+bg", "gbrbgb", "rgbgrg"},
       {"rg...g", "......", "......", "......", "rg...g"}},
      {"two crosses: the large blast",
       {"rgbgrgbr", "gbrbgbrg", "br++bggb", "gbrbgbrg", "rgbgrgbr"},
       {".......r", ".......g", ".......b", ".......g", ".......r"}},
      {"a colour bomb and a line: lines in place of its colour",
       {"rgbg", "gbgb", "bgx=", "gbgb", "bgbg"},
       {"....", "gbgb", "bg..", "gbgb", "bgbg"}},
      {"two colour bombs: everything",
       {"rgbg", "gbrb", "brxx", "gbrb", "rgbg"},
       {"....", "....", "....", "....", "...."}},
  };
  for (const Case& one : cases) {
    CAPTURE(one.what);
    MixLevel level(one.before, "SwapRule");
    // Also what the last match made.
    for (Slot* slot : *Slot::all) slot->chip->birthDate = level.Played<MatchThreeSwapRule>().matchDate;
    // The pattern centres on the slot at the right, x 3, and not on x 2 where the swap began: two
    // lines empty the row and column 3, and two crosses empty columns 0 to 6.
    level.Played<MatchThreeSwapRule>().SwapByPlayer(&level.At(2, 2), Side::Right);
    level.RunUntil(Gravity);
    CHECK(level.Read() == one.after);
    CHECK(level.Session().GetMovesCount() == 9);
  }
}

// The two colour bombs clear the whole board, and with it the one y that is asked for. If the move
// were taken only after the level had been won, the bonus would count one too many.
TEST_CASE("A mix that reaches the goals costs its move before the rest is counted") {
  MixLevel level({"rgby", "gbrb", "brxx"}, "SwapRule");
  level.Played<MatchThreeSwapRule>().SwapByPlayer(&level.At(2, 0), Side::Right);
  level.RunUntil(Bonus);
  CHECK(level.Session().moveLeftBeforeBonus == 9);
}

TEST_CASE("Of two that know how to mix, the one of higher priority does, or else the second") {
  Board board;
  board.UseGameTemplates();
  for (const auto& [name, priority] : std::map<std::string, int>{{"Low", 1}, {"Other", 1}, {"High", 2}})
    board.Register<Mixer>(name)->priority = priority;
  board.Draw({"......"});
  // Places both chips anew for each pair, since a mix may use them up.
  const auto mix = [&board](const char* first, const char* second) {
    auto* made = Content::Emit<IChipMix>("IMixableChipMix");
    made->Prepare(board.Place(first, 0, 0)->As<IChip>(), board.Place(second, 1, 0)->As<IChip>());
    made->Activate();
    return Mixer::story;
  };
  CHECK(mix("Low", "High") == "High with Low");
  CHECK(mix("High", "Low") == "High with Low");
  // With equal priority the second one mixes.
  CHECK(mix("Low", "Other") == "Other with Low");
  // A stone can't mix, so the chip of priority 1 does it though it comes first.
  CHECK(mix("Low", "Stone") == "Low with Stone");
  // With nobody who knows how to mix, it throws at once.
  CHECK_THROWS(mix("Stone", "Stone"));
}

// The failure comes up in a later frame, where nobody waits for it. The mix must still go away and
// release what keeps chips from falling.
TEST_CASE("A mix that fails doesn't hold the level for ever") {
  Board board;
  board.UseGameTemplates();
  board.Register<Mixer>("Mixer");
  board.Draw({".g"});
  auto* mixer = board.Place("Mixer", 0, 0)->As<Mixer>();
  // Set on the chip that was placed, not on the registered template.
  mixer->fails = true;
  const Ref<IChipMix> mix = Content::Emit<IChipMix>("IMixableChipMix");
  mix->Prepare(mixer, &board.ChipAt(1, 0));
  mix->Activate();
  board.Run(0.1f);
  // The Ref is empty once the mix is gone.
  CHECK(!mix);
  // The lockers are shared by the whole board, so one left behind would stop all falling.
  CHECK(ISlotContent::gravityLockers->IsEmpty());
}
