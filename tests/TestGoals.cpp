/*
 * Plays level goals on small drawn boards and checks what they count, what their counters show and
 * when they are complete. The fixture registers a goal as a template, emits a live one from it,
 * gives it to the session and connects its counters. A test then hits slots, or raises the score,
 * and compares the number left or the counters' text. Templates have to be registered before they
 * are placed or emitted. The later cases cover saved levels, preview screens, the goal panel,
 * ingredients and the moving window of deep levels.
 */
#include "BoardFixture.h"
#include "board/DropSlot.h"
#include "board/IngredientChip.h"
#include "board/IngredientHolder.h"
#include "board/IngredientReaction.h"
#include "board/Project.h"
#include "board/effects/CollectionEffect.h"
#include "board/goals/CollectionGoal.h"
#include "board/goals/ColorCollectionGoal.h"
#include "board/goals/DropCollectGoal.h"
#include "board/goals/HitCollectionGoal.h"
#include "board/goals/IngredientsGoal.h"
#include "board/goals/PreviewType.h"
#include "board/goals/StarsGoal.h"
#include "engine/Classes.h"
#include "engine/SpriteRenderer.h"
#include "engine/Text.h"
#include "session/view/TargetCounterColor.h"
#include "session/view/TargetPanel.h"

namespace {

// Has no behaviour of its own; being a drop item is what lets it leave through an exit.
struct Fruit final : IChip, IDropItem {};

// Waits for the counters of others and has none itself.
struct Sponge final : ILevelGoal, IDependable {
  bool IsComplete() override { return false; }
  std::vector<TargetCounter*> GetCurrentCounters(SessionInfo&) override { return {}; }
  std::vector<TargetCounter*> GetPreviewCounters(ILevelGoal&, LevelDesign&, LevelGoalInfo&, PreviewType) override {
    return {};
  }
  void ShowValue(TargetCounter&) override {}
  int GetAssess(Slot&) override { return 0; }
};

// A running level with one goal and its counter.
struct Goals : Board {
  Goals() {
    counter = Register<TargetCounterColor>("Counter");
    counter->counter = counter->object->Add<Text>();
    counter->nodeTarget = counter->object;
  }

  // Sets up a goal in the order it needs: template, live goal, settings, counters. The requires
  // checks let goals without a counter or a target field use the same method. The result is the
  // live goal, so later changes to it don't touch the template.
  template <class Goal>
  Goal& Ask(std::map<std::string, int> settings, const char* target = nullptr, bool all = false) {
    Goal* original = Register<Goal>("Goal");
    if constexpr (requires { original->counter; }) original->counter = counter;
    if constexpr (requires { original->target; }) {
      original->target = Content::GetTemplate<ISlotContent>(target);
      original->toDestroyAllTargets = all;
    }
    info.goal = original;
    for (const auto& [name, value] : settings) info[name].SetInt(value);
    auto* goal = Content::Emit<Goal>("Goal");
    goal->SetInfo(info, *SessionInfo::current);
    // The list is replaced, so a goal from an earlier call no longer takes part.
    SessionInfo::current->goals = {goal};
    for (TargetCounter* made : goal->GetCurrentCounters(*SessionInfo::current)) {
      goal->SubsribeToUpdate(made);
      // Counters of earlier calls stay in the list; a case that wants to see others clears it
      // first.
      counters.push_back(made);
    }
    // The counters were connected after SetInfo, so their first values are pushed here.
    goal->ForceUpdateCounters();
    return *goal;
  }
  // What the counters show: "3 done".
  std::string Shown() const {
    // Counters appear in their order with a blank between them; a complete one reads done,
    // whatever its text says.
    std::string shown;
    for (const TargetCounter* one : counters)
      shown += (shown.empty() ? "" : " ") + (one->complete ? "done" : one->counter->text);
    return shown;
  }
  void Hit(int x, int y) {
    // A new match date makes each hit belong to a match of its own.
    ++rule->matchDate;
    At(x, y).Hit(HitReason::BombExplosion);
    Run(0.1f);
  }

  TargetCounterColor* counter;
  LevelGoalInfo info;
  std::vector<Ref<TargetCounter>> counters;
};

}  // namespace

// An explicit instantiation has to stand in a namespace that encloses the template, so these two
// lines can't move into the unnamed one above.
template struct Registered<Fruit>;
template struct Registered<Sponge>;

TEST_CASE_FIXTURE(Goals, "Goals count their own targets and no others") {
  SUBCASE("what is destroyed") {
    // The first string is the top row: the r is at (0, 1) and the bubble below it at (0, 0).
    Draw({"rgo", "o.."});
    auto& goal = Ask<CollectionGoal>({{"count", 2}}, "TestBubble");
    Hit(0, 1);
    CHECK(Shown() == "2");
    Hit(2, 1);
    CHECK(Shown() == "1");
    Hit(0, 0);
    CHECK(Shown() == "done");
    CHECK(goal.IsComplete());
  }
  SUBCASE("hits on what can't be destroyed") {
    Draw({"#r"});
    auto& goal = Ask<HitCollectionGoal>({{"count", 2}}, "Stone");
    Hit(1, 0);
    Hit(0, 0);
    CHECK(goal.GetCurrentTargetLeft() == 1);
    Hit(0, 0);
    CHECK(goal.IsComplete());
    // A hit more than was asked for must not take the number below zero.
    Hit(0, 0);
    CHECK(goal.GetCurrentTargetLeft() == 0);
  }
  SUBCASE("what leaves through an exit") {
    Register<DropSlot>("DropSlot");
    Register<Fruit>("Fruit");
    Draw({"..", ".."});
    Place("DropSlot", 0, 0);
    auto& goal = Ask<DropCollectGoal>({{"count", 2}}, "Fruit");
    // The fruit is put above the exit and has a second to fall through it, so the slot is free
    // again for the next one.
    for (int left = 1; left >= 0; --left) {
      Place("Fruit", 0, 1);
      Run(1);
      CHECK(goal.GetCurrentTargetLeft() == left);
    }
    CHECK(goal.IsComplete());
  }
  SUBCASE("all that the board holds") {
    Draw({"oro"});
    // Here the number comes from the board, so the board has to be drawn first; its two bubbles
    // make 2.
    auto& goal = Ask<CollectionGoal>({}, "TestBubble", true);
    CHECK(Shown() == "2");
    Hit(0, 0);
    CHECK_FALSE(goal.IsComplete());
    Hit(2, 0);
    CHECK(goal.IsComplete());
  }
  SUBCASE("without a number there is nothing to do") {
    CHECK(Ask<CollectionGoal>({}, "TestBubble").IsComplete());
    CHECK(Shown() == "done");
  }
}

TEST_CASE_FIXTURE(Goals, "A goal is complete at once, its counter when the last icon has landed") {
  Draw({"#"});
  auto* flight = Register<CollectionEffect>("Flight");
  flight->speed = {2, 2};
  flight->icon = flight->object->Add<SpriteRenderer>();
  auto& goal = Ask<HitCollectionGoal>({{"count", 2}}, "Stone");
  goal.collectionEffect = flight;
  Hit(0, 0);
  Hit(0, 0);
  CHECK(goal.IsComplete());
  // Two hits take 0.2 seconds together, so the icons are still flying and the counter hasn't
  // moved, although the goal is already complete.
  CHECK(Shown() == "2");
  Run(1);
  CHECK(Shown() == "done");
}

TEST_CASE_FIXTURE(Goals, "Colours are asked for by their place in the level") {
  // The mask turns the level's red into purple and its green into blue. The first colour asked for
  // therefore means purple chips: the p at 0 counts and the r at 2 doesn't.
  SessionInfo::current->colorMask = {{ItemColor::Red, ItemColor::Purple}, {ItemColor::Green, ItemColor::Blue}};
  Draw({"pbrp"});
  auto& goal = Ask<ColorCollectionGoal>({{"count", 2}, {"count_0", 2}, {"count_1", 0}});
  CHECK(Shown() == "2 done");
  Hit(0, 0);
  Hit(1, 0);
  Hit(2, 0);
  CHECK(Shown() == "1 done");
  CHECK(goal.GetCurrentTargetLeft() == 1);

  // Back from the saved level it asks for the rest.
  const XmlDocument saved("goal");
  goal.Serialize(saved.Root());
  // The rests are saved in the order of the colours. On reading, how many there are becomes count
  // again, here 2, and the first rest becomes count_0.
  CHECK(saved.Root().Get<std::string>("count") == "1,0");
  LevelGoalInfo restored;
  goal.Deserialize(saved.Root(), restored);
  CHECK(restored["count"].Int() == 2);
  CHECK(restored["count_0"].Int() == 1);

  SessionInfo::current->isPlaying = false;
  // This chip is purple too, but what is destroyed while the level isn't running doesn't count.
  Hit(3, 0);
  CHECK_FALSE(goal.IsComplete());
  SessionInfo::current->isPlaying = true;
  Place("SimpleChip", 0, 0)->Repaint(ItemColor::Purple);
  Hit(0, 0);
  CHECK(goal.IsComplete());
}

TEST_CASE_FIXTURE(Goals, "Other screens show the same goals") {
  LevelDesign& design = SessionInfo::current->design;
  auto& goal = Ask<ColorCollectionGoal>({{"count", 2}, {"count_0", 7}, {"count_1", 9}});
  // Red now has a rest that differs from its setting of 7, so Target and Current can be told
  // apart: the one shows 7, the other 3.
  goal.colorTarget[ItemColor::Red] = 3;
  for (const auto& [type, shown] : {std::pair(PreviewType::Target, "7 9"), std::pair(PreviewType::Current, "3 9"),
                                    std::pair(PreviewType::Complete, "done done")}) {
    counters.clear();
    for (TargetCounter* made : goal.GetPreviewCounters(goal, design, info, type)) counters.push_back(made);
    CHECK(Shown() == shown);
    CHECK(static_cast<TargetCounterColor&>(*counters[1]).Color() == ItemColor::Green);
  }
}

TEST_CASE_FIXTURE(Goals, "The goal panel's counters hear of the blockers that they are named for") {
  auto* cups = Register<TargetCounter>("CupCounter");
  cups->counter = cups->object->Add<Text>();
  Register<StarsGoal>("Stars")->counter = cups;
  Register<Sponge>("Sponge");
  auto* waiting = Content::Emit<Sponge>("Sponge");
  // The sponge waits for the template, as no live counter exists yet; the panel has to put its own
  // counter in that place.
  waiting->dependency = {cups};
  SessionInfo::current->goals = {waiting, Content::Emit<StarsGoal>("Stars")};
  auto* panel = SceneObject::Make("panel")->Add<TargetPanel>();
  panel->OnEnable();  // shown once more, it makes new ones
  counters = panel->counters;
  REQUIRE(counters.size() == 1);
  CHECK(waiting->dependency == counters);  // the live one in its template's place

  // CupCounter hears of Cup and not of LavaLamp, so it keeps the 3 of the stars goal. The number
  // passed along is the rest to show, and 0 completes the counter.
  Project::onChipDestroyLayer(7, "LavaLamp");
  CHECK(Shown() == "3");
  Project::onChipDestroyLayer(7, "Cup");
  CHECK(Shown() == "7");
  Project::onChipDestroyLayer(0, "Cup");
  CHECK(Shown() == "done");
}

TEST_CASE_FIXTURE(Goals, "Three stars are a goal too") {
  SessionInfo& session = *SessionInfo::current.Share();
  session.design.firstStarScore = 10;
  session.design.secondStarScore = 20;
  session.design.thirdStarScore = 30;
  auto& goal = Ask<StarsGoal>({});
  goal.Initialize();
  CHECK(Shown() == "3");
  // 25 points pass the marks at 10 and 20 and leave one star; 5 more reach 30 exactly, which is
  // enough.
  session.AddScorePoint(25);
  CHECK(Shown() == "1");
  session.AddScorePoint(5);
  CHECK(Shown() == "done");
}

TEST_CASE_FIXTURE(Goals, "Ingredients go only where something takes them") {
  Register<IngredientChip>("Ingredient");
  Register<IngredientHolder>("Holder");
  Draw({".g", ".r"});
  Place("Holder", 0, 0);
  Place("Ingredient", 0, 1);
  auto& goal = Ask<IngredientsGoal>({{"target", 1}, {"active", 2}});
  rule->mode = PlayingMode::Wait;
  Hit(0, 1);
  // The ingredient reads as #. The bomb didn't destroy it, and in Wait it doesn't fall to its
  // holder.
  CHECK(Read() == Rows{"#g", ".r"});

  rule->mode = PlayingMode::Gravity;
  Settle();
  // The reaction is a routine that the test steps by hand, letting 0.1 seconds of the game pass
  // after each step.
  Routine<ReactionResult> taking = IngredientReaction().React();
  while (taking.Step()) Run(0.1f);
  CHECK(Read() == Rows{".g", ".r"});
  CHECK(goal.IsComplete());

  // A new one comes in a later match at the earliest.
  auto* ingredient = Content::GetTemplate<IngredientChip>("Ingredient");
  const auto mayCome = [ingredient] {
    // One yes in fifty tries is enough, so a no means fifty refusals in a row.
    for (int i = 0; i < 50; ++i)
      if (ingredient->GenerationCondition()) return true;
    return false;
  };
  CHECK_FALSE(mayCome());
  *IngredientsGoal::targetCount = 1;
  // One is wanted again, yet the match in which the last was taken brings no other; the next match
  // date lifts that.
  CHECK_FALSE(mayCome());
  ++rule->matchDate;
  CHECK(mayCome());
}

TEST_CASE_FIXTURE(Goals, "An ingredient below a deep level's window doesn't hold up the game") {
  Register<IngredientChip>("Ingredient");
  Register<IngredientHolder>("Holder");
  Draw({"r", "g", "."});
  Place("Holder", 0, 0);
  Place("Ingredient", 0, 0);
  // The area begins at y 1 and is one slot wide and two high, which leaves the holder and its
  // ingredient at y 0 outside.
  SessionInfo::current->activeArea = {{0, 1}, {1, 2}};
  Slot::CalculateActiveSlots();
  // A first step that returns false means that the reaction found nothing to take and ended at
  // once.
  CHECK_FALSE(IngredientReaction().React().Step());
}

TEST_CASE_FIXTURE(Goals, "The window of a deep level goes down to the highest target") {
  std::vector<std::string> rows(12, "rg");
  // Counted from the bottom, row 3 of 12 lies at y 8 and row 9 at y 2. The window from 7 to 11
  // therefore holds the upper bubble and not the lower one.
  rows[3] = "or";
  rows[9] = "ro";
  Draw(rows);
  SessionInfo& session = *SessionInfo::current.Share();
  session.design.deep = true;
  session.design.fieldSize = {2, 5};
  session.deepIndex = 7;
  Ask<CollectionGoal>({}, "TestBubble", true);
  CHECK_FALSE(session.DeepIndexUpdate(false));

  session.DeepIndexUpdate(true);
  CHECK(session.activeArea == area{{0, 7}, {2, 5}});
  Hit(0, 2);  // below the window: nothing happens
  CHECK_FALSE(session.DeepIndexUpdate(false));
  Hit(0, 8);
  // With the upper bubble gone the window goes down to y 0 to 4, where the other one lies; two by
  // five slots make the 10 active ones.
  CHECK(session.DeepIndexUpdate(false));
  CHECK(session.deepIndex == 0);
  CHECK(Slot::allActive->Count() == 10);
}
