/*
 * Opens, covers and closes windows by calls, taps and Escape, then compares what they told, what
 * they show and whether the backdrop is up. Two small windows, A and B, carry a Diary that writes
 * its hooks into the string told; dialogue events go into the same string, so one comparison
 * covers the order of both. Told hands that string out and empties it, so a check sees only what
 * came since the last one. Frames between the steps lets windows finish opening or closing, and
 * several checks depend on that not having happened yet.
 */
#include "GameFixture.h"
#include "engine/Button.h"
#include "engine/CanvasGroup.h"
#include "engine/Image.h"
#include "engine/Input.h"
#include "engine/SceneObject.h"
#include "engine/Scenes.h"
#include "engine/Templates.h"
#include "engine/Text.h"
#include "foundation/RewardTexts.h"
#include "foundation/SaveManager.h"
#include "shell/Core.h"
#include "shell/windows/WClaimReward.h"
#include "shell/windows/WConfirmation.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WLoading.h"
#include "shell/windows/WindowController.h"
#include "shell/windows/WindowControllerEscapeInterceptor.h"
#include "shell/windows/WindowManager.h"
#include "vaza/dialogues/DialogueManager.h"

namespace {

std::string told;  // what happened to windows, in order

// Tells each of its hooks.
class Diary final : public WindowBase {
 public:
  void OnWindowClosed() override { Tell("closed"); }
  void OnWindowOpen() override { Tell("open"); }
  void OnWindowDeactivated() override { Tell("covered"); }
  void OnWindowActivated() override { Tell("top"); }
  void OnWindowReactivated() override { Tell("back"); }
  // The cast throws for anything but a std::string, so a test must pass std::string("rain") and
  // not a bare literal. A window shown with {} doesn't get this call.
  void InitWithData(const std::any& data) override { Tell("data " + std::any_cast<std::string>(data)); }

 private:
  void Tell(const std::string& what) { told += object->name + " " + what + ", "; }
};

struct Fixture : Game {
  Fixture() {
    core = Core::Instance();
    core->Init();
    windows = core->windowManager;
    for (const char* name : {"A", "B"}) {
      SceneObject* window = SceneObject::Make(name);
      window->Add<WindowController>();
      window->Add<Diary>();
      Templates::Add(std::string("Windows/Test/") + name, window);
    }
    core->dialogueManager->DialogueEvent.Add(core, [](std::string event) { told += event + ", "; });
    // Lets the start settle before told is emptied, as the string is shared by all tests and must
    // begin blank.
    Frames(0.1f);
    told.clear();
  }
  static void Escape() {
    Input::FeedKey(Input::Key::Escape, true);
    Frames(0.01f);
    Input::FeedKey(Input::Key::Escape, false);
  }
  static std::string Told() { return std::exchange(told, {}); }
  // Press and release each get a frame of their own. The button is looked up anew for both, so it
  // has to exist until the release.
  static void Tap(const char* button) {
    for (const bool isDown : {true, false}) {
      Input::FeedPointer(World::FindByName(button)->Position() * 100, isDown);
      Frames(0.01f);
    }
  }
  static std::string TextOf(const char* object) { return World::FindByName(object)->GetBelow<Text>()->text; }

  bool IsDimmed() const { return core->overlayCanvas->Find("Black BG")->IsActive(); }

  Core* core;
  WindowManager* windows;
};

}  // namespace

// An explicit instantiation has to stand in a namespace that encloses its template, so this comes
// after the unnamed one is closed.
template struct Registered<Diary>;

TEST_CASE_FIXTURE(Fixture, "windows hear what happens to them") {
  windows->ShowWindow("Test/A", std::string("rain"));
  CHECK(Told() == "A data rain, A top, ");
  Frames(0.25f);
  CHECK(Told() == "A open, window_opened, ");
  // With false as the last argument the window is ready within the call: it tells "back" instead
  // of "open", and no frame is needed.
  windows->ShowWindow("Test/B", {}, false);
  CHECK(Told() == "A covered, B top, window_opened, B back, ");

  windows->CloseActiveWindow(true, {core, [] { told += "done, "; }});
  CHECK(windows->IsWindowCurrentlyActive("B"));
  Frames(0.2f);
  // The window below is told first that it's on top again; B's own end follows, and the callback
  // runs last, after window_closed.
  CHECK(Told() == "B covered, A top, window_opened, A back, B closed, window_closed, done, ");
  CHECK(IsDimmed());
  CHECK_FALSE(World::FindByName("B"));

  windows->CloseActiveWindow();
  Frames(0.2f);
  CHECK(Told() == "A closed, window_closed, ");
  CHECK_FALSE(IsDimmed());
  CHECK_FALSE(windows->CurrentActiveWindow());
}

TEST_CASE_FIXTURE(Fixture, "a window can be brought to the top, or closed below it") {
  SceneObject* a = windows->ShowWindow("Test/A", {}, false);
  SceneObject* b = windows->ShowWindow("Test/B", {}, false);
  Told();
  windows->ShowWindow(a->Get<WindowController>(), {}, false);
  CHECK(Told() == "B covered, A top, window_opened, A back, ");
  // A is on top already, so showing it again tells nothing.
  windows->ShowWindow(a->Get<WindowController>(), {}, false);
  CHECK(Told() == "");
  b->Get<WindowController>()->CloseWindow();
  Frames(0.2f);
  CHECK(Told() == "B closed, window_closed, ");
  CHECK(windows->CurrentActiveWindow() == a);
}

TEST_CASE_FIXTURE(Fixture, "a kept window can be shown again") {
  auto* controller = windows->ShowWindow("Test/A")->Get<WindowController>();
  Frames(0.3f);
  controller->CloseWindow(true, false);
  Frames(0.2f);
  CHECK_FALSE(controller->object->IsActive());
  // Closing left the window hidden but alive. Shown without a frame to follow, it must have its
  // full size and take input at once.
  controller->ShowWindow({}, false);
  CHECK(controller->object->LocalScale() == Vector2{1, 1});
  CHECK(CanvasGroup::LetsInteract(*controller->object));
}

TEST_CASE_FIXTURE(Fixture, "a change of scene closes all windows, also those that are closing") {
  for (const char* path : {"Test/A", "Test/B", "Test/A"}) windows->ShowWindow(path, {}, false);
  windows->CloseActiveWindow();
  Told();
  Scenes::Add(9, "TitleScene");
  core->LoadScene(9);
  // Two of the three windows have ended by the time LoadScene returns; the third tells its end
  // only in the frames after it.
  CHECK(Told() == "B closed, window_closed, A closed, window_closed, ");
  Frames(0.2f);
  CHECK(Told() == "A closed, window_closed, ");
  CHECK_FALSE(IsDimmed());
}

TEST_CASE_FIXTURE(Fixture, "a window that opens again when it closes can be closed with all others") {
  windows->ShowWindow("Test/A", {}, false);
  // The function refers to itself, so each information window that closes opens the next.
  // CloseAllWindow must still return, and leave the newest one standing.
  const std::function<void()> retry = [&] { windows->ShowInfo({.message = "No network"}, {core, retry}); };
  retry();
  windows->CloseAllWindow();
  CHECK(Told().find("A closed") != std::string::npos);
  CHECK(windows->IsWindowCurrentlyActive("WInfo"));
}

TEST_CASE_FIXTURE(Fixture, "what opens over a window that takes taps during a talk can be answered") {
  core->SetUnblockableObject(windows->ShowInfo({.message = "photo"})->object);
  core->SetBlockInput(true);
  // Only the window below was made exempt from the block, yet the tap has to reach this one. The
  // text "photo" afterwards proves that the upper window closed and the lower didn't.
  windows->ShowInfo({.message = "shared"});
  Frames(0.3f);
  Tap("Positive");
  Frames(0.3f);
  CHECK(TextOf("Message") == "photo");
  core->SetBlockInput(false);
}

TEST_CASE_FIXTURE(Fixture, "Escape closes the top window, if that lets it") {
  windows->ShowInfo({.message = "below"});
  SceneObject* top = windows->ShowInfo({.message = "above"})->object;
  Escape();
  CHECK(windows->CurrentActiveWindow() == top);  // still opening
  Frames(0.3f);
  top->Get<WindowController>()->closableByPressingBack = false;
  core->SetBlockInput(true);
  // This press meets blocked input, the next one only closableByPressingBack = false; neither may
  // close the window.
  Escape();
  core->SetBlockInput(false);
  Escape();
  Frames(0.3f);
  CHECK(windows->CurrentActiveWindow() == top);

  auto* interceptor = top->Add<WindowControllerEscapeInterceptor>();
  // The flag is still false here, so it's the interceptor that makes the next Escape close the
  // window.
  interceptor->calls = "close";
  Escape();
  Frames(0.3f);
  CHECK(TextOf("Message") == "below");
  Escape();
  Frames(0.3f);
  CHECK_FALSE(windows->CurrentActiveWindow());
}

TEST_CASE_FIXTURE(Fixture, "a double tap answers once") {
  int answers = 0;
  // Each subcase runs the whole test anew with its own fixture, so the count starts at zero and
  // the checks at the end hold for all three. The question gets this same callback for both
  // buttons, so a late tap on "No" would also be counted.
  const Callback<> answer(core, [&] { ++answers; });
  SUBCASE("info") {
    windows->ShowInfo({.posAction = answer});
    Frames(0.3f);
    Tap("Positive");
    Tap("Positive");
  }
  SUBCASE("question") {
    windows->ShowWindow("AllScene/WConfirmation", WConfirmationData{"Leave?", "", answer, answer, "", ""});
    Frames(0.3f);
    Tap("Yes");
    Tap("Yes");
    Tap("No");
    CHECK(answers == 0);  // not before it has closed
  }
  SUBCASE("reward") {
    windows->ShowClaimReward({}, answer);
    Frames(0.3f);
    Tap("Claim");
    Tap("Claim");
  }
  Frames(0.3f);
  CHECK(answers == 1);
  CHECK_FALSE(windows->CurrentActiveWindow());
}

TEST_CASE_FIXTURE(Fixture, "an information window has up to two buttons") {
  int closed = 0;
  windows->ShowInfo({}, {core, [&] { ++closed; }});
  CHECK(TextOf("Positive") == "OK");
  CHECK_FALSE(World::FindByName("Negative"));
  CHECK_FALSE(World::FindByName("Ribbon"));
  CHECK_FALSE(World::FindByName("CloseButton"));
  Frames(0.3f);
  Tap("Positive");
  Frames(0.2f);
  CHECK(closed == 1);

  windows->ShowInfo({.title = "Rain", .posButtonText = "Stay", .negButtonText = "Go", .hasCloseButton = true});
  CHECK(TextOf("Ribbon") == "Rain");
  CHECK(TextOf("Positive") == "Stay");
  CHECK(TextOf("Negative") == "Go");
  Frames(0.3f);
  Tap("CloseButton");
  Frames(0.2f);
  CHECK_FALSE(windows->CurrentActiveWindow());
}

TEST_CASE_FIXTURE(Fixture, "rewards are the player's as soon as the window shows them") {
  const double coins = SaveManager::privateData().totalCoins;
  windows->ShowClaimReward({"", Utilities::ParseRegular("100 money|2 gem"), "gift"});
  // Checked before any frame has run: the rewards are booked within the call, not when the player
  // claims them.
  CHECK(SaveManager::privateData().totalCoins == coins + 100);
  CHECK(SaveManager::privateData().totalGems == 2);
  CHECK(TextOf("Ribbon") == "Congratulations");
  Frames(0.3f);
  const std::vector<SceneObject*>& cards = World::FindByName("Cards")->Children();
  REQUIRE(cards.size() == 3);  // with the hidden one that they were copied from
  CHECK(cards[1]->FindBelow("Amount")->Get<Text>()->text == "100");
  Escape();
  Frames(0.3f);
  // Still up by exactly 100: leaving by Escape neither takes the reward back nor gives it twice.
  CHECK(SaveManager::privateData().totalCoins == coins + 100);
}

TEST_CASE_FIXTURE(Fixture, "a window that isn't there opens nothing") {
  CHECK_FALSE(windows->ShowWindow("AllScene/WNothing"));
  CHECK_FALSE(windows->CurrentActiveWindow());
  CHECK_FALSE(IsDimmed());
}

TEST_CASE_FIXTURE(Fixture, "a short wait takes the taps, but doesn't flash up") {
  const SceneObject* window = windows->ShowLoading("Wait")->object;
  const Image* backdrop = World::FindByName("Black BG")->Get<Image>();
  CHECK(TextOf("Message") == "Wait");
  Frames(0.3f);
  CHECK(IsDimmed());
  CHECK(backdrop->color.a == 0);
  CHECK(window->LocalScale().x < 0.01f);
  // Until 0.3 seconds the window is there but invisible; by 0.7 seconds it must have its full
  // size.
  Frames(0.4f);
  CHECK(backdrop->color.a > 0.5f);
  CHECK(window->LocalScale().x == 1);
}
