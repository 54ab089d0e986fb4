/*
 * Plays the two ways of matching, swaps and chains, and checks the board, the mode and the number
 * of moves left. The first cases draw small boards as text, call the rule directly and let time
 * pass in steps, since a move takes effect only as the level runs. Two later ones drive the whole
 * game through a Pilot and feed raw pointer positions, so a move takes the same path as a
 * finger's. The last one counts the vertices and triangles of the line that a chain is drawn with.
 */
#include <algorithm>

#include "LevelFixture.h"
#include "board/ContentAnimator.h"
#include "board/ContentSound.h"
#include "board/GameStatus.h"
#include "engine/BoxCollider.h"
#include "engine/Camera.h"
#include "engine/Input.h"
#include "engine/SoundClip.h"
#include "pilot/Pilot.h"
#include "session/FieldAssistant.h"
#include "session/rules/ControlAssistant.h"
#include "session/rules/Line.h"
#include "session/rules/MatchChainRule.h"
#include "session/rules/MatchThreeSwapRule.h"

using enum PlayingMode;
using Shape = MatchThreeSwapRule::Combination::Type;

TEST_CASE("Lines of three and squares match, with all that belongs to them") {
  struct Case {
    const char* what;
    Rows board;
    int2 cell;
    int count;
  };
  // Cells are {x, y} with y counted from the bottom row, which is written last. In the corner both
  // arms pass through {0, 0}, so 3 + 3 - 1 = 5 chips match there, while from {2, 0} only the
  // bottom line does. A line of three and a square that share two chips give 3 + 4 - 2 = 5.
  const std::vector<Case> cases{
      {"a line from its end", {"rrrg"}, {0, 0}, 3},
      {"two are too few", {"rrgr"}, {0, 0}, 0},
      {"a square", {"rr", "rr"}, {1, 0}, 4},
      {"a corner from its crossing", {"r..", "r..", "rrr"}, {0, 0}, 5},
      {"a corner from its arm", {"r..", "r..", "rrr"}, {2, 0}, 3},
      {"a line with a square on it", {"rr.", "rrr"}, {0, 0}, 5},
      {"not around a hole", {"rr rr"}, {0, 0}, 0},
  };
  for (const Case& test : cases) {
    CAPTURE(test.what);
    Board board;
    board.Draw(test.board);
    const auto* rule = SceneObject::Make("rule")->Add<MatchThreeSwapRule>();
    const auto solution = rule->MatchAnaliz(&board.At(test.cell.x, test.cell.y));
    // No match comes back as an empty result, not as a solution with a count of zero.
    CHECK((solution ? solution->Count() : 0) == test.count);
  }
}

TEST_CASE("A swap needs a match; large ones leave a bomb where the player moved") {
  Level level({"gbrb",  //
               "rrgr",  //
               "gbyb"});
  auto* rule = level.Use<MatchThreeSwapRule>();
  // Four reds in a row are what the swap below at (2, 1) makes, so exactly this combination
  // applies.
  rule->combinations = {{Content::GetTemplate<IChip>("Rocket"), Shape::Horizontal, 4}};
  level.AskFor('y', 2);
  level.Start();
  auto& played = level.Played<MatchThreeSwapRule>();
  const auto moves = played.FindMoves();
  // Both moves take the green chip at (2, 1) away: swapped upwards the middle row reads rrrr,
  // swapped to the right it reads rrrg.
  REQUIRE(moves.size() == 2);

  const Rows before = level.Read();
  // This puts a green chip at (0, 1) under the one at (0, 2), which is only two, so the chips go
  // back and no move is spent.
  played.SwapByPlayer(&level.At(0, 0), Side::Top);
  level.Run(1);
  CHECK(level.Read() == before);
  CHECK(level.Session().GetMovesCount() == 10);

  // A chip that was only touched doesn't follow a finger that comes from a button.
  level.At(2, 1).object->Add<BoxCollider>();
  // These two places belong to the swap that does match. A count still at 10 therefore shows that
  // the gesture was refused, not that it found nothing.
  const Vector2 chip = level.At(2, 1).object->Position(), above = level.At(2, 2).object->Position();
  played.Control(true, true, false, chip);
  played.Control(true, true, true, chip);
  played.Control(false, true, false, above);
  level.Run(1);
  CHECK(level.Session().GetMovesCount() == 10);

  played.SwapByPlayer(&level.At(2, 1), Side::Top);
  level.Run(0.1f);
  played.SwapByPlayer(&level.At(0, 0), Side::Right);  // too early
  level.RunUntil(Reaction);
  // The reds at (0, 1), (1, 1) and (3, 1) are gone and the chips above them fell by one. The bomb
  // took the place of the fourth, at (2, 1), so the green chip above it stayed. The bottom row is
  // as before, which shows that the early swap left no trace.
  CHECK(level.Read() == Rows{"..g.",  //
                             "gb*b",  //
                             "gbyb"});
  CHECK(level.At(2, 1).Color() == level.Session().colorMask[ItemColor::Red]);
  CHECK(level.Session().GetMovesCount() == 9);
  CHECK(level.Session().swapEvent == 1);
}

TEST_CASE("A swap that something interrupts doesn't keep the next one away") {
  Level level({"gbrb",  //
               "rrgr",  //
               "gbyb"});
  level.Use<MatchThreeSwapRule>();
  level.AskFor('y', 2);
  level.Start();
  auto& played = level.Played<MatchThreeSwapRule>();
  played.SwapByPlayer(&level.At(0, 0), Side::Top);
  level.Run(0.1f);
  // The chip dies while its swap is still under way, so that swap can't end in the usual manner.
  level.ChipAt(0, 0).Kill();
  level.Run(0.5f);

  // While this is set the rule must refuse even a swap that would match. The same swap is tried
  // again once it is cleared, so the flag alone makes the difference.
  FieldAssistant::main->isAddingHeadStartBooster = true;
  played.SwapByPlayer(&level.At(2, 1), Side::Top);
  level.Run(0.5f);
  CHECK(played.GetMode() == PlayingMode::Wait);
  FieldAssistant::main->isAddingHeadStartBooster = false;
  played.SwapByPlayer(&level.At(2, 1), Side::Top);
  CHECK(level.RunUntil(PlayingMode::Matching, 1).back() == PlayingMode::Matching);
}

TEST_CASE("A swap is heard, also one that matches nothing, and a hint shows on power-ups, too") {
  Level level({"=rg",  //
               "!gr"});
  level.UseGameTemplates();
  level.design.type = Content::GetTemplate<LevelRule>("SwapRule");
  level.AskFor('y', 9);
  level.Start();
  const auto& clips = level.Session().rule->object->Get<ContentSound>()->clips;
  for (const std::string& moment : level.Played<MatchThreeSwapRule>().GetSoundNames()) {
    CAPTURE(moment);
    const auto entry = std::ranges::find(clips, moment, &ContentSound::Entry::name);
    // Stops the case here if a name has no entry, since the next line reads through the iterator.
    REQUIRE(entry != clips.end());
    CHECK(SoundClip::Find("Sounds/SFX/" + entry->clip));
  }
  for (const int y : {0, 1}) {
    IChip& powerUp = level.ChipAt(0, y);
    powerUp.Flashing();
    CHECK(powerUp.animator->IsPlaying("Flashing"));
  }
}

TEST_CASE("A chain takes its slots one by one, a long one all of its colour") {
  for (const int longest : {7, 4}) {
    CAPTURE(longest);
    Level level({"rrgr",  //
                 "brgb",  //
                 "rrbg"});
    // The chain drawn below has four slots: fewer than 7, but just enough to fill a stack of 4.
    level.Use<MatchChainRule>()->maxStackSize = longest;
    level.AskFor('y', 1);
    level.Start();
    auto& rule = level.Played<MatchChainRule>();
    // Plays one whole gesture. The slots are offered in the order given, and it is up to the rule
    // to take or refuse each.
    const auto draw = [&](const std::vector<int2>& cells) {
      rule.StartFillingStack();
      for (const int2 cell : cells) rule.AddSlotToStack(&level.At(cell.x, cell.y));
      rule.ReleaseStack();
    };

    // One alone costs nothing, and neither does one that was taken back.
    draw({{0, 2}});
    draw({{0, 2}, {1, 2}, {0, 2}});
    CHECK(rule.GetMode() == Wait);
    CHECK(level.Session().GetMovesCount() == 10);

    // Others are not taken in: another colour, one that is far off.
    draw({{0, 2}, {0, 1}, {3, 2}, {1, 2}, {1, 1}, {1, 0}});
    level.RunUntil(Wait);
    // Four reds are taken: (0, 2), (1, 2), (1, 1) and (1, 0). With a limit of 7 only these vanish.
    // With 4 the stack is full, so the reds at (3, 2) and (0, 0) go as well, though the chain
    // didn't touch them.
    CHECK(level.Read() == (longest == 7 ? Rows{"..gr",  //
                                               "b.gb",  //
                                               "r.bg"}
                                        : Rows{"..g.",  //
                                               "..gb",  //
                                               "b.bg"}));
    CHECK(level.Session().GetMovesCount() == 9);
  }
}

namespace {

// Goes from the start of the game to a board that can be played. Both callers read
// SessionInfo::current straight afterwards, so the last wait has to outlast the opening of the
// level.
void BeginLevel(Pilot& pilot, int level) {
  pilot.PlayGame();
  pilot.Tap("Background");
  pilot.See("Play");
  pilot.ReachLevel(level);
  pilot.HearNews();
  pilot.Tap("Play");
  pilot.Tap("WHeadStartBooster/Play");
  pilot.See("Moves");
  pilot.Wait(12);
}

}  // namespace

TEST_CASE("A finger that comes and goes between two frames makes its move") {
  for (const int level : {77, 112}) {  // a chain, a swap
    CAPTURE(level);
    const Folder folder;
    Pilot pilot(folder.path, folder.path);
    BeginLevel(pilot, level);
    const std::vector<Vector2> way = SessionInfo::current->rule->FindEasyMove();
    REQUIRE(way.size() > 1);
    const int moves = SessionInfo::current->GetMovesCount();
    Vector2 finger;
    for (const Vector2 place : way) {
      finger = ControlAssistant::main->controlCamera->ToScreen(place);
      // No frame runs between these calls, so the whole way and the release below reach the game
      // at once. The release needs the last position, which is why finger is declared outside the
      // loop.
      Input::FeedPointer(finger, true);
    }
    Input::FeedPointer(finger, false);
    pilot.Wait(2);
    CHECK(SessionInfo::current->GetMovesCount() == moves - 1);
    // At least as many tiles as the way has places, because a swap clears more than the two it
    // moves and falling chips may match again.
    CHECK(GameStatus::Instance().CurrentSessionStatus()[Status::destroy_tile_any] >= static_cast<int>(way.size()));
  }
}

TEST_CASE("A chain that is held while the level pauses isn't played behind the page") {
  const Folder folder;
  Pilot pilot(folder.path, folder.path);
  BeginLevel(pilot, 77);
  const SessionInfo& session = *SessionInfo::current;
  const auto* rule = session.rule->As<MatchChainRule>();
  const int moves = session.GetMovesCount();
  Vector2 finger;
  for (const Vector2 place : rule->FindEasyMove()) {
    finger = ControlAssistant::main->controlCamera->ToScreen(place);
    Input::FeedPointer(finger, true);
    pilot.Wait(0.1f);
  }
  // Makes sure that a chain is really held. Without it the checks at the end would also pass if
  // the finger had caught nothing.
  REQUIRE(rule->GetStackColor() != ItemColor::Unknown);
  pilot.Press("Escape");
  Input::FeedPointer(finger, false);
  pilot.See("Pause");
  pilot.Wait(2);
  CHECK(session.GetMovesCount() == moves);
  CHECK(rule->GetStackColor() == ItemColor::Unknown);
}

TEST_CASE("The line of a chain is even, also where it turns") {
  struct Case {
    Line::ConnectionType type;
    bool loop;
    std::size_t vertices, triangles;
  };
  // Three points make two pieces, or three with the loop closed. Thread shares a pair of vertices
  // between neighbouring pieces: 3 * 2 = 6, and 8 when closed. Chain gives each piece four of its
  // own: 8 and 12. Either way a piece is two triangles.
  for (const auto& [type, loop, vertices, triangles] : std::vector<Case>{
           {Line::ConnectionType::Thread, false, 6, 4},
           {Line::ConnectionType::Thread, true, 8, 6},
           {Line::ConnectionType::Chain, false, 8, 4},
           {Line::ConnectionType::Chain, true, 12, 6},
           {Line::ConnectionType::Brick, false, 4, 2},
       }) {
    CAPTURE(type);
    CAPTURE(loop);
    Board board;
    SceneObject* object = SceneObject::Make("line");
    const auto* renderer = object->Add<MeshRenderer>();
    auto* line = object->Add<Line>();
    line->type = type;
    line->SetLoop(loop);
    for (const Vector2 point : {Vector2{0, 0}, Vector2{2, 0}, Vector2{2, 2}}) line->AddPoint(point);
    board.Run(0.02f);
    const Mesh& mesh = renderer->mesh;
    CHECK(mesh.vertices.size() == vertices);
    // The mesh lists three indices for each triangle.
    CHECK(mesh.triangles.size() == triangles * 3);
    if (type != Line::ConnectionType::Thread || loop) continue;
    CHECK(Distance(mesh.vertices[0], mesh.vertices[1]) == doctest::Approx(1));
    // At the right angle the edge runs along the diagonal, so a line of width 1 measures the
    // square root of 2 across there. A shorter edge would make the line thinner at the turn.
    CHECK(Distance(mesh.vertices[2], mesh.vertices[3]) == doctest::Approx(std::sqrt(2)));
  }
}
