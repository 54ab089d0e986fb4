/*
 * Drives the interface's moving parts through simulated frames: sliding panels, pages, loading
 * placeholders, safe areas, tooltips and floating texts. The fixture initialises the core and
 * makes a canvas, on which the tests put rectangles of 200 by 100. Most checks stand on both sides
 * of a moment, such as shortly before and after an animation's end, so the lengths of the frames
 * matter as much as the calls. Changing a duration in the game means working these sums out again.
 */
#include <algorithm>

#include "GameFixture.h"
#include "engine/Button.h"
#include "engine/Camera.h"
#include "engine/Canvas.h"
#include "engine/CanvasGroup.h"
#include "engine/Clip.h"
#include "engine/ClipPlayer.h"
#include "engine/Clock.h"
#include "engine/Image.h"
#include "engine/Input.h"
#include "engine/Rectangle.h"
#include "engine/SceneObject.h"
#include "engine/Screen.h"
#include "engine/Sprite.h"
#include "engine/Text.h"
#include "foundation/Rewards.h"
#include "shell/CPanel.h"
#include "shell/CameraFitScreen.h"
#include "shell/Core.h"
#include "shell/LoadingPlaceholderManager.h"
#include "shell/PanelController.h"
#include "shell/SafeAreaPanel.h"
#include "shell/ShowTooltipOnClick.h"
#include "shell/TooltipManager.h"
#include "shell/UIAssistant.h"

namespace {

struct Fixture : Game {
  Fixture() {
    core = Core::Instance();
    core->Init();
    canvas = SceneObject::Make("Canvas");
    canvas->Add<Canvas>();
    Frames(0.02f);
  }
  SceneObject* Make(const char* name, SceneObject* parent) {
    SceneObject* object = SceneObject::Make(name, parent);
    object->Add<Rectangle>()->SetSize({200, 100});
    return object;
  }

  Core* core;
  SceneObject* canvas;
};

}  // namespace

TEST_CASE_FIXTURE(Fixture, "a panel slides between its two places") {
  struct Case {
    PanelDirection way;
    bool startInside;
    // Where the panel is made, at 0 0, is its inner place if startInside is false and its outer
    // one if it is true. So the second case ends its way in at 250 and its way out at 0.
    Vector2 in, out;
  };
  for (const Case& c :
       {Case{PanelDirection::LEFT, false, {0, 0}, {-250, 0}}, Case{PanelDirection::LEFT, true, {250, 0}, {0, 0}},
        Case{PanelDirection::UP, false, {0, 0}, {0, 250}}}) {
    SceneObject* object = Make("Panel", canvas);
    auto* panel = object->Add<PanelController>();
    panel->hideDirection = c.way;
    panel->startInside = c.startInside;
    int done = 0;
    // With the game's clock stopped, the panels still have to reach their places.
    Clock::SetSpeed(0);
    panel->TweenOut({panel, [&] { ++done; }});
    Frames(0.6f);
    CHECK(object->Rect()->anchoredPosition == c.out);
    // WayIn is the step from the outer place to the inner one: -250 + 250 = 0 in the first case.
    CHECK(c.out + panel->WayIn() == c.in);
    CHECK_FALSE(object->IsActive());
    // The panel is out already and is called in at once. This callback must not run, or its 100
    // would show in the count, which has to be 2: one for the first way out and one for the way
    // in.
    panel->TweenOut({panel, [&] { done += 100; }});
    panel->TweenIn({panel, [&] { ++done; }});
    CHECK(panel->IsTweening());
    Frames(0.6f);
    CHECK(object->Rect()->anchoredPosition == c.in);
    CHECK(panel->IsIn());
    CHECK(done == 2);

    auto* group = object->Add<CanvasGroup>();
    panel->TweenIn();
    panel->SetDisabled(true);
    // A disabled panel ignores the order: it stays active, the callback isn't called and the count
    // remains 2. Touches no longer reach it.
    panel->TweenOut({panel, [&] { ++done; }});
    Frames(0.6f);
    CHECK(object->IsActive());
    CHECK_FALSE(group->blocksTouches);
    CHECK(done == 2);
  }
}

TEST_CASE_FIXTURE(Fixture, "pages choose among the panels, and lead back") {
  const auto makePanel = [&](const char* name) { return Make(name, canvas)->Add<CPanel>(); };
  CPanel *field = makePanel("Field"), *menu = makePanel("Menu"), *help = makePanel("Help");
  auto* pages = canvas->Add<UIAssistant>();
  // The second page leaves Field as it is, because it ignores that panel, and stops the clock
  // while it is shown. Its tag has a space and a small letter on purpose, as HasTag has to find it
  // under "Popup".
  pages->pages = {{.name = "Play", .panels = {field}, .default_page = true},
                  {.name = "Wait", .panels = {menu}, .ignoring_panels = {field}, .tags = {"popup "}, .timeScale = 0}};
  const auto shown = [&] {
    std::string names;
    for (const CPanel* panel : {field, menu, help})
      if (panel->object->IsActive()) names += panel->object->name + " ";
    return names;
  };
  CHECK(pages->GetCurrentPage()->name == "Play");
  pages->ShowPage("Play");
  CHECK(shown() == "Field ");
  pages->ShowPage("Wait");
  CHECK(shown() == "Field Menu ");
  CHECK(Clock::Speed() == 0);
  CHECK(pages->GetCurrentPage()->HasTag("Popup"));
  // A frozen panel isn't hidden by the change of page that follows, though the clock does run
  // again. HideAll further down takes it away all the same.
  pages->FreezPanel("Menu");
  pages->ShowPreviousPage();
  CHECK(shown() == "Field Menu ");
  CHECK(Clock::Speed() == 1);
  // There is no other page to go back to, so the step ends on Play again.
  pages->ShowPreviousPage();
  CHECK(pages->GetCurrentPage()->name == "Play");
  pages->HideAll();
  CHECK(shown() == "");
}

TEST_CASE_FIXTURE(Fixture, "pages wait for panels that move") {
  SceneObject* object = Make("Menu", canvas);
  object->SetActive(false);
  // The player is given pointers to these clips, so they have to outlive it. Static storage sees
  // to that.
  static const std::vector<Clip> clips = Clip::Parse("Test", "[Open]\nscale: 0 0, 0.2 1\n[Close]\nscale: 0 1, 0.15 0");
  auto* player = object->Add<ClipPlayer>();
  for (const Clip& clip : clips) player->Add(&clip);
  auto* menu = object->Add<CPanel>();
  menu->show = "Open";
  menu->hide = "Close";
  auto* pages = canvas->Add<UIAssistant>();
  pages->pages = {{.name = "Menu", .panels = {menu}, .timeScale = 0}, {.name = "Empty"}};

  pages->ShowPage("Menu");
  Frames(0.1f);
  // Opening takes 0.2 seconds and half of it has passed, so this request is dropped and not kept
  // for later: Menu is still the page once it has opened. The clip runs although the page has
  // stopped the clock.
  pages->ShowPage("Empty");
  CHECK(pages->GetCurrentPage()->name == "Menu");
  CHECK(object->LocalScale().x < 1);
  Frames(0.2f);
  CHECK(object->LocalScale().x == 1);
  pages->ShowPage("Empty");
  // Closing takes 0.15 seconds. After 0.1 the panel is still active, after 0.2 it is gone.
  Frames(0.1f);
  CHECK(object->IsActive());
  Frames(0.1f);
  CHECK_FALSE(object->IsActive());
  // The last argument skips the animation: the scale is 1 without a frame in between.
  pages->SetPanelVisible("Menu", true, true);
  CHECK(object->LocalScale().x == 1);
  CHECK(CPanel::AtRest());
}

TEST_CASE_FIXTURE(Fixture, "placeholders lie over pictures, and may die with them") {
  LoadingPlaceholderManager& manager = *core->loadingPlaceholderManager;
  const auto count = [] {
    std::size_t all = 0;
    for (const SceneObject* root : World::Roots())
      root->ForEachBelow(
          [&](const SceneObject& object) { all += object.name.starts_with("LoadingPlaceholder(") ? 1 : 0; });
    return all;
  };
  SceneObject *row = Make("Row", canvas), *other = Make("Row", canvas);
  SceneObject *face = Make("Face", row), *badge = Make("Badge", row), *trophy = Make("Trophy", other);
  badge->SetLocalPosition({40, 5});
  // A pivot at a corner shows whether the cover follows the picture's real place and size.
  badge->Rect()->pivot = {0, 1};

  const std::string first = manager.SetLoading({face, badge, trophy});
  CHECK(count() == 3);
  // The row had two children, so the covers of its pictures come at 2 and 3, and 3 is the badge's.
  const SceneObject* cover = row->Children().at(3);
  CHECK(cover->Position() == badge->Position());
  CHECK(cover->Rect()->Size() == badge->Rect()->Size());
  // The light comes from beyond the left side, whatever the pivot.
  const SceneObject* light = cover->Find("Shimmer");
  CHECK(light->LocalPosition().x + light->Rect()->Size().x / 2 == doctest::Approx(0));
  row->Destroy();
  Frames(0.01f);
  // Two of the three covers died with their row, so this id names objects that no longer exist.
  // Stopping has to bear that, and being called twice. The trophy's cover remains as an object and
  // is still counted.
  manager.StopLoading(first);
  manager.StopLoading(first);
  CHECK(count() == 1);
  manager.SetLoading({trophy, trophy});
  // Two requests beside the cover that was left add just one object, which makes 2 and not 3.
  CHECK(count() == 2);
}

TEST_CASE_FIXTURE(Fixture, "a screen of any shape keeps the interface clear of notches, and the world in step") {
  SceneObject* safe = Make("Safe", canvas);
  safe->Rect()->sizeDelta = {};
  safe->Add<SafeAreaPanel>();
  auto* camera = SceneObject::Make("Camera")->Add<Camera>();
  camera->object->Add<CameraFitScreen>();
  // The wide screen shows 5.625 units above the middle. The narrower one would cut off the sides
  // at that height, so it shows more: 10 / (1600 / 1200) = 7.5, which keeps 10 units to either
  // side.
  const float halfHeights[] = {5.625f, 7.5f};
  const Vector2 screens[] = {{2436, 1125}, {1600, 1200}};
  for (int i = 0; i < 2; ++i) {
    Screen::SetPixels(static_cast<int>(screens[i].x), static_cast<int>(screens[i].y));
    Screen::SetNotches(132, 100);
    CHECK(safe->Rect()->Size().x == doctest::Approx(Screen::Size().x - 232));
    // The notches take 132 + 100 = 232 from the width. As they differ, the middle of what is left
    // moves by (132 - 100) / 2 = 16.
    CHECK(safe->LocalPosition().x == doctest::Approx(16));
    CHECK(camera->size == doctest::Approx(halfHeights[i]));
  }
}

TEST_CASE_FIXTURE(Fixture, "the tooltip lies beside its target") {
  TooltipManager& tooltips = *core->tooltipManager;
  const SceneObject* widget = core->topLayerCanvasGO->FindBelow("Tooltip Widget");
  const SceneObject* arrow = widget->FindBelow("Tooltip Arrow");
  struct Case {
    Vector2 target;
    float side, arrowX, arrowY;
  };
  // A side of 1 puts the tooltip above its target with the arrow at its lower edge, -1 below it
  // with the arrow at the upper edge. The target far to the right moves the arrow from the middle
  // to 0.9 of the width.
  for (const Case& c : {Case{{0, 0}, 1, 0.5f, 0}, Case{{-4, 1}, -1, 0.5f, 1}, Case{{4.01f, 1}, -1, 0.9f, 1}}) {
    tooltips.ShowTooltip("Sun", "Warm and round, it makes the garden grow.", c.target);
    const float height = widget->Rect()->Size().y / 100;
    CHECK(height > 0.8f);
    // A hundred units of the interface are one of the world. The tooltip's middle is half its
    // height and a gap of 0.5 away from the target: at a height of 1.2 that is 0.6 + 0.5 = 1.1.
    CHECK(widget->Position().y == doctest::Approx(c.target.y + c.side * (height / 2 + 0.5f)));
    CHECK(arrow->Rect()->anchorMin == Vector2{c.arrowX, c.arrowY});
    Frames(1);
    CHECK(widget->Get<CanvasGroup>()->alpha == 1);
  }
  // A long one grows wider, and near the edge only its arrow stands at the target.
  const Vector2 corner{-Screen::Size().x / 200 + 0.8f, -1};
  tooltips.ShowTooltip({}, "Every purchase brings points, and all of them can be exchanged for surprises!", corner,
                       TooltipArrow::BOTTOM);
  CHECK(widget->FindBelow("Tooltip Text")->Get<Text>()->LineCount() <= 4);
  CHECK(widget->Position().x * 100 - widget->Rect()->Size().x / 2 > -Screen::Size().x / 2);
  CHECK(arrow->Position().x == doctest::Approx(corner.x));
  Frames(1);
  // Showing four tooltips in a row must not leave four tweens at work, or an older one could hide
  // the newest too early.
  CHECK(std::count(Core::globalTweens->begin(), Core::globalTweens->end(), "tooltip") == 1);
  Frames(3.6f);
  CHECK_FALSE(tooltips.IsShowing());
}

TEST_CASE_FIXTURE(Fixture, "a button explains itself until something else is touched") {
  struct Case {
    const char *sprite, *text, *title;
  };
  // Without a text of its own, the button takes the title from its sprite's name. A given text is
  // used as it stands, asterisks included, and needs no sprite.
  for (const Case& c : {Case{"money", "", "Money"}, Case{nullptr, "Any *text*", "Any *text*"}}) {
    SceneObject* button = Make("Button", canvas);
    button->Add<Image>()->sprite = c.sprite ? Sprite::Find(c.sprite) : nullptr;
    button->Add<Button>();
    button->Add<ShowTooltipOnClick>()->tooltipTitleText = c.text;
    Frames(0.01f);
    button->Get<Button>()->Click();
    CHECK(core->tooltipManager->IsShowing());
    CHECK(core->topLayerCanvasGO->FindBelow("Tooltip Title Text")->Get<Text>()->text == c.title);
    // The first touch is on the button and leaves the tooltip open. The second, at 300, is outside
    // its 200 units of width and closes it.
    for (const Vector2 touch : {Vector2{0, 0}, Vector2{300, 0}}) {
      Input::FeedPointer(touch, true);
      Frames(0.01f);
      CHECK(core->tooltipManager->IsShowing() == (touch == Vector2()));
      Input::FeedPointer(touch, false);
      Frames(0.01f);
    }
    button->Destroy();
    Frames(0.01f);
  }
}

TEST_CASE_FIXTURE(Fixture, "texts of what was gained stack, and never run out") {
  TooltipManager& tooltips = *core->tooltipManager;
  const auto shown = [&] {
    std::vector<SceneObject*> texts = core->topLayerCanvasGO->Find("Got Something Text Pool")->Children();
    // The pool keeps its texts when they are done and merely deactivates them, so the active ones
    // are those on show.
    std::erase_if(texts, [](const SceneObject* text) { return !text->IsActive(); });
    return texts;
  };
  for (const char* text : {"+1", "+2", "+3"}) tooltips.ShowGotSomethingText(text);
  for (std::size_t i = 0; i < 3; ++i)
    CHECK(shown().at(i)->LocalPosition().y == doctest::Approx(50 - 30 * static_cast<float>(i)));
  for (int i = 0; i < 20; ++i) tooltips.ShowGotSomethingText("+1", {1, 1});
  CHECK(shown().size() == 23);
  Frames(2.1f);
  CHECK(shown().empty());
  tooltips.ShowGotSomethingText("+1");
  // Once the earlier texts have left, the stack starts at the top again.
  CHECK(shown().at(0)->LocalPosition().y == doctest::Approx(50));
  tooltips.KillAllTweenAndDeactive();
  CHECK(shown().empty());

  // A reward is green and stays longer, at its place in the world as the camera sees it.
  auto* camera = SceneObject::Make("Camera")->Add<Camera>();
  camera->object->tag = "MainCamera";
  camera->object->SetPosition({7, 1});
  Utilities::AddRegular({{RegularType::Gem, 5, "5", "Gem", "gem"}}, true, Vector2{5, 2});
  // The place is taken relative to the camera: 5 - 7 = -2 and 2 - 1 = 1.
  CHECK(shown().at(0)->Position() == Vector2{-2, 1});
  Frames(3.9f);
  // The ordinary texts above were gone after 2.1 seconds. This one is still there after 3.9 and
  // gone after 4.1.
  REQUIRE(shown().size() == 1);
  const Color color = shown()[0]->GetBelow<Text>()->color;
  CHECK(color.g > color.r);
  Frames(0.2f);
  CHECK(shown().empty());
}
