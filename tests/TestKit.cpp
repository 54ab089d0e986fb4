/*
 * Checks the small tools of the game board: cells and sides, random numbers, lists, the registry
 * of templates, waits, ranges and text formats. The registry cases share Board, which wipes the
 * state of earlier runs, builds a Content with two kinds of pieces and clears the world
 * afterwards. Piece and Stone record what happens to them, so that the tests can see when a copy
 * joins and leaves the list of live content.
 */
#include <cmath>
#include <set>
#include <unordered_set>

#include "Folder.h"
#include "Testing.h"
#include "engine/Classes.h"
#include "engine/Clock.h"
#include "engine/Fields.h"
#include "engine/Templates.h"
#include "engine/World.h"
#include "foundation/kit/Collections.h"
#include "foundation/kit/Content.h"
#include "foundation/kit/DelayedAccess.h"
#include "foundation/kit/EasingFunctions.h"
#include "foundation/kit/FloatRange.h"
#include "foundation/kit/Pair.h"
#include "foundation/kit/Side.h"
#include "foundation/kit/Utils.h"
#include "foundation/kit/WaitWithDelay.h"
#include "foundation/kit/area.h"

namespace {

// Has no tie to ILiveContent, so finding a Stone by this type means looking at what the object
// really is.
struct IHeavy {
  virtual ~IHeavy() = default;
  int weight = 3;
};

// Describe makes `worth` one of the values that go over to copies. Initialize notes whether the
// piece already finds itself among the live ones, and OnKill adds its name to the story, followed
// by a full stop if no other piece is left.
struct Piece : ILiveContent {
  void Describe(Fields& f) override { f("worth", worth); }
  void Initialize() override {
    listed = Contains<Piece>([this](Piece* piece) { return piece == this; });
  }
  void OnKill() override { story += object->name + (Contains<Piece>() ? " " : ". "); }

  int worth = 1;
  bool listed = true;
  // Shared by all pieces and kept between tests, so Board empties it first.
  static inline std::string story;
};
struct Stone : Piece, IHeavy {};

// A scene with a registry of two kinds of pieces and a thing that is no live content.
struct Board {
  Board() {
    RunStateBase::ResetAll();
    Piece::story.clear();
    registry = SceneObject::Make("registry")->Add<Content>();
    wood = Register<Piece>("Wood");
    stone = Register<Stone>("Stone");
    // One item without live content and one without an object; Initialize has to cope with both,
    // and drops the empty one.
    registry->cItems.push_back({SceneObject::Make("Frame")});
    registry->cItems.push_back({});
    registry->Initialize();
  }
  // Clearing comes first, then the removals are carried out, so that nothing of this scene reaches
  // the next test.
  ~Board() {
    World::Clear(true);
    World::RunRemovals();
  }

  // Must be called after the registry is made and before its Initialize, as it adds to the items.
  template <class T>
  T* Register(const char* name) {
    SceneObject* object = SceneObject::Make(name);
    registry->cItems.push_back({object});
    return object->Add<T>();
  }

  Content* registry;
  Piece* wood;
  Stone* stone;
};

}  // namespace

// Explicit instantiation produces the static members of these types even though nothing here names
// them.
template struct Registered<Piece>;
template struct Registered<Stone>;

TEST_CASE("cells, areas and sides") {
  // The first part that reads as a cell counts, wherever it stands. A space may follow the comma
  // but not precede it, and numbers too big for an int are refused.
  CHECK(int2::Parse("(3, -12)") == int2{3, -12});
  CHECK(int2::Parse("from (x) to (4,5) and on") == int2{4, 5});
  for (const char* text : {"", "(4;5)", "(4,5", "(4 ,5)", "(99999999999,1)"})
    CHECK_THROWS_WITH(
        int2::Parse(text),
        ("Can't to parse \"" + std::string(text) + "\" to int2 format. It must have next format: (int,int)").c_str());
  CHECK(int2{3, -1}.ToString() == "(3, -1)");
  CHECK(int2{2, 3} + Side::TopLeft == int2{1, 4});
  CHECK(int2{} + Side::Null == int2{});
  // Four sides means steps without diagonals, 2 + 3 = 5; with diagonals the longer way decides,
  // which is 3.
  CHECK(int2{}.FourSideDistanceTo({2, -3}) == 5);
  CHECK(int2{}.EightSideDistanceTo({2, -3}) == 3);

  // The second value is a size and not a corner: from 1 with a width of 3 the last column is 3,
  // and 4 is outside. Points are listed column by column.
  const area cells{{1, 1}, {3, 2}};
  CHECK(cells.IsItInclude({3, 2}));
  CHECK_FALSE(cells.IsItInclude({4, 2}));
  CHECK(cells.GetPoints() == std::vector<int2>{{1, 1}, {1, 2}, {2, 1}, {2, 2}, {3, 1}, {3, 2}});
  CHECK(area{{1, 1}, {0, 4}}.GetPoints().empty());
  CHECK(cells.ToString() == "position:(1, 1) size:(3, 2)");

  // One step is an eighth of a turn, and negative steps go clockwise.
  CHECK(Utils::RotateSide(Side::Right, -1) == Side::BottomRight);
  CHECK(Utils::RotateSide(Side::BottomRight, 1) == Side::Right);
  CHECK_FALSE(Utils::IsStraight(Side::Null));
  CHECK(Utils::ToAngle(Side::Null) == 0);
  // A number that belongs to no side counts as no movement.
  CHECK(Utils::X(static_cast<Side>(8)) == 0);
  for (const Side side : Utils::allSides) {
    // Angles are in degrees; the factor is pi / 180.
    const float angle = Utils::ToAngle(side) * 0.017453293f;
    CHECK(Utils::Cos(side) == doctest::Approx(std::cos(angle)).epsilon(0.001));
    CHECK(Utils::Sin(side) == doctest::Approx(std::sin(angle)).epsilon(0.001));
    CHECK(int2{} + side + Utils::MirrorSide(side) == int2{});
    CHECK(int2{} + Utils::Horizontal(side) + Utils::Vertical(side) == Utils::ToInt2(side));
    // A straight side moves along one axis and so is 1 away; a diagonal one is 2 away.
    CHECK(Utils::IsStraight(side) == (int2{}.FourSideDistanceTo(Utils::ToInt2(side)) == 1));
  }
}

TEST_CASE("URandom gives the same numbers on every device") {
  URandom random(0);
  CHECK(random.Value() == doctest::Approx(0.3983197));
  // A value with a key depends on the seed and the key alone. It takes nothing from the sequence,
  // so the next plain value is the second one, and asking again gives the same.
  const float keyed = random.Value("colors");
  CHECK(random.Value() == doctest::Approx(0.3711984));
  CHECK(random.Value("colors") == keyed);
  CHECK(URandom(0).Value("colors") == keyed);
  CHECK(URandom(1).Value("colors") != keyed);

  std::set<int> drawn;
  // The bounds may come in either order, and both can be drawn.
  for (int seed = 0; seed < 200; ++seed) drawn.insert(URandom(seed * 77003).Range(3, 1));
  CHECK(drawn == std::set{1, 2, 3});
}

TEST_CASE("lists are shuffled, searched and drawn from") {
  URandom random(7), same(7);
  const std::vector<int> list{0, 1, 2, 3, 4, 5};
  // No element may stay in its place, so two can only swap, while a single one has nowhere to go
  // and is returned as it is.
  CHECK(Utils::Unsort(std::vector<int>{1, 2}) == std::vector<int>{2, 1});
  CHECK(Utils::Unsort(std::vector<int>{1}, &random) == std::vector<int>{1});
  const std::vector<int> mixed = Utils::Unsort(list, &random);
  CHECK(mixed == Utils::Unsort(list, &same));
  CHECK(std::is_permutation(mixed.begin(), mixed.end(), list.begin()));
  for (int i = 0; i < 6; ++i) CHECK(mixed[i] != i);

  const std::vector<std::string> words{"a", "bbb", "ccc", "d"};
  const auto length = [](const std::string& word) { return static_cast<int>(word.size()); };
  // Among equals the first one wins: bbb before ccc, and a before d.
  CHECK(Utils::GetMax(words, length) == "bbb");
  CHECK(Utils::GetMin(words, length) == "a");
  // Empty lists, places out of range and unknown keys give the default value of the type, not an
  // error.
  CHECK(Utils::GetMax(std::vector<std::string>(), length) == "");
  CHECK(Utils::GetRandom(std::vector<int>()) == 0);
  CHECK(Utils::Get(words, 9) == "");
  CHECK(Utils::Get(std::map<int, int>{{1, 5}}, 1) == 5);
  CHECK(Utils::Get(std::map<int, int>{{1, 5}}, 2) == 0);

  // A pair has no order: {1, 2} and {2, 1} are the same entry.
  CHECK(std::unordered_set<Pair<int>>{{1, 2}, {2, 1}, {1, 3}}.size() == 2);
}

TEST_CASE_FIXTURE(Board, "the registry finds templates and makes live copies") {
  CHECK(registry->cItems.size() == 3);
  CHECK(Content::GetTemplateList<Piece>() == std::vector<Piece*>{wood, stone});
  CHECK(Content::GetTemplate<Piece>([](Piece* piece) { return piece->object->name == "Stone"; }) == stone);
  CHECK(Content::GetTemplate<IHeavy>("Stone") == stone);
  CHECK(Content::GetTemplate<IHeavy>("Wood") == nullptr);
  CHECK(Content::GetTemplate("Iron") == nullptr);
  CHECK(Content::GetItem("Frame"));
  // Templates themselves don't count as live.
  CHECK(ILiveContent::all->empty());

  // Changed before the copies are made, so they have to carry the 5.
  wood->worth = 5;
  auto* first = Content::Emit<Piece>("Wood");
  // Made from a copy, yet its `original` is the template, so chains of copies don't build up.
  Piece* second = Content::Emit(first);
  IHeavy* heavy = Content::Emit<IHeavy>(nullptr);
  CHECK(first->object->name == "Wood");
  CHECK(second->worth == 5);
  CHECK(second->original == wood->object);
  CHECK_FALSE(second->listed);  // joins the list after it was set up
  CHECK(heavy->weight == 3);
  CHECK_THROWS(Content::Emit("Iron"));
  CHECK_THROWS(Content::Emit("Frame"));
  CHECK_THROWS(Content::Emit<IHeavy>("Wood"));  // and leaves no copy behind
  // It has the name of a template but is neither one nor a copy of one; the name alone isn't
  // enough.
  CHECK_THROWS(Content::Emit(SceneObject::Make("Wood")->Add<Piece>()));

  CHECK(ILiveContent::GetAll<Piece>(nullptr, wood) == std::vector<Piece*>{first, second});
  CHECK(ILiveContent::GetAll<IHeavy>() == std::vector<IHeavy*>{heavy});
  // Exactly three are live, so the failed calls above added nothing.
  CHECK(ILiveContent::Count<ILiveContent>() == 3);
  CHECK(first->EqualContent(second));
  CHECK(first->EqualContent(wood));
  CHECK(wood->EqualContent(first));
  CHECK_FALSE(first->EqualContent(stone));
  CHECK_FALSE(first->EqualContent(nullptr));

  second->object->DestroyNow();
  CHECK(ILiveContent::Count<Piece>() == 2);
  ILiveContent::KillEverything();
  // The full stop shows that the last piece had already left the list when its OnKill ran.
  CHECK(Piece::story == "Wood Stone. ");
  CHECK(ILiveContent::all->empty());
}

TEST_CASE_FIXTURE(Board, "without a registry nothing is found, and two templates can't share a name") {
  auto* other = SceneObject::Make("other")->Add<Content>();
  // The newest registry takes over. When it goes, the older one doesn't step back in, and lookups
  // give nothing instead of throwing.
  CHECK(Content::main == other);
  other->cItems = {{wood->object}, {SceneObject::Make("Wood")}};
  CHECK_THROWS(other->Initialize());
  other->object->DestroyNow();
  CHECK_FALSE(Content::main);
  CHECK(Content::GetTemplateList<Piece>().empty());
  CHECK(Content::Emit("Wood") == nullptr);
  CHECK(Content::GetItem("Wood") == nullptr);
}

TEST_CASE_FIXTURE(Board, "a plain text lists the templates of a scene") {
  const Folder folder;
  Files::SetAssets(folder.path, Files::Built());
  Files::Write(folder.path + "/chips.txt", "Chips/Red\nChips/Missing\nChips/Blue\n");
  // Added in another order than in the list, to show that the list decides: Red is found first.
  // The cut of 6 takes off "Chips/", and the name without a template is passed over.
  for (const char* path : {"Chips/Blue", "Chips/Red"}) {
    SceneObject* tree = SceneObject::Make(std::string(path).substr(6));
    tree->Add<Piece>();
    Templates::Add(path, tree);
  }

  SceneObject* scene = SceneObject::Make("scene");
  // The scene stays switched off, so the registry answers without having been active.
  scene->SetActive(false);
  auto* other = scene->Add<Content>();
  other->list = "chips";
  CHECK(Content::GetTemplateList<Piece>().size() == 2);
  CHECK(Content::GetTemplate<Piece>()->object->name == "Red");
  CHECK(Content::Emit<Piece>("Blue")->original == Templates::Find("Chips/Blue"));
  CHECK(Content::main == other);
  Templates::Clear();
}

TEST_CASE("gates and waits") {
  Clock::Reset();
  Clock::Advance(1, true);
  // With false the gate is open from the start; without it, as in the last check of this gate, the
  // delay has to pass first.
  DelayedAccess gate(0.25f, false);
  CHECK(gate.GetAccess());
  Clock::Advance(0.2f, true);
  CHECK_FALSE(gate.GetAccess());
  Clock::Advance(0.1f, true);
  // 0.3 seconds have passed since the last access, more than the 0.25 asked for. Getting access
  // starts the delay again, so the next call is refused.
  CHECK(gate.GetAccess());
  CHECK_FALSE(gate.GetAccess());
  gate.Break();
  CHECK(gate.GetAccess());
  CHECK_FALSE(DelayedAccess(0.25f).GetAccess());

  bool holds = true;
  const Until wait = WaitWithDelay([&] { return holds; }, 0.25f);
  std::string answers;
  // The condition has to hold for 0.25 seconds without a break. The first three answers reach only
  // 0.2, the false starts it over, and the fourth true after that is at 0.3.
  for (const bool now : {true, true, true, false, true, true, true, true}) {
    holds = now;
    answers += wait.done() ? '!' : '.';
    Clock::Advance(0.1f, true);
  }
  CHECK(answers == ".......!");
  Clock::Reset();
}

TEST_CASE("ranges, curves and texts") {
  const FloatRange range = FloatRange::Parse("from (0.5,2)");
  CHECK(range.interval() == 1.5f);
  CHECK(range.ToString() == "(0.5,2)");
  // Lerp stops at the ends; without that, 2 would give 0.5 + 2 * 1.5 = 3.5.
  CHECK(range.Lerp(2) == 2);
  CHECK(FloatRange(2, 0.5f).IsInRange(1));
  CHECK(FloatRange::Parse("(.5,2)").min == 0.5f);
  // Stricter than a usual number parser: no minus, space, exponent or bare point at the end.
  for (const char* text : {"(-1,2)", "(1, 2)", "(1.,2)", "(1.2.3,2)", "(1e2,3)", "(1,2", "("})
    CHECK_THROWS_WITH(FloatRange::Parse(text), ("Can't to parse \"" + std::string(text) +
                                                "\" to FloatRange format. It must have next format: (float,float)")
                                                   .c_str());

  CHECK(EasingFunctions::easeInQuad(0.5f) == 0.25f);
  CHECK(EasingFunctions::easeInOutQuad(0.25f) == 0.125f);
  CHECK(EasingFunctions::easeInOutQuad(0.75f) == 0.875f);

  // A number without a value and a lone brace stay as they are written.
  CHECK(Utils::FormatText("{1} of {0}{2} {", {"9", "3"}) == "3 of 9{2} {");
}
