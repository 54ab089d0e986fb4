/*
 * Plays small boards drawn as rows of letters and checks the modes that the rule passes through,
 * the board that remains, and the counts, coins and events. A test gives Level a rule and a
 * target, changes the rule that Use returns, and calls Start; from then on it taps the rule that
 * Played returns and lets time pass with RunUntil. Core::Instance()->Init() comes before Start
 * where a test looks at winning, its bonus or its coins. StoneReaction keeps its state in static
 * fields, which outlast a level, so tests set them themselves.
 */
#include <set>
#include <stdexcept>

#include "LevelFixture.h"
#include "board/GameStatus.h"
#include "board/Project.h"
#include "board/SimpleChip.h"
#include "board/SpriteHelper.h"
#include "board/Teleport.h"
#include "board/bombs/IChipMix.h"
#include "board/levels/LevelData.h"
#include "engine/Classes.h"
#include "engine/Engine.h"
#include "engine/Random.h"
#include "engine/Sprite.h"
#include "engine/SpriteRenderer.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "session/LevelKind.h"
#include "session/levelend/CompleteBonus.h"
#include "session/rules/MatchClickRule.h"
#include "shell/Core.h"

using enum PlayingMode;

namespace {

// Writes down the level's events as words, so that one comparison checks both which came and in
// what order. Listen has to be called before the level starts, or "create" is missed.
struct Listener : Component {
  void Listen() {
    Project::onLevelCreate.Add(this, [this] { story += "create "; });
    Project::onLevelStart.Add(this, [this] { story += "start "; });
    Project::onStartWaitingNextMove.Add(this, [this] { story += "wait "; });
    Project::onAllTargetsIsReached.Add(this, [this] { story += "reached "; });
    Project::onLevelComplete.Add(this, [this] { story += "complete "; });
    Project::onLevelFailed.Add(this, [this] { story += "failed "; });
    Project::onLevelEnd.Add(this, [this] { story += "end "; });
  }
  std::string story;
};

// A mix without any effect of its own: whatever disappears from the board was taken by the rule.
struct TestMix final : IChipMix {
  void Prepare(IChip*, IChip*) override {}
  void SetEmitPosition(int2) override {}
  Routine<> Destroying() override { co_return; }
};
// Throws only after a frame, when the coroutine has been resumed, and never calls itself complete.
// The level can therefore end only if it copes with the error.
struct FailingBonus final : CompleteBonus {
  Routine<> Logic() override {
    co_await NextFrame();
    throw std::runtime_error("a bonus that fails");
  }
  bool IsComplete() override { return false; }
};

}  // namespace

template struct Registered<TestMix>;
template struct Registered<FailingBonus>;

// Runs in levels that hold a stone.
struct StoneReaction final : Reaction {
  int GetPriority() const override { return 0; }
  ReactionType GetReactionType() const override { return type; }
  // The first run after count was set to 0 asks for gravity and a repeat, the second is content,
  // so one round of reactions leaves count at 2. With fails set, the run is counted and then
  // throws a frame later.
  Routine<ReactionResult> React() override {
    ++count;
    co_await NextFrame();
    if (fails) throw std::runtime_error("a reaction that fails");
    co_return count == 1 ? ReactionResult::GravityAndRepeate : ReactionResult::Complete;
  }
  // Static, so that a test can choose it before the level exists.
  static inline ReactionType type = ReactionType::Move;
  static inline int count = 0;
  static inline bool fails = false;
};
const ReactionKind<StoneReaction> reactionKind;

TEST_CASE("A tap takes the group, costs a move and lets the board fall") {
  // Rows are drawn from the top, but At counts y from the bottom: At(2, 0) is the b in the lower
  // right corner, and At(1, 1) the r in the middle.
  Level level({"rgb",  //
               "rrg",  //
               "grb"});
  level.Use<MatchClickRule>();
  level.AskFor('y', 1);
  level.Start();
  auto& rule = level.Played<MatchClickRule>();

  // Alone: nothing happens.
  rule.Tap(&level.At(2, 0));
  CHECK(rule.GetMode() == Wait);
  CHECK(level.Session().GetMovesCount() == 10);

  rule.Tap(&level.At(1, 1));
  CHECK(rule.GetMode() == Matching);
  rule.Tap(&level.At(2, 2));  // too early
  // The list begins with the mode in which the run starts, the Matching that the tap has set.
  CHECK(level.RunUntil(Wait) ==
        std::vector{Matching, Gravity, Matching, Reaction, Gravity, Matching, Reaction, Shuffle, TargetChecking, Wait});
  // The four r are gone. In the middle column the g falls from the top to the bottom; without
  // refills the places above stay empty.
  CHECK(level.Read() == Rows{"..b",  //
                             "..g",  //
                             "ggb"});
  CHECK(level.Session().GetMovesCount() == 9);
  CHECK(level.Session().GetScore() == 4);
  // Both dates stand at 1 because the tap on a lone chip counted neither as a match nor as a move.
  CHECK(rule.matchDate == 1);
  CHECK(rule.moveDate == 1);
  CHECK(GameStatus::Instance().CurrentSessionStatus()[Status::destroy_tile_any] == 4);
}

TEST_CASE("Before the next move a way has filled the column that it feeds") {
  Level level({"b  ",  //
               "g r",  //
               "b r",  //
               "g r",  //
               "b r",  //
               "g r"});
  level.Use<MatchClickRule>();
  level.Register<Teleport>("Teleport");
  Project::main->chip_start_velosity = Project::main->chip_max_velocity;  // each has landed before the next one comes
  level.AskFor('y', 1);
  level.refills = true;
  level.Start();
  SlotContent setting;
  // The way leads from the bottom of the left column to (2, 4), the top of the right one, which is
  // a slot shorter.
  setting["target"].Coordinate = {2, 4};
  level.Place("Teleport", 0, 0)->As<Teleport>()->OnSetupByContentInfo(&level.At(0, 0), setting);

  // Takes all five r of the right column, so chip after chip has to come through the way before
  // the rule may wait again.
  level.Played<MatchClickRule>().Tap(&level.At(2, 0));
  level.RunUntil(Wait);
  for (const Slot* slot : *Slot::all) CHECK(slot->chip);
}

TEST_CASE("Large groups leave the bomb of the first row that fits") {
  struct Case {
    const char* what;
    // Fields that a case leaves out keep their defaults, which ask for some height and width: four
    // in a line fit only once both are set to 0.
    MatchClickRule::Combination row;
    Rows board;
    bool fits;
  };
  const std::vector<Case> cases{
      {"a square of four", {.minCount = 4}, {"rr", "rr"}, true},
      {"a line has no height", {.minCount = 4}, {"rrrr"}, false},
      {"unless none is asked for", {.minCount = 4, .minVCount = 0, .minHCount = 0}, {"rrrr"}, true},
      {"too few", {.minCount = 5}, {"rr", "rr"}, false},
      {"upright", {.minCount = 3, .minVCount = 2, .minHCount = 0, .vert = true}, {"r", "r", "r"}, true},
      {"upright, but level is asked for", {.minCount = 3, .minVCount = 2, .minHCount = 0}, {"r", "r", "r"}, false},
  };
  for (const Case& test : cases) {
    CAPTURE(test.what);
    Level level(test.board);
    auto* rule = level.Use<MatchClickRule>();
    // The second row asks for 9, more than the chips on these boards, so the first row alone
    // decides.
    rule->combinations = {test.row, {.minCount = 9}};
    rule->combinations[0].bomb = Content::GetTemplate<IChip>("Rocket");
    level.AskFor('y', 1);
    level.Start();
    level.Played<MatchClickRule>().Tap(&level.At(0, 0));
    level.RunUntil(Reaction);
    // The tapped slot is at the bottom, so a bomb made there can't fall away before it's looked
    // at. No chip at all counts as not fitting.
    const IChip* made = level.At(0, 0).chip;
    CHECK((made && made->object->name == "Rocket") == test.fits);
  }
}

TEST_CASE("A chip shows which of two bombs its group makes") {
  std::set<std::string> made;
  // Ten fixed seeds make the draws repeatable, and between them both bombs have to turn up.
  for (int attempt = 0; attempt < 10; ++attempt) {
    Level level({"rrrrr"});
    Random::Seed(static_cast<std::uint64_t>(attempt));
    // The parts are added to the template before the start, so the chips made from it can show a
    // picture.
    SceneObject* chip = Content::GetTemplate<SimpleChip>()->object;
    chip->Add<SpriteRenderer>();
    chip->Add<SpriteHelper>();
    auto* rule = level.Use<MatchClickRule>();
    rule->combinations = {{.bomb = level.Register<TestRocket>("Right"),
                           .minVCount = 0,
                           .helper = Sprite::Find("marked_rocket"),
                           .randomBetween = true,
                           .bombToRandom = level.Register<TestRocket>("Top")}};
    level.AskFor('y', 1);
    level.Start();
    const auto picture = [&level] { return level.ChipAt(1, 0).object->Get<SpriteRenderer>()->sprite->name; };
    const std::string shown = picture();
    // Lets the board settle without a tap. A new draw here could promise another bomb than the one
    // shown before.
    level.Played<MatchClickRule>().SetMode(Matching, true);
    level.RunUntil(Wait);
    CHECK(picture() == shown);  // it was drawn once, though the board has settled again
    level.Played<MatchClickRule>().Tap(&level.At(1, 0));
    level.RunUntil(Reaction);
    const std::string bomb = level.ChipAt(1, 0).object->name;
    // The picture seen before the tap must name the bomb that the tap then made: "Right" goes with
    // "_right", "Top" with "_top".
    CHECK(shown.ends_with(bomb == "Right" ? "_right" : "_top"));
    made.insert(bomb);
  }
  CHECK(made.size() == 2);
}

TEST_CASE("Of a deep level only the window is played") {
  Level level({"bgr",  //
               "r*g",  //
               "r*b"});
  auto* rule = level.Use<MatchClickRule>();
  const Ref<IChip> rocket = Content::GetTemplate<IChip>("Rocket");
  // Two rockets would mix by this row, so if they don't below, it's the window that kept them
  // apart.
  rule->bombMixes = {{rocket, rocket, level.Register<TestMix>("Mix")}};
  level.AskFor('y', 1);
  level.Start();
  // Position and size: x from 0 to 2 and y from 1 to 2, which leaves out the bottom row. The slots
  // have to be calculated again after the change.
  level.Session().activeArea = {{0, 1}, {3, 2}};
  Slot::CalculateActiveSlots();
  // Both would do something without the window: the r has another r above it, and the other is a
  // bomb.
  for (const int x : {0, 1}) {
    level.Played<MatchClickRule>().Tap(&level.At(x, 0));
    CHECK(level.Played<MatchClickRule>().GetMode() == Wait);
  }

  // It doesn't mix with the one below.
  level.Played<MatchClickRule>().Tap(&level.At(1, 1));
  level.RunUntil(Reaction);
  // The rocket cleared its own row, and the top row fell by one. The rocket at the bottom is
  // untouched.
  CHECK(level.Read() == Rows{"...",  //
                             "bgr",  //
                             "r*b"});
}

TEST_CASE("Bombs that touch make one mix, others go off alone") {
  for (const bool hasRow : {true, false}) {
    CAPTURE(hasRow);
    Level level({"rgrb",  //
                 "*g*r",  //
                 "r**g"});
    auto* rule = level.Use<MatchClickRule>();
    const auto* mix = level.Register<TestMix>("Mix");
    const Ref<IChip> rocket = Content::GetTemplate<IChip>("Rocket");
    if (hasRow) rule->bombMixes = {{rocket, rocket, const_cast<TestMix*>(mix)}};
    level.AskFor('y', 1);
    level.Start();
    // Three bombs touch here: the tapped one, its left neighbour and the one above. The fourth, at
    // (0, 1), meets them only at a corner and stays.
    level.Played<MatchClickRule>().Tap(&level.At(2, 0));
    level.RunUntil(Wait);
    // The mix takes the bombs alone, a single one its row.
    CHECK(level.Read() == (hasRow ? Rows{"r..b",  //
                                         "*g.r",  //
                                         "rgrg"}
                                  : Rows{"....",  //
                                         "rgrb",  //
                                         "*g*r"}));
    CHECK(level.Session().GetMovesCount() == 9);
    // A mix counts all the bombs it takes, here three; a bomb that goes off alone adds nothing to
    // this count.
    CHECK(GameStatus::Instance().CurrentSessionStatus()[Status::destroy_power_up] == (hasRow ? 3 : 0));
  }
}

TEST_CASE("Reactions run after a move, and again when they ask for it") {
  for (const ReactionType type : {ReactionType::Move, ReactionType::Match}) {
    CAPTURE(type);
    // Type and count are set before the level is made, since the fields still hold what an earlier
    // pass or test left.
    StoneReaction::type = type;
    StoneReaction::count = 0;
    Level level({"rrg",  //
                 "gg#"});
    level.Use<MatchClickRule>();
    level.AskFor('y', 1);
    level.Start();
    // Settling at the start isn't a move, so no reaction has run yet.
    CHECK(StoneReaction::count == 0);
    level.Played<MatchClickRule>().Tap(&level.At(0, 1));
    level.RunUntil(Wait);
    CHECK(StoneReaction::count == 2);
    // Play goes on after a pause: nothing was matched.
    level.Played<MatchClickRule>().SetMode(Matching, true);
    level.RunUntil(Wait);
    CHECK(StoneReaction::count == 2);
  }
}

TEST_CASE("The level goes on after an error in a reaction or in the bonus") {
  Level level({"rrg",  //
               "gg#"});
  level.Use<MatchClickRule>();
  // Two g are asked for, so the first tap, on the r, doesn't win: the level survives the failing
  // reaction and is still open for the failing bonus.
  level.AskFor('g', 2);
  level.design.bonus = level.Register<FailingBonus>("Bonus");
  Core::Instance()->Init();
  level.Start();
  StoneReaction::fails = true;
  level.Played<MatchClickRule>().Tap(&level.At(0, 1));
  CHECK(level.RunUntil(Wait).back() == Wait);
  StoneReaction::fails = false;
  // The two g at the bottom reach the target, and the bonus throws. The level has to end all the
  // same.
  level.Played<MatchClickRule>().Tap(&level.At(0, 0));
  CHECK(level.RunUntil(NA).back() == NA);
}

TEST_CASE("A board without a move is dealt anew; where that can't help, the level ends") {
  // No two neighbours are alike, so a move after the start means that the chips were dealt anew.
  Level level({"rgr",  //
               "grg"});
  level.Use<MatchClickRule>();
  level.AskFor('r', 2);
  level.Start();
  CHECK(level.Played<MatchClickRule>().IsThereAnyMoves());

  // A bomb is a move, but not where nobody can tap it.
  Level bomb({"*g"});
  bomb.Use<MatchClickRule>();
  bomb.AskFor('r', 2);
  bomb.Start();
  CHECK(bomb.Played<MatchClickRule>().IsThereAnyMoves());
  // The cage lies on the bomb, and the g beside it has no partner, so no move is left.
  bomb.Place("TestCage", 0, 0);
  CHECK_FALSE(bomb.Played<MatchClickRule>().IsThereAnyMoves());

  for (const bool isWon : {true, false}) {
    CAPTURE(isWon);
    Level stuck({"rr",  //
                 "gb"});
    stuck.Use<MatchClickRule>();
    // The tap takes both r. That meets a target of 2 but not of 3, and the g and b that remain
    // can't form a group however they are dealt.
    stuck.AskFor('r', isWon ? 2 : 3);
    Core::Instance()->Init();
    stuck.Start();
    // Keeps the session alive for the checks after the level has ended.
    const std::shared_ptr<SessionInfo> session = SessionInfo::current.Share();
    stuck.Played<MatchClickRule>().Tap(&stuck.At(0, 1));
    CHECK(stuck.RunUntil(NA).back() == NA);
    CHECK(session->bonusCoins == (isWon ? 59 : 0));
    // Nine of ten moves are left even in the lost case: the level ended for want of a move on the
    // board.
    CHECK(session->GetMovesCount() == 9);
  }
}

TEST_CASE("A level is won") {
  Level board({"rrg",  //
               "ggb"});
  board.Use<MatchClickRule>();
  board.AskFor('r', 2);
  Core::Instance()->Init();
  auto* listener = SceneObject::Make("listener")->Add<Listener>();
  listener->Listen();
  board.Start();
  PlayerData& player = SaveManager::playerData();
  const double coins = player.privateData.totalCoins;
  const int level = player.publicData.currentLevelPlayed;
  const std::shared_ptr<SessionInfo> session = SessionInfo::current.Share();
  // Both counts start at 2, so that the zeros below prove that the win has cleared them.
  player.consecutiveFailCount = LevelData::Instance()->currentLevelFailCount = 2;

  board.Played<MatchClickRule>().Tap(&board.At(0, 1));
  board.RunUntil(NA);
  CHECK(listener->story == "create start wait reached complete end ");
  CHECK(player.publicData.currentLevelPlayed == level + 1);
  CHECK(player.consecutiveFailCount == 0);
  CHECK(LevelData::Instance()->currentLevelFailCount == 0);
  CHECK(player.privateData.totalCoins == coins + 59);
  CHECK_FALSE(session->isPlaying);
}

TEST_CASE("A game that ends while a level is won keeps life, coins and level, or none of them") {
  Level board({"rrg",  //
               "ggb"});
  board.Use<MatchClickRule>();
  board.AskFor('r', 2);
  Core::Instance()->Init();
  SaveManager::privateData().lives = 4;
  // Begins the level before the check is put in, so its first look already finds a begun level and
  // three of four lives.
  LevelKind::Begin();
  // What each save finds on the disk is what the next start would.
  outside->canSave = [] {
    const auto saved = SaveManager::LoadGame();
    // The saved level number tells the two allowed states apart: 55 coins, 3 lives and a begun
    // level, or 114 coins, 4 lives and none begun. A mixture of them fails.
    const bool isWon = saved->publicData.currentLevelPlayed > 0;
    CHECK(saved->privateData.totalCoins == (isWon ? 55 + 59 : 55));
    CHECK(saved->privateData.lives == (isWon ? 4 : 3));
    CHECK(saved->hasBegunLevel != isWon);  // else home would tell that it's lost
    return true;
  };
  board.Start();
  board.Played<MatchClickRule>().Tap(&board.At(0, 1));
  board.RunUntil(NA);
  // The check sees only what the save before has written, so one more save is needed for it to
  // look at the game's last one.
  SaveManager::SaveGame();
  CHECK(SaveManager::LoadGame()->publicData.currentLevelPlayed == 1);
}

TEST_CASE("Whoever puts the game away while the last chips still fall has won") {
  Level board({"rrg",  //
               "ggb"});
  board.Use<MatchClickRule>();
  board.AskFor('r', 2);
  Core::Instance()->Init();
  board.Start();
  const auto won = [] { return SaveManager::publicData().currentLevelPlayed; };
  // A pause before any move must not win anything; it's the counterpart to the pause below.
  Engine::Pause(true);
  Engine::Pause(false);
  CHECK(won() == 0);
  board.Played<MatchClickRule>().Tap(&board.At(0, 1));
  // Long enough to take the group, too short for the level to be counted as won.
  board.Run(0.05f);
  CHECK(won() == 0);
  Engine::Pause(true);
  CHECK(won() == 1);
  Engine::Pause(false);
  board.RunUntil(NA);
  // Playing on to the end must not count the same win a second time.
  CHECK(won() == 1);
}

TEST_CASE("A level is lost") {
  // The one move goes on the r, and the board holds a single b where two are asked for, so the
  // level can only fail.
  Level level({"rrg",  //
               "ggb"},
              1);
  level.Use<MatchClickRule>();
  level.AskFor('b', 2);
  auto* listener = SceneObject::Make("listener")->Add<Listener>();
  listener->Listen();
  level.Start();
  const std::shared_ptr<SessionInfo> session = SessionInfo::current.Share();
  level.Played<MatchClickRule>().Tap(&level.At(0, 1));
  level.RunUntil(NA);
  CHECK(listener->story == "create start wait failed end ");
  level.Run(0.1f);
  CHECK_FALSE(session->IsCompleteTarget());  // asked when the player leaves
}
