/*
 * Draws small boards from rows of text, hits their slots and checks who takes the hit, what it
 * scores and what remains. Hit returns the score at once and only begins a destruction; Board::Run
 * lets the routines finish it. Contents with one special behaviour each are registered by name and
 * placed where a case needs them. Listener writes a letter for each board event, so that their
 * order can be compared as one text.
 */
#include "BoardFixture.h"
#include "board/BoardContents.h"
#include "board/GameStatus.h"
#include "board/Project.h"
#include "board/RealColors.h"
#include "board/SimpleChip.h"
#include "engine/Classes.h"

namespace {

// The reward of 3 differs from the 1 that a single layer scores, so the result of a hit tells
// which of the two went. story collects each new layer number.
struct Casket final : IChip, IDestroyable, ILayered, IAntiGravity {
  Routine<> Destroying() override { co_return; }
  int DestroyReward() const override { return 3; }
  bool CanDestroy() const override { return !locked; }
  void OnChangeLayer(int newLayer) override { story += std::to_string(newLayer); }
  bool locked = false;
  std::string story;
};
struct Jar final : IChip, INeedToFilled {
  Routine<> Fill(Ref<ISlotContent>) override {
    ++CurrentFill;
    co_return;
  }
  // Takes one simple chip and is full after that. The content must not be null, as it is asked for
  // its type.
  bool CanFill(ISlotContent* content) override { return content->As<SimpleChip>() && CurrentFill < 1; }
  void SetCanvasSorting(SortingLayer, int) override {}
};
struct Floor final : ISlotModifier {};
// Hits its own slot whenever something goes.
struct Shrub final : IChip {
  void Initialize() override {
    IChip::Initialize();
    Project::onSlotContentPrepareToDestroy.Add(this, &Shrub::OnContentDestroyed);
  }
  void OnContentDestroyed(ISlotContent*) { slot->Hit(HitReason::Unknown); }
};

// Tells which board events came, by a letter each.
struct Listener : Component {
  void Listen() {
    Project::onChipCrush.Add(this, [this] { story += "c"; });
    Project::onSlotContentPrepareToDestroy.Add(this, [this](ISlotContent*) { story += "p"; });
    // Writes "!" if the slot still holds the content when the event comes, so a "d" also proves
    // that the chip had left its slot by then.
    Project::onSlotContentDestroyed.Add(
        this, [this](ISlotContent* content) { story += content->slot->chip == content ? "!" : "d"; });
    Project::onUndestroyableContentHit.Add(this, [this](ISlotContent*) { story += "u"; });
  }
  std::string story;
};

}  // namespace

// An explicit instantiation also creates the static members of the template, which merely naming
// it wouldn't do.
template struct Registered<Casket>;
template struct Registered<Jar>;
template struct Registered<Floor>;
template struct Registered<Shrub>;

TEST_CASE("Slots know their neighbours, where they fall, and who may use them") {
  Board board;
  // The first row is the top one, y = 2. A space is no slot and a dot is an empty one, so g is at
  // (1, 2) and b at (2, 1).
  board.Draw({"rg ", "  b", "yp."});
  CHECK(board.At(1, 2)[Side::Left] == &board.At(0, 2));
  CHECK(board.At(1, 2)[Side::BottomRight] == &board.At(2, 1));
  CHECK(board.At(1, 2)[Side::Right] == nullptr);
  // There is no slot at (0, 1), so a chip falls through the gap to (0, 0).
  CHECK(board.At(0, 2).FallTarget(Side::Bottom) == &board.At(0, 0));
  CHECK(board.At(0, 0).FallTarget(Side::Bottom) == nullptr);
  CHECK(Slot::HasSlot({-1, 0}) == nullptr);
  CHECK(Slot::HasSlot({500, 500}) == nullptr);
  // That place already has a slot, and a second one is refused.
  CHECK_THROWS(Slot::all->Add({0, 0}, &board.At(1, 0)));

  // With no places listed, a slot may be used; once interactive names some, one that isn't among
  // them may not.
  CHECK(Slot::IsInteractive(&board.At(0, 0)));
  *Slot::interactive = std::vector<int2>{{1, 0}};
  CHECK_FALSE(Slot::IsInteractive(&board.At(0, 0)));
  CHECK(Slot::IsInteractive(&board.At(1, 0)));

  // Only the window of a deep level takes part.
  SessionInfo::current->activeArea = {{0, 0}, {3, 1}};
  // Has to be called after the area changes. The area is 3 wide and 1 high, which takes in the
  // bottom row's three slots. b lies above it, so a hit there scores 0.
  Slot::CalculateActiveSlots();
  CHECK(Slot::allActive->Count() == 3);
  CHECK(board.At(2, 1).Hit(HitReason::Matching) == 0);
}

TEST_CASE("A chip is the chip of one slot only") {
  Board board;
  board.Draw({"rg"});
  IChip& red = board.ChipAt(0, 0);
  const Vector2 place = red.object->Position();
  board.At(1, 0).SetChip(&red);
  CHECK(board.At(0, 0).chip == nullptr);
  CHECK(board.At(1, 0).chip == &red);
  CHECK(red.slot == &board.At(1, 0));
  // SetChip changes which slot holds the chip but doesn't move the object at once.
  CHECK(Distance(red.object->Position(), place) < 0.001f);
}

TEST_CASE("Who takes a hit") {
  struct Case {
    const char* what;
    const char* row;
    HitReason reason;
    int score;
    const char* after;
  };
  // r is a chip, R the same under a cage, # a stone. The cage scores 2 and the chip 1, so a
  // vacuum, which takes both, scores 3.
  for (const Case& one : std::vector<Case>{{"a chip", "r", HitReason::Matching, 1, "."},
                                           {"the cage over a chip", "R", HitReason::BombExplosion, 2, "r"},
                                           {"both, by a vacuum", "R", HitReason::Vacuum, 3, "."},
                                           {"no stone", "#", HitReason::BombExplosion, 0, "#"},
                                           {"nobody", ".", HitReason::Unknown, 0, "."}}) {
    CAPTURE(one.what);
    Board board;
    board.Draw({one.row});
    CHECK(board.At(0, 0).Hit(one.reason) == one.score);
    // This holds for the caged chip too: while the cage is going, a second hit doesn't get
    // through, so r is still there afterwards.
    CHECK(board.At(0, 0).Hit(HitReason::Matching) == 0);  // already on its way
    board.Run(0.1f);
    CHECK(board.Read() == Rows{one.after});
  }
}

TEST_CASE("Layers go one a hit, and all at once in a match or a vacuum") {
  Board board;
  board.Register<Casket>("Casket");
  board.Draw({"."});
  auto* casket = board.Place("Casket", 0, 0)->As<Casket>();
  casket->layer = 3;
  Slot& slot = board.At(0, 0);
  SUBCASE("one by one") {
    CHECK(slot.Hit(HitReason::Unknown) == 1);
    CHECK(slot.Hit(HitReason::BombExplosion) == 1);
    // The hits take the layer from 3 to 2 and to 1, for 1 point each. The third destroys the
    // casket for its reward of 3 and reports no further layer.
    CHECK(slot.Hit(HitReason::Unknown) == 3);
    CHECK(casket->story == "21");
  }
  SUBCASE("a match") {
    CHECK(slot.Hit(HitReason::Matching) == 3);
    CHECK(casket->story.empty());
  }
  SUBCASE("a vacuum counts each layer") {
    // Three layers at 3 points each, with a single change of layer, straight to 0.
    CHECK(slot.Hit(HitReason::Vacuum) == 9);
    CHECK(casket->story == "0");
  }
  SUBCASE("what refuses yields to a vacuum only") {
    casket->locked = true;
    CHECK(slot.Hit(HitReason::BombExplosion) == 0);
    CHECK_FALSE(casket->destroying);
    // 3 and not 9: for one that refuses, the layers aren't counted.
    CHECK(slot.Hit(HitReason::Vacuum) == 3);
  }
  SUBCASE("what was born in this match isn't hit by it") {
    // A content born at the current matchDate is spared by a match. Raising the date by one makes
    // it an older one.
    casket->birthDate = board.rule->matchDate;
    CHECK(slot.Hit(HitReason::Matching) == 0);
    ++board.rule->matchDate;
    CHECK(slot.Hit(HitReason::Matching) == 3);
  }
}

TEST_CASE("A destruction goes step by step") {
  Board board;
  board.Register<Jar>("Jar");
  board.Register<Floor>("Floor");
  board.Draw({"rg."});
  auto* listener = SceneObject::Make("listener")->Add<Listener>();
  listener->Listen();
  board.Place("Floor", 0, 0);
  // Taken before the hit, since a Ref turns false once its object is gone. That shows later that
  // red was destroyed and green wasn't.
  const Ref<IChip> red = &board.ChipAt(0, 0), green = &board.ChipAt(1, 0);

  board.At(0, 0).Hit(HitReason::Matching);
  CHECK(listener->story == "uc");  // the floor only tells that it was hit
  board.Run(0.1f);
  CHECK(listener->story == "ucpd");
  CHECK_FALSE(red);
  CHECK(ISlotContent::gravityLockers->IsEmpty());
  CHECK(SessionInfo::current->GetScore() == 1);
  CHECK(GameStatus::Instance().CurrentSessionStatus()[Status::destroy_tile_red] == 1);

  // A container swallows the next one, which lives on in it.
  auto* jar = board.Place("Jar", 2, 0)->As<Jar>();
  // The container is entered in the rule's list by hand, so that the rule can find it when green
  // is hit.
  board.rule->needToFilledChipList = {jar};
  board.At(1, 0).Hit(HitReason::Matching);
  board.Run(0.1f);
  CHECK(jar->CurrentFill == 1);
  CHECK(green);
  CHECK(board.At(1, 0).chip == nullptr);
  // The swallowed chip scores nothing, so the total is still the one point for red.
  CHECK(SessionInfo::current->GetScore() == 1);
}

TEST_CASE("What was replaced in this frame no longer hits its slot") {
  Board board;
  board.Register<Shrub>("Shrub");
  board.Draw({".g"});
  board.Place("Shrub", 0, 0);
  ISlotContent* red = BoardContents::Add(Content::GetTemplate<IChip>("SimpleChip"), &board.At(0, 0), ItemColor::Red);
  // No frame has run since the replacement, so the shrub may still be listening. If it answered,
  // its hit would strike the red chip that now has its place.
  Project::onSlotContentPrepareToDestroy(&board.ChipAt(1, 0));
  CHECK_FALSE(red->destroying);
}

TEST_CASE("New contents come in the place and colour of old ones") {
  Board board;
  board.Draw({"r#"});
  auto* listener = SceneObject::Make("listener")->Add<Listener>();
  listener->Listen();
  board.AddTemplate("Bomb")->Add<TestStone>();
  auto* bomb = Content::GetTemplate<IChip>("Bomb");

  // Without a slot it takes one with an ordinary chip; the stone's stays.
  ISlotContent* made = BoardContents::Add(bomb, nullptr);
  CHECK(made == board.At(0, 0).chip);
  CHECK(made->object->name == "Bomb");
  CHECK(listener->story == "p");
  // The only ordinary chip was replaced by the first bomb, and the stone isn't one, so no slot is
  // left to take.
  CHECK(BoardContents::Add(bomb, nullptr) == nullptr);
  CHECK(GameStatus::Instance().CurrentSessionStatus()[Status::generate_bomb] == 2);
  CHECK(GameStatus::Instance().CurrentSessionStatus()[Status::generate_power_up] == 0);

  // Called this way, Add replaces the stone without announcing it: story still has the one "p"
  // from before.
  BoardContents::Add(bomb, &board.At(1, 0), ItemColor::Unknown, false, true, true);
  CHECK(listener->story == "p");
}

TEST_CASE("Colours match, and new chips take them by their weight") {
  using namespace ItemColorUtils;
  CHECK(IsMatchWith(ItemColor::Red, ItemColor::Universal));
  CHECK(IsMatchWith(ItemColor::Universal, ItemColor::Universal));
  // Unknown counts as coloured, as checked below, and still matches nothing here; nor does
  // Uncolored match itself.
  CHECK_FALSE(IsMatchWith(ItemColor::Red, ItemColor::Unknown));
  CHECK_FALSE(IsMatchWith(ItemColor::Uncolored, ItemColor::Uncolored));
  CHECK(IsColored(ItemColor::Unknown));
  const auto unheardOf = static_cast<ItemColor>(50);  // level files may say anything
  CHECK(RealColors::Get(unheardOf) == Color());

  Board board;
  auto& weights = SessionInfo::current->colorWeight;
  // Only blue and green can be drawn, at 2 to 1. Of 3000 draws about 2000 and 1000 are expected,
  // so the limits of 1700 and 800 leave wide room for chance.
  for (auto& [color, weight] : weights) weight = color == ItemColor::Blue ? 2.f : color == ItemColor::Green ? 1.f : 0.f;
  std::map<ItemColor, int> drawn;
  for (int i = 0; i < 3000; ++i) ++drawn[SimpleChip::RandomColorValue(ItemColor::Uncolored)];
  CHECK(drawn[ItemColor::Blue] > 1700);
  CHECK(drawn[ItemColor::Green] > 800);
}
