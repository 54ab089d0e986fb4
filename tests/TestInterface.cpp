/*
 * Plays the interface with made-up input and checks which object gets a tap, how controls answer
 * and where layouts put things. Each case runs in a Fixture that starts the engine before it and
 * stops it afterwards. Scenes are built in code with MakeCanvas and MakeImage. Drag and Tap then
 * feed the pointer and let a frame pass after each step, while NameAt looks up a point at once,
 * without a frame. Input points and canvas sizes share one unit; world positions are a hundredth
 * of it.
 */
#include "Testing.h"
#include "engine/BoxCollider.h"
#include "engine/Button.h"
#include "engine/Canvas.h"
#include "engine/CanvasGroup.h"
#include "engine/Dropdown.h"
#include "engine/Engine.h"
#include "engine/Image.h"
#include "engine/Input.h"
#include "engine/LayoutGroup.h"
#include "engine/Mask.h"
#include "engine/Rectangle.h"
#include "engine/SceneObject.h"
#include "engine/ScrollView.h"
#include "engine/Slider.h"
#include "engine/SpriteRenderer.h"
#include "engine/Templates.h"
#include "engine/Text.h"
#include "engine/TextInput.h"
#include "engine/Texture.h"

namespace {

// A frame counts as 0.05 seconds whatever the real time is, so Frames(10) plays half a second and
// Frames(60) three seconds.
void Frames(int count = 1) {
  for (int i = 0; i < count; ++i) Engine::Frame(0.05f);
}

SceneObject* MakeCanvas(const char* name, int order) {
  SceneObject* object = SceneObject::Make(name);
  object->Add<Canvas>()->sortingOrder = order;
  return object;
}

// `at` is the offset of the image's centre from the centre of its parent: 100 wide at x 60, it
// spans 10 to 110.
SceneObject* MakeImage(const char* name, SceneObject* parent, Vector2 at, Vector2 size) {
  SceneObject* object = SceneObject::Make(name, parent);
  auto* rect = object->Add<Rectangle>();
  rect->anchoredPosition = at;
  rect->SetSize(size);
  object->Add<Image>();
  return object;
}

struct Fixture {
  Fixture() { Engine::Start({}); }
  ~Fixture() { Engine::Stop(); }

  // An empty name stands for no object, so a check against "" means that the point hits nothing.
  static std::string NameAt(Vector2 point) {
    const SceneObject* object = Input::ObjectAt(point);
    return object ? object->name : "";
  }
  // A press at the first point and a release at the last one, a frame each.
  static void Drag(const std::vector<Vector2>& way) {
    for (Vector2 point : way) {
      Input::FeedPointer(point, true);
      Frames();
    }
    // The release comes where the pointer was last pressed, so `way` needs at least one point.
    Input::FeedPointer(way.back(), false);
    Frames();
  }
  static void Tap(Vector2 point) { Drag({point}); }

  // Starts counting the button's clicks in the fixture and returns the count so far, which is 0
  // before the first tap.
  int Count(Button* button) {
    button->clicked.Add(button, [this] { ++clicks; });
    return clicks;
  }
  int clicks = 0;
};

}  // namespace

TEST_CASE_FIXTURE(Fixture, "the front-most object that takes touches gets the tap") {
  SceneObject* back = MakeCanvas("back", 1);
  SceneObject* front = MakeCanvas("front", 2);
  // This makes `back` the later sibling, so that only its higher sortingOrder can put `front`
  // before it.
  back->PutLast();
  SceneObject* lower = MakeImage("lower", back, {0, 0}, {100, 100});
  MakeImage("upper", back, {60, 0}, {100, 100});
  SceneObject* world = SceneObject::Make("chip");
  world->Add<BoxCollider>();

  // Upper spans x from 10 to 110 and lower from -50 to 50, so 40 lies in both, while 0 lies in
  // lower alone.
  CHECK(NameAt({40, 0}) == "upper");  // the last sibling
  CHECK(NameAt({0, 0}) == "lower");   // not the collider behind it
  CHECK(NameAt({-80, 0}) == "");
  SceneObject* window = MakeImage("window", front, {0, 0}, {60, 60});
  CHECK(NameAt({0, 0}) == "window");

  // doctest runs the case from its top for each innermost subcase, with a new fixture. Each one
  // therefore starts with the window in front and changes one thing.
  SUBCASE("what lets taps through") {
    SUBCASE("the image") { window->Get<Image>()->takesTouches = false; }
    SUBCASE("its canvas") { front->Get<Canvas>()->takesTouches = false; }
    SUBCASE("a group above it") { front->Add<CanvasGroup>()->blocksTouches = false; }
    SUBCASE("hidden") { front->SetActive(false); }
    SUBCASE("shrunk to nothing") { window->SetLocalScale(0); }
    // No frame passes before the check, so an object must stop taking taps as soon as its removal
    // is asked for.
    SUBCASE("about to be removed") { window->Destroy(); }
    SUBCASE("a text") {
      window->Get<Image>()->SetEnabled(false);
      window->Add<Text>()->SetText("Tap to go on");
    }
    // Whichever way was chosen, the tap falls to the image on the canvas behind and, once that is
    // hidden, to the collider in the world.
    CHECK(NameAt({0, 0}) == "lower");
    lower->SetActive(false);
    CHECK(NameAt({0, 0}) == "chip");
  }
  SUBCASE("a mask hides what lies outside") {
    SceneObject* frame = MakeImage("frame", front, {200, 0}, {100, 100});
    frame->Add<Mask>();
    // The frame spans x from 150 to 250 and this child from 50 to 350. At 320 the child is there
    // by its size, but outside the mask.
    MakeImage("wide", frame, {0, 0}, {300, 50});
    CHECK(NameAt({200, 0}) == "wide");
    CHECK(NameAt({320, 0}) == "");
  }
  SUBCASE("a block leaves only what came later or is marked") {
    Input::Block(true);
    CHECK(NameAt({0, 0}) == "");
    world->layer = "Unblockable";
    CHECK(NameAt({0, 0}) == "chip");
    // A canvas added after the block takes touches again, and is found before the marked collider.
    lower->Add<Canvas>();
    CHECK(NameAt({0, 0}) == "lower");
    Input::Block(false);
    CHECK(NameAt({0, 0}) == "window");
  }
}

// Without a sortingOrder of its own the later object is in front; a higher order then turns that
// around.
TEST_CASE_FIXTURE(Fixture, "colliders are found in the order of drawing") {
  SceneObject* first = SceneObject::Make("first");
  SceneObject* second = SceneObject::Make("second");
  for (SceneObject* object : {first, second}) {
    object->Add<BoxCollider>();
    object->Add<SpriteRenderer>();
  }
  CHECK(NameAt({0, 0}) == "second");
  first->Get<SpriteRenderer>()->sortingOrder = 1;
  CHECK(NameAt({0, 0}) == "first");
  second->layer = "Unblockable";
  // Both boxes cover this point, so the single result shows that the layer filters. The point is
  // in world units, unlike those given to NameAt.
  CHECK(BoxCollider::At({0.4f, 0.4f}, "Unblockable").size() == 1);
  first->Get<BoxCollider>()->SetEnabled(false);
  CHECK(NameAt({0, 0}) == "second");
  // The box reaches 0.5 units from its centre, which is 50 points, so 51 is just outside.
  CHECK(NameAt({51, 0}) == "");
}

TEST_CASE_FIXTURE(Fixture, "a tap goes through what is transparent") {
  constexpr int side = 32;
  const Texture leftHalf(side, side, [] {
    Texture::Pixels pixels(side * side * 4);
    // Each pixel has four bytes with the opacity last. `i % side` is the column, so columns 0 to
    // 15 are opaque and 16 to 31 let taps through.
    for (int i = 0; i < side * side; ++i) pixels[i * 4 + 3] = i % side < side / 2 ? 255 : 0;
    return pixels;
  });
  SceneObject::Make("wall")->Add<BoxCollider>();
  // The collider keeps a pointer to the sprite, so the texture has to live as long as points are
  // looked up.
  SceneObject::Make("lamp")->Add<BoxCollider>()->shape = &leftHalf.AsSprite();
  CHECK(NameAt({-20, 0}) == "lamp");
  CHECK(NameAt({20, 0}) == "wall");
}

TEST_CASE_FIXTURE(Fixture, "a button clicks when it is pressed and released") {
  SceneObject* canvas = MakeCanvas("canvas", 0);
  SceneObject* object = MakeImage("button", canvas, {0, 0}, {100, 100});
  auto* icon = MakeImage("icon", object, {0, 0}, {50, 50})->Get<Image>();
  auto* button = object->Add<Button>();
  Count(button);
  Frames();

  Tap({0, 0});
  CHECK(clicks == 1);
  icon->grey = 1;  // what it leads to is locked
  // Released outside the button, the press is no click. The grey set on the icon from outside must
  // also survive the button's own change of looks.
  Drag({{0, 0}, {200, 0}});
  CHECK(clicks == 1);
  CHECK(icon->grey == 1);
  // Both between two frames: the tap counts all the same.
  Input::FeedPointer({0, 0}, true);
  Input::FeedPointer({0, 0}, false);
  Frames(2);
  CHECK(clicks == 2);

  button->SetInteractable(false);
  Tap({0, 0});
  button->SetInteractable(true);
  // For a moment it can't answer: it looks as ever, and shakes.
  int refusals = 0;
  // Refusing differs from not being interactable: the button tells its `refused` listeners and
  // isn't greyed.
  button->refused.Add(button, [&refusals] { ++refusals; });
  button->answers = false;
  Tap({0, 0});
  CHECK(refusals == 1);
  CHECK(object->Get<Image>()->grey == 0);
  button->answers = true;
  // A group above the button switches it off too, both for taps and for Click called from code.
  canvas->Add<CanvasGroup>()->interactable = false;
  Tap({0, 0});
  button->Click();
  CHECK(clicks == 2);

  // Half a second is enough for the press and the shake to play out; both must end exactly where
  // they began.
  Frames(10);
  CHECK(object->LocalScale() == Vector2{1, 1});
  CHECK(object->Find("icon")->LocalPosition() == Vector2{0, 0});
}

TEST_CASE_FIXTURE(Fixture, "a drag moves the list and not the button in it") {
  SceneObject* canvas = MakeCanvas("canvas", 0);
  SceneObject* list = MakeImage("list", canvas, {0, 0}, {200, 200});
  // The content is 800 high in a view of 200, so it travels 600. At y -300 its top edge, -300 +
  // 400, meets the view's top at 100, and that is the normalized position 1.
  SceneObject* content = MakeImage("content", list, {0, -300}, {200, 800});
  auto* view = list->Add<ScrollView>();
  view->content = content;
  SceneObject* row = MakeImage("row", content, {0, 300}, {200, 100});
  Count(row->Add<Button>());
  Frames();

  CHECK(view->NormalizedPosition().y == doctest::Approx(1));
  // The press lands on the row's button, but the movement turns it into a scroll and the click is
  // dropped. Moving 90 of 600 would bring the position from 1 to 0.85.
  Drag({{0, 0}, {0, 30}, {0, 60}, {0, 90}});
  CHECK(clicks == 0);
  CHECK(view->NormalizedPosition().y < 0.9f);
  CHECK(view->velocity.y > 0);

  // It comes back from beyond its end.
  view->Stop();
  // This pulls the list down past its top end. The last point is repeated so that the finger rests
  // before it lets go.
  Drag({{0, 90}, {0, -100}, {0, -400}, {0, -400}, {0, -400}});
  CHECK(content->LocalPosition().y < -300);
  Frames(60);
  CHECK(view->NormalizedPosition().y == doctest::Approx(1));
  view->SetNormalizedPosition({0, 0});
  CHECK(content->LocalPosition().y == doctest::Approx(300));

  // A row that is out of view comes to the nearest edge, and then stays.
  for (int i = 0; i < 2; ++i) {
    // With the content at 300 the row's top edge is at 300 + 350 = 650, far above the view's top
    // at 100. Moving the content to -250 makes the two meet; the second call finds the row in view
    // and moves nothing.
    view->Reveal(*row);
    CHECK(content->LocalPosition().y == doctest::Approx(-250));
  }
}

TEST_CASE_FIXTURE(Fixture, "a slider follows the finger in its steps") {
  SceneObject* canvas = MakeCanvas("canvas", 0);
  SceneObject* bar = MakeImage("bar", canvas, {100, 0}, {200, 40});
  SceneObject* knob = MakeImage("knob", bar, {0, 0}, {60, 60});
  auto* slider = bar->Add<Slider>();
  slider->high = 4;
  slider->wholeNumbers = true;
  slider->knob = knob;
  std::vector<float> told;
  slider->changed.Add(slider, [&](float value) { told.push_back(value); });
  Frames();

  // The bar spans x from 0 to 200, so each of the four steps is 50 wide. 10 rounds to the value it
  // has, 90 gives 1.8 and so 2, 110 rounds to 2 again, and 500 is held at 4. Listeners hear only
  // the two changes.
  Drag({{10, 0}, {90, 0}, {110, 0}, {500, 0}});
  CHECK(told == std::vector<float>{2, 4});
  CHECK(knob->LocalPosition().x == doctest::Approx(100));
  slider->interactable = false;
  Tap({10, 0});
  CHECK(slider->Value() == 4);
}

TEST_CASE_FIXTURE(Fixture, "text is typed by character, up to the limit, into the field that was tapped") {
  SceneObject* canvas = MakeCanvas("canvas", 0);
  auto* input = MakeImage("name", canvas, {0, 0}, {200, 40})->Add<TextInput>();
  input->limit = 4;
  Frames();

  // No field has been tapped yet, so this text must go nowhere, not wait for the first field.
  Input::FeedText("lost");
  Frames();
  Tap({0, 0});
  Input::FeedText("Zoë");
  Frames();
  // The last letter takes two bytes in UTF-8; Backspace has to remove both.
  Input::FeedKey(Input::Key::Backspace, true);
  Frames();
  CHECK(input->Value() == "Zo");
  // Two of the three letters fit. The result has four characters but six bytes, so the limit can't
  // be counting bytes.
  Input::FeedText("éäü");
  Frames();
  CHECK(input->Value() == "Zoéä");
  // A tap elsewhere ends the typing, and the Backspace after it changes nothing.
  Tap({0, 300});
  Input::FeedKey(Input::Key::Backspace, true);
  Frames();
  CHECK(input->Value() == "Zoéä");
}

TEST_CASE_FIXTURE(Fixture, "one press of Escape does one thing") {
  Input::FeedKey(Input::Key::Escape, true);
  Frames();
  // The first to claim the press uses it up for others in the same frame. It doesn't come back in
  // the next frame, though no release was fed.
  CHECK(Input::ClaimEscape());
  CHECK_FALSE(Input::ClaimEscape());
  Frames();
  CHECK_FALSE(Input::ClaimEscape());
}

TEST_CASE_FIXTURE(Fixture, "groups lay out what is shown, and fit their size to it") {
  SceneObject* canvas = MakeCanvas("canvas", 0);
  SceneObject* outer = MakeImage("outer", canvas, {0, 0}, {500, 300});
  auto* column = outer->Add<LayoutGroup>();
  column->way = LayoutGroup::Way::Column;
  column->align = {0, 1};
  column->paddingMin = column->paddingMax = {10, 10};
  column->spacing = {0, 20};
  MakeImage("title", outer, {0, 0}, {100, 40});
  SceneObject* inner = MakeImage("inner", outer, {0, 0}, {1, 1});
  auto* row = inner->Add<LayoutGroup>();
  row->fitWidth = row->fitHeight = true;
  row->spacing = {5, 0};
  SceneObject* a = MakeImage("a", inner, {0, 0}, {50, 50});
  SceneObject* b = MakeImage("b", inner, {0, 0}, {30, 20});

  // The inner row must get its size before the column can place it. 50 + 5 + 30 makes it 85 wide,
  // and its tallest child 50 high. From the column's top left corner at -250, 150 it then goes in
  // by the padding, and down by the title and the spacing.
  column->LayOutNow();
  CHECK(inner->Rect()->Size() == Vector2{85, 50});
  CHECK(inner->LocalPosition() == Vector2{-250 + 10 + 42.5f, 150 - 10 - 40 - 20 - 25});
  CHECK(b->LocalPosition() == Vector2{27.5f, 0});

  a->SetActive(false);
  Frames();
  CHECK(inner->Rect()->Size() == Vector2{30, 20});
  // Nothing changed since: a tween may move a child.
  b->SetLocalPosition({7, 7});
  Frames();
  CHECK(b->LocalPosition() == Vector2{7, 7});

  row->way = LayoutGroup::Way::Grid;
  row->cellSize = {20, 20};
  row->columns = 2;
  a->SetActive(true);
  // In a grid the cell counts and not the child's own size. Two columns of 20 with a gap of 5 are
  // 45 wide, and c, the third child, opens the second row at x -22.5 + 10.
  SceneObject* c = MakeImage("c", inner, {0, 0}, {90, 90});
  Frames();
  CHECK(inner->Rect()->Size() == Vector2{45, 40});
  CHECK(c->LocalPosition() == Vector2{-12.5f, -10});
}

TEST_CASE_FIXTURE(Fixture, "a dropdown takes the row that was tapped, over what lies below it") {
  SceneObject* canvas = MakeCanvas("canvas", 3);
  auto* dropdown = Templates::Make("Common/Dropdown", canvas)->Get<Dropdown>();
  dropdown->object->Rect()->SetSize({270, 84});
  // The cover is a later sibling and lies over the place where the list opens, so the list has to
  // come in front of it to get the tap.
  MakeImage("cover", canvas, {0, -210}, {800, 300});
  dropdown->options = {"Money", "Star", "Life"};
  int chosen = 0;
  dropdown->changed.Add(dropdown, [&](int value) { chosen = value; });
  Frames(2);
  Tap({0, 0});
  Frames();
  const SceneObject* row = dropdown->list->Find("Star");
  REQUIRE(row);
  CHECK(row->Rect()->Size() == Vector2{250, 72});  // within the list
  // Position is in world units and the pointer in points, hence the factor of 100.
  Tap(row->Position() * 100);
  CHECK(chosen == 1);
  CHECK(dropdown->text->text == "Star");
  CHECK_FALSE(dropdown->list->IsActive());
  Tap({0, 0});
  CHECK(dropdown->list->IsActive());
  // A tap outside closes the list without choosing.
  Tap({0, 400});
  CHECK_FALSE(dropdown->list->IsActive());

  dropdown->options = std::vector<std::string>();
  // The listener is told of 0 even though there are no options left to show.
  dropdown->SetValue(0);
  CHECK(chosen == 0);
}
