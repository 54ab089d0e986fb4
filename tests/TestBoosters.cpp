/*
 * Plays boosters in small levels: those the player arms and aims with a tap, those placed at the
 * start or as gifts, and those from a quest's jar. Player builds a waiting level with its
 * assistants and a stock of boosters; Arm hands one to the session, and Tap goes the way of a real
 * click through ControlAssistant. The tests then run frames and compare the board, the moves, the
 * stock and the spending record. FieldBoosters places its boosters over several frames, and the
 * rules have to hold back the player's moves meanwhile.
 */
#include <algorithm>
#include <type_traits>

#include "LevelFixture.h"
#include "board/BoosterData.h"
#include "board/SpriteHelper.h"
#include "board/levels/LevelData.h"
#include "economy/boosters/AmuletsManager.h"
#include "engine/Camera.h"
#include "engine/Engine.h"
#include "engine/Sprite.h"
#include "engine/SpriteRenderer.h"
#include "engine/Templates.h"
#include "foundation/SaveManager.h"
#include "services/ReportLog.h"
#include "session/FieldAssistant.h"
#include "session/boosters/BoosterAssistant.h"
#include "session/boosters/BoosterPlacement.h"
#include "session/boosters/FieldBoosters.h"
#include "session/boosters/QuestJar.h"
#include "session/rules/ControlAssistant.h"
#include "session/rules/MatchChainRule.h"
#include "session/rules/MatchClickRule.h"
#include "session/rules/MatchThreeSwapRule.h"
#include "shell/Core.h"
#include "shell/language/LocalizationAssistant.h"

using enum PlayingMode;

namespace {

// A player with two boosters of each kind, in a level that waits.
struct Player : Level {
  // A constructor's template arguments can't be written out, so the rule is deduced from the
  // type_identity passed; without one it is MatchClickRule. The goal of nine yellow chips is more
  // than any board here holds, so no level is won by accident.
  template <class Rule = MatchClickRule>
  explicit Player(const Rows& rows, std::type_identity<Rule> = {}) : Level(rows) {
    UseGameTemplates();
    Use<Rule>();
    AskFor('y', 9);
    Core::Instance()->Init();
    SaveManager::privateData().currentAmulet.assign(7, 2);
    auto* scene = SceneObject::Make("level");
    scene->Add<ControlAssistant>();
    scene->Add<BoosterAssistant>();
    scene->Add<LocalizationAssistant>();
    Start();
  }
  // The short run gives the level the frames in which it notices the booster and changes its mode.
  void Arm(const char* booster) {
    Session().mBooster = Content::GetTemplate<IBooster>(booster);
    Run(0.1f);
  }
  static void Tap(Slot* slot) { ControlAssistant::main->onClick(slot); }
  static int Owned(AmuletID id) { return Amulets().GetCurrentAmuletOwned(static_cast<int>(id)); }
};

}  // namespace

TEST_CASE("Boosters work where the player taps, take their time and cost one of the kind, but no move") {
  // Rows are written from the top, while At counts from the lower left, so the tap at (1, 1) meets
  // the y in the middle row. The glove takes that chip alone and the r above it falls. The saw
  // takes the whole row; its last place stays empty, as there is no place above it to fall from.
  // The trowel takes the whole column.
  struct Case {
    const char* booster;
    AmuletID id;
    Rows after;
    float firstHit;  // seconds after the tap was noticed
  };
  const Rows board{"rrb#",  //
                   "gyrg",  //
                   "yygg"};
  const Case cases[] = {
      {"GloveBooster", AmuletID::Hammer, {"r.b#", "grrg", "yygg"}, 0.91f},
      {"SawBooster", AmuletID::Saw, {"...#", "rrb.", "yygg"}, 1},
      {"TrowelBooster", AmuletID::Scraper, {"r.b#", "g.rg", "y.gg"}, 1.5f},
  };
  for (const Case& test : cases) {
    CAPTURE(test.booster);
    Player player(board);
    LevelRule& rule = *player.Session().rule;
    player.Arm(test.booster);
    CHECK(rule.GetMode() == Booster);
    // A tap that meets no slot must neither use up the booster nor disarm it; the next tap still
    // works.
    Player::Tap(nullptr);  // beside the board
    player.Run(0.2f);
    // Taken after the tap beside the board, so that the whole rise is due to the real one.
    const int matches = rule.matchDate;
    Player::Tap(&player.At(1, 1));
    float time = 0;
    // Fine steps measure when the first points come; the limit of three seconds ends the loop if
    // none do.
    for (; player.Session().GetScore() == 0 && time < 3; time += 0.01f) Engine::Frame(0.01f);
    // The 0.05 allows for the frames until the tap is noticed. doctest multiplies epsilon by one
    // plus the larger value, so 0.96 has about 0.16 seconds of room.
    CHECK(time == doctest::Approx(test.firstHit + 0.05f).epsilon(0.08));
    CHECK(Player::Owned(test.id) == 2);  // charged when the work is done
    player.RunUntil(Wait);
    CHECK(player.Read() == test.after);
    CHECK(rule.matchDate == matches + 1);
    // moveDate goes on although no move is paid for: the count of moves stays at the ten the level
    // began with.
    CHECK(rule.moveDate == 1);
    CHECK(player.Session().GetMovesCount() == 10);
    CHECK(Player::Owned(test.id) == 1);
    CHECK(LevelData::Instance()->GetLevelSpendingData(LevelSpendingType::Booster) == 1);
    CHECK_FALSE(player.Session().mBooster);
    CHECK(ControlAssistant::main->currentMode == ControlAssistant::ControlMode::Regular);
  }
}

TEST_CASE("The pinwheel mixes all chips and hits none") {
  Player player({"rrgg",  //
                 "bbyy"});
  player.Arm("TornadoBooster");
  const int matches = player.Session().rule->matchDate;
  Player::Tap(&player.At(0, 0));
  player.Run(0.15f);
  // The mixing counts as falling, not as a booster's work, so this mode comes soon after the tap.
  CHECK(player.Session().rule->GetMode() == Gravity);
  player.RunUntil(Wait);
  CHECK(player.Read() != Rows{"rrgg", "bbyy"});
  CHECK(Slot::allActive->Count() == 8);
  CHECK(player.Session().GetScore() == 0);
  // Unlike the boosters with a target, this one isn't counted as a match, yet one of the kind is
  // charged.
  CHECK(player.Session().rule->matchDate == matches);
  CHECK(Player::Owned(AmuletID::Shuffle) == 1);
}

TEST_CASE("A booster can be put back until it has its target; then it is too late") {
  const Rows board{"rrb",  //
                   "gbr"};
  for (const bool isLate : {false, true}) {
    CAPTURE(isLate);
    Player player(board);
    player.Arm("SawBooster");
    // The run after the tap lets the booster take its target. From then on Cancel must change
    // nothing: the board changes, one saw is charged and the use is reported once.
    if (isLate) Player::Tap(&player.At(0, 0));
    player.Run(0.2f);
    BoosterAssistant::main->Cancel();
    player.RunUntil(Wait);
    // Both sides are bool: the board must be as before exactly when the booster was put back in
    // time.
    CHECK((player.Read() == board) == !isLate);
    CHECK(Player::Owned(AmuletID::Saw) == (isLate ? 1 : 2));
    CHECK(player.Session().rule->moveDate == (isLate ? 1 : 0));
    CHECK(ReportLog::Count("analytics", "Use Boosters") == (isLate ? 1 : 0));
  }
}

TEST_CASE("Without one nothing is shown, run or charged") {
  Player player({"rrb"});
  // The first place is the Hammer's, which the GloveBooster draws on; the other kinds keep their
  // two.
  SaveManager::privateData().currentAmulet[0] = 0;
  player.Arm("GloveBooster");
  player.RunUntil(Wait);
  CHECK(Player::Owned(AmuletID::Hammer) == 0);
  CHECK_FALSE(player.Session().mBooster);
}

TEST_CASE("Each booster has its texts in every language") {
  const Player player({"rgb"});
  for (const char* language : {"English", "German", "Arabic"}) {
    const LocalizationAssistant::Phrases phrases = LocalizationAssistant::Load(language);
    for (const auto& keys : BoosterAssistant::RequriedLocalizationKeys())
      for (const std::string& key : keys) {
        CAPTURE(key);
        CHECK(phrases.contains(key));
      }
  }
}

TEST_CASE("Head-start boosters take the places of plain chips, two of a kind, while there are any") {
  // Only r, g and b are plain chips, and the count of bombs includes one that isn't placed here.
  // The first start adds two and gives 3, the second finds a single plain chip left and gives 4,
  // and the third finds none.
  Player player({"@rgb#"});
  auto* boosters = player.Session().rule->object->Add<FieldBoosters>();
  const auto start = [&] {
    // Set anew for each start, as the boosters chosen are cleared once they are placed.
    LevelData::Instance()->usedBoosterID = {*BoosterData::Find("Double_Bomb")};
    boosters->StartRoutine(boosters->AddHeadStartBooster());
    player.Run(2.5f);
    CHECK_FALSE(FieldAssistant::main->isAddingHeadStartBooster);
    CHECK(LevelData::Instance()->usedBoosterID.empty());
    return ILiveContent::Count<IBomb>();
  };
  CHECK(start() == 3);
  CHECK(start() == 4);
  CHECK(start() == 4);
  // Those after a lost attempt aren't counted as chosen before the level.
  CHECK(LevelData::Instance()->GetLevelSpendingData(LevelSpendingType::HeadStartBomb) == 2);
}

TEST_CASE("Where nobody taps, what is placed takes the chip's colour, and so goes off with it") {
  Level level({"rgb",  //
               "grr"});
  level.UseGameTemplates();
  level.Use<MatchThreeSwapRule>();
  level.AskFor('y', 9);
  level.Start();
  int x = 0;
  for (const char* kind : {"drill", "bomb", "battery"}) {
    CAPTURE(std::string(kind));
    Slot& slot = level.At(x++, 0);
    const ItemColor color = slot.Color();
    // In the lower row, the chips are g, r and r. Each is replaced in turn, and its colour is read
    // before that, since Put changes the slot's chip.
    BoosterPlacement::Put(slot, BoosterPlacement::ChipOf(*BoosterPlacement::Find(kind)));
    CHECK(slot.chip->As<IBomb>());
    CHECK(slot.Color() == color);
  }
}

TEST_CASE("A gift for an ad comes onto the board") {
  Player player({"rgbrg"});
  auto* boosters = player.Session().rule->object->Add<FieldBoosters>();
  // A count of zero and a kind that isn't known place nothing and stop nothing, so just the drill
  // and the battery arrive.
  boosters->SummonBooster({"1 drill", "1 battery", "0 bomb", "1 anvil"}, {});
  player.Run(3);
  CHECK(ILiveContent::Count<IBomb>() == 2);
  CHECK_FALSE(FieldAssistant::main->isAddingHeadStartBooster);
}

TEST_CASE("Once a booster lies among them, chips promise no power-up that the rest can't make") {
  Player player({"rrrrr"});
  for (Slot* slot : *Slot::allActive) {
    // The chips need a renderer and a helper here, or there would be no picture for the rule to
    // change.
    slot->chip->object->Add<SpriteRenderer>();
    slot->chip->object->Add<SpriteHelper>();
  }
  const auto promises = [] {
    return std::ranges::count_if(*Slot::allActive, [](const Slot* slot) {
      const auto* picture = slot->chip->object->Get<SpriteRenderer>();
      return picture && picture->sprite && picture->sprite->name.find("rocket") != std::string::npos;
    });
  };
  auto& rule = player.Played<MatchClickRule>();
  // A rocket is promised from five chips of a colour on. All five show it at first; when the bomb
  // has taken the place of one, the four left can't make it, and every mark has to go.
  rule.combinations = {{.bomb = Content::GetTemplate<IChip>("Bomb"),
                        .minCount = 5,
                        .minVCount = 0,
                        .helper = Sprite::Find("marked_rocket")}};
  rule.SetMode(Matching, false);
  player.Run(0.5f);
  CHECK(promises() == 5);
  rule.object->Add<FieldBoosters>()->SummonBooster({"1 bomb"}, {});
  player.Run(3);
  CHECK(promises() == 0);
}

namespace {

// On "rbrr", each overload makes a move that its rule accepts: a tap on the pair at the right, a
// swap that gives "brrr", or a chain over the same pair. So a count of moves that stays at 10 can
// only come from the booster on its way.
void Move(MatchClickRule& rule, Level& level) { rule.Tap(&level.At(2, 0)); }
void Move(MatchThreeSwapRule& rule, Level& level) { rule.SwapByPlayer(&level.At(0, 0), Side::Right); }
void Move(MatchChainRule& rule, Level& level) {
  rule.StartFillingStack();
  for (const int x : {2, 3}) rule.AddSlotToStack(&level.At(x, 0));
  rule.ReleaseStack();
}

}  // namespace

// It would take the place of whatever falls there meanwhile.
TEST_CASE_TEMPLATE("Nobody moves while a booster is on its way", Rule, MatchClickRule, MatchThreeSwapRule,
                   MatchChainRule) {
  for (const bool isOnItsWay : {false, true}) {
    CAPTURE(isOnItsWay);
    Player player({"rbrr"}, std::type_identity<Rule>());
    if (isOnItsWay) player.Session().rule->object->template Add<FieldBoosters>()->SummonBooster({"1 bomb"}, {});
    player.Run(0.1f);
    Move(player.template Played<Rule>(), player);
    player.Run(0.3f);
    CHECK(player.Session().GetMovesCount() == (isOnItsWay ? 10 : 9));
  }
}

TEST_CASE("What a quest's jar holds flies into the board") {
  Player player({"rrgbrg"});
  auto* camera = SceneObject::Make("camera");
  camera->tag = "MainCamera";
  camera->Add<Camera>();
  FieldAssistant::main->movesCounter = SceneObject::Make("moves");
  auto* jar = Templates::Make("Level/BoosterJar")->Get<QuestJar>();
  // The jar goes away when it is empty. A Ref can be asked about that afterwards, where the plain
  // pointer would dangle.
  const Ref<QuestJar> shown = jar;
  jar->StartRoutine(jar->Open({"bomb:2", "drill:1", "moves:3"}, std::make_shared<BoosterPlacement>()));
  player.Run(5);
  CHECK(ILiveContent::Count<IBomb>() == 3);
  CHECK(player.Session().GetMovesCount() == 13);
  // The two bombs of the one entry are noted as a single spending.
  CHECK(LevelData::Instance()->GetLevelSpendingData(LevelSpendingType::BonusBomb) == 1);
  CHECK_FALSE(shown);
}
