/*
 * Checks how a level's session is built, counted and saved. Many tests draw a small board as text,
 * change its design and then either start the level or build a SessionInfo straight from the
 * design, which already settles colours, weights and the active area. The design must therefore be
 * complete before that point. Statistics, earlier stars and the saved session are checked through
 * the objects that keep them.
 */
#include "LevelFixture.h"
#include "board/GameStatus.h"
#include "board/Project.h"
#include "board/levels/LevelAssistant.h"
#include "foundation/SaveManager.h"
#include "session/rules/MatchChainRule.h"
#include "session/rules/MatchThreeSwapRule.h"
#include "spare/CurrentUser.h"
#include "spare/ScoreStarFromMemory.h"

namespace {

struct Counter : Component {
  void Count() { ++count; }
  int count = 0;
};

}  // namespace

TEST_CASE("Moves, score and stars") {
  Board board;
  SessionInfo& session = *SessionInfo::current;
  session.design.movesCount = 1;
  CHECK(session.BurnMove());
  CHECK_FALSE(session.BurnMove());
  // The refused second move isn't counted. None of the single move is left, so the 5 added make 5.
  CHECK(session.rule->moveDate == 1);
  session.AddMoves(5);
  CHECK(session.GetMovesCount() == 5);

  auto* counter = SceneObject::Make("counter")->Add<Counter>();
  Project::onReachedTheStar.Add(counter, &Counter::Count);
  session.AddScorePoint(session.design.firstStarScore - 1);
  CHECK(session.GetStarCount() == 0);
  session.AddScorePoint(1);
  CHECK(session.GetStarCount() == 1);
  session.AddScorePoint(session.design.thirdStarScore);  // over two at once
  CHECK(session.GetStarCount() == 3);
  // Told twice for three stars: once at the first, once for the jump from one to three.
  CHECK(counter->count == 2);
  // Moved thresholds change the star count at once, and a score equal to a threshold is enough for
  // its star.
  session.design.thirdStarScore = session.GetScore() + 1;
  session.design.secondStarScore = session.GetScore();
  CHECK(session.GetStarCount() == 2);
}

TEST_CASE("The last ten levels keep their statistics") {
  Board board;
  GameStatus& status = GameStatus::Instance();
  status.Add(Status::open_starbox, 1);
  CHECK(status.SessionCount() == 0);
  for (int i = 1; i <= 11; ++i) {
    status.NewGameSession();
    status.Add(Status::use_moves, i);
  }
  CHECK(status.SessionCount() == GameStatus::MAX_SESSION_SAVED);
  // The first of eleven sessions has made way, so index 0 is now the second, with 2 moves, and
  // index 9 the newest, with 11.
  CHECK(status.GetSessionStatus(0)[Status::use_moves] == 2);
  CHECK(status.GetSessionStatus(9)[Status::use_moves] == 11);
}

TEST_CASE("Open cells get colours that give no swap away") {
  Level level(Rows(8, "????????"));
  level.design.colorCount = 6;
  level.Use<MatchThreeSwapRule>();
  level.AskFor('r', 100);
  level.Start();
  CHECK(Slot::allActive->Count() == 64);
  // Right and top are enough, as each pair of neighbours is then met once; at the edge there may
  // be no neighbour.
  for (const Slot* slot : *Slot::allActive)
    for (const Side side : {Side::Right, Side::Top}) {
      CHECK(ItemColorUtils::IsPhysicalColor(slot->Color()));
      if (const Slot* near = (*slot)[side]) CHECK(near->Color() != slot->Color());
    }
}

TEST_CASE("Chips below a cover have a colour too") {
  Level level({"?o?"});
  level.UseGameTemplates();
  level.Use<MatchThreeSwapRule>();
  level.AskFor('r', 100);
  for (const char* cover : {"Cage", "Bubble", "Sand"}) {
    CAPTURE(cover);
    SlotContent block;
    block.name = cover;
    block.type = SlotContent::Type::Block;
    SlotContent chip;
    chip.name = "SimpleChip";
    chip.type = SlotContent::Type::Chip;
    level.design.slots = {{.position = {0, 0}, .content = {block, chip}}};
    SessionInfo session(level.design);
    CHECK(ItemColorUtils::IsPhysicalColor((*session.design.slots[0].Chip())["color"].ItemColor));
  }
}

TEST_CASE("A deep level begins at its top, also when no goal leads down") {
  Level level({"rg"});
  level.Use<MatchThreeSwapRule>();
  level.AskFor('r', 5);
  level.design.deep = true;
  level.design.fieldSize = {2, 5};
  // The active area is 2 wide and 5 high and begins at row 7, so it covers rows 7 to 11.
  CHECK(SessionInfo(level.design).activeArea == area{{0, 7}, {2, 5}});
}

TEST_CASE("No level has colours that don't exist; without any, all chips are red") {
  Level level({"?bg"});
  level.Use<MatchThreeSwapRule>();
  level.AskFor('r', 5);
  level.Start();
  for (const int count : {-1, 7}) {
    level.design.colorCount = count;
    CHECK_THROWS(SessionInfo(level.design));
  }
  level.design.colorCount = 0;
  level.design.goals.clear();
  SessionInfo red(level.design);
  for (SlotSettings& slot : red.design.slots) CHECK((*slot.Chip())["color"].ItemColor == ItemColor::Red);
}

TEST_CASE("The stars of an old game are those whose score it beat") {
  const Level level({"rg"});
  SceneObject::Make("levels")->Add<LevelAssistant>()->designs = {std::make_shared<LevelDesign>(level.design)};
  CHECK(ScoreStarFromMemory::HowManyStars(1) == 0);  // nobody has played yet
  *CurrentUser::firstItems = {{ItemID::life, 5}, {ItemID::lifeslot, 5}};
  CurrentUser::SetMain(std::make_shared<CurrentUser>());
  // Here the score must be above the threshold, not just reach it: 100 gives no star and 101 one,
  // 300 still two and 301 three.
  for (const auto& [score, stars] : {std::pair(100, 0), {101, 1}, {201, 2}, {300, 2}, {301, 3}}) {
    CAPTURE(score);
    CurrentUser::main()->sessions[1].bestScore = score;
    CHECK(ScoreStarFromMemory::HowManyStars(1) == stars);
  }
  level.Session().design.number = 1;
  CHECK(level.Session().SessionEventKeys().at(2) == "Best Score:301");
}

TEST_CASE("After lost attempts new chips take the goals' colours more often") {
  struct Case {
    int losses;
    float weight;  // of the goal's colour
  };
  // Three losses double the weight of red, the goal's colour, and thirty don't raise it further.
  // Green isn't asked for and stays at 1.
  for (const auto& [losses, weight] : std::vector<Case>{{0, 1}, {3, 2}, {30, 2}}) {
    CAPTURE(losses);
    Level level({"rg"});
    SaveManager::playerData().consecutiveFailCount = losses;
    level.Use<MatchThreeSwapRule>();
    level.AskFor('r', 5);
    const SessionInfo session(level.design);
    CHECK(session.colorWeight.at(ItemColor::Red) == doctest::Approx(weight));
    CHECK(session.colorWeight.at(ItemColor::Green) == 1);
  }
}

TEST_CASE("A level is saved while it is played, and can be read back") {
  Level level({"rrg",  //
               "*gb"});
  level.Use<MatchChainRule>();
  level.AskFor('g', 9);
  SceneObject::Make("levels")->Add<LevelAssistant>()->designs = {std::make_shared<LevelDesign>(level.design)};
  level.Start();
  auto& rule = level.Played<MatchChainRule>();
  rule.StartFillingStack();
  rule.AddSlotToStack(&level.At(0, 1));
  rule.AddSlotToStack(&level.At(1, 1));
  rule.ReleaseStack();
  // The save is made after the board has come to rest, with the two reds already scored.
  level.RunUntil(PlayingMode::Wait);
  level.Session().Save(true);

  const std::shared_ptr<SessionInfo> read = SessionInfo::Load();
  REQUIRE(read);
  CHECK(read->GetMovesCount() == 9);
  CHECK(read->GetScore() == 2);
  CHECK(read->colorMask == level.Session().colorMask);
  CHECK(read->goals.size() == 1);
  const std::string saved = level.Session().ToXml();
  // The read session is made the current one before it writes itself. The same text as before
  // shows that nothing that is written gets lost in reading.
  SessionInfo::current = read;
  CHECK(read->ToXml() == saved);

  // Text that lacks most of a session, or isn't XML, gives null and doesn't throw.
  CHECK_FALSE(SessionInfo::FromXml("<session level_number=\"1\"/>"));
  CHECK_FALSE(SessionInfo::FromXml("no XML"));
  SessionInfo::RemoveSavedSession();
  CHECK_FALSE(SessionInfo::Load());
}
