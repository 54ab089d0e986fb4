/*
 * Drives the engine by hand, one Engine::Frame at a time, and checks what each frame did. Witness
 * components add a word to the shared story for each callback, and Take hands that text over and
 * clears it, so a check sees only what came since the last one. The fixture starts the engine for
 * each case and stops it in its destructor, so a case that stops it in between starts it again.
 */
#include <set>

#include "Folder.h"
#include "Testing.h"
#include "engine/Classes.h"
#include "engine/Clock.h"
#include "engine/Engine.h"
#include "engine/Input.h"
#include "engine/MainThread.h"
#include "engine/Scenes.h"
#include "engine/Tween.h"
#include "engine/World.h"

static std::string story;

// Tells each phase of a frame, and what the app does. Scene files name it, so it has no namespace.
struct Witness : Component {
  void OnFirstFrame() override { story += "first "; }
  void OnFrame() override { story += "frame "; }
  void OnLateFrame() override { story += "late "; }
  void OnPause(bool paused) override { story += paused ? "pause " : "resume "; }
  void OnFocus(bool focused) override { story += focused ? "focus " : "blur "; }
  void OnQuit() override { story += "quit "; }
  void OnDisable() override { story += Engine::IsQuitting() ? "last-disable " : "disable "; }
  void OnDestroy() override {
    story += "destroy ";
    // Made in the middle of quitting; Stop has to clear this one away too, which the empty list of
    // roots shows later.
    if (Engine::IsQuitting()) SceneObject::Make("left behind");
  }
  Routine<> Tell() {
    for (;;) {
      co_await NextFrame();
      story += "routine ";
      co_await EndOfFrame();
      story += "end ";
    }
  }
};
template struct Registered<Witness>;

namespace {

std::string Take() { return std::exchange(story, {}); }

struct Fixture {
  Fixture() {
    Files::SetAssets(folder.path, Files::Built());
    Engine::Start({});
    // Drops what witnesses of the case before told while its engine stopped.
    Take();
  }
  ~Fixture() { Engine::Stop(); }
  static void Frame() { Engine::Frame(0.02f); }

  const Folder folder;
};

}  // namespace

TEST_CASE_FIXTURE(Fixture, "a frame has its order") {
  auto* witness = SceneObject::Make("witness")->Add<Witness>();
  witness->StartRoutine(witness->Tell());
  TweenValue(witness, 0, 1, 1, [](float) { story += "tween "; });
  MainThread::Post([] {
    story += "posted ";
    MainThread::Post([] { story += "at once "; });
  });
  Frame();
  // The tween sets its value twice in its first frame and once in the next; what a posted call
  // posts still runs before the frame's first callbacks.
  CHECK(Take() == "posted at once first frame routine tween tween late end ");
  Frame();
  CHECK(Take() == "frame routine tween late end ");
}

TEST_CASE_FIXTURE(Fixture, "a slow screen shows fewer frames, and the game is as quick") {
  const auto stepsOf = [](float seconds) {
    const std::int64_t before = Clock::Frame();
    Engine::Frame(seconds);
    return Clock::Frame() - before;
  };
  CHECK(stepsOf(0.05f) == 1);  // the start has taken its time
  // The counts fit steps of a sixtieth of a second: 0.05 holds 3 of them, 0.1 holds 6 and 0.02 one
  // and a bit.
  CHECK(stepsOf(0.05f) == 3);
  CHECK(stepsOf(0.02f) == 1);
  CHECK(stepsOf(0.5f) == 1);  // a single long one
  CHECK(stepsOf(0.1f) == 6);

  // The way of a finger is shared out among the steps, too.
  for (int way = 0; way < 6; ++way) Input::FeedPointer({10.f * static_cast<float>(way), 0}, true);
  std::set<float> places;
  TweenValue(SceneObject::Make("witness"), 0, 1, 1, [&](float) { places.insert(Input::Position().x); });
  stepsOf(0.1f);
  // Six points for six steps give one place each; taken all at once, they would leave only 50.
  CHECK(places == std::set<float>{0, 10, 20, 30, 40, 50});
}

TEST_CASE_FIXTURE(Fixture, "the app pauses and quits") {
  SceneObject::Make("witness")->Add<Witness>();
  Frame();
  Take();
  Engine::Pause(true);
  Engine::Pause(true);
  Engine::Pause(false);
  Engine::Focus(false);
  CHECK(Take() == "pause resume blur ");
  Engine::Stop();
  CHECK(Take() == "pause quit last-disable destroy ");
  CHECK(World::Roots().empty());
  Engine::Start({});
  CHECK_FALSE(Engine::IsQuitting());
}

TEST_CASE_FIXTURE(Fixture, "scenes change between frames, and wait for leave") {
  Files::Write(folder.path + "/scenes/Home.xml", R"(<scene><object name="Sofa"><Witness/></object></scene>)");
  Files::Write(folder.path + "/scenes/Board.xml", R"(<scene><object name="Chip"/></scene>)");
  Files::Write(folder.path + "/scenes/Broken.xml", R"(<scene><Nonsense/></scene>)");
  Scenes::Add(0, "Home");
  Scenes::Add(1, "Board");
  Scenes::Add(2, "Broken");
  Scenes::Load(3);
  CHECK_FALSE(Scenes::IsLoading());

  SceneObject* core = SceneObject::Make("Core");
  core->MakePersistent();
  SceneObject::Make("Loose");
  Scenes::Load(0);
  CHECK(World::FindByName("Loose"));
  Frame();
  CHECK(Scenes::ActiveName() == "Home");
  CHECK(World::FindByName("Sofa"));
  CHECK_FALSE(World::FindByName("Loose"));
  CHECK(World::FindByName("Core") == core);

  Scenes::Prepare(1);
  CHECK(Scenes::Progress() == 0);
  for (int i = 0; i < 3; ++i) Frame();
  // Stands at 0.9 for as long as the switch isn't allowed: the new scene is prepared, but nothing
  // of it is in the world.
  CHECK(Scenes::Progress() == 0.9f);
  CHECK(Scenes::ActiveIndex() == 0);
  CHECK_FALSE(World::FindByName("Chip"));
  Take();
  Scenes::AllowSwitch();
  Frame();
  // The old scene still gets its whole frame, and goes only after the late phase.
  CHECK(Take() == "frame late disable destroy ");
  CHECK(Scenes::Progress() == 1);
  CHECK(World::FindByName("Chip"));

  Scenes::Load(2);
  Frame();
  CHECK_FALSE(Scenes::IsLoading());
  CHECK(Scenes::ActiveName() == "Board");
}

TEST_CASE_FIXTURE(Fixture, "repeated calls, loops and punches") {
  SceneObject* object = SceneObject::Make("a");
  Tween call = Repeat(object, 0.06f, 0.04f, [] { story += Clock::Frame() + 'a'; });
  for (int i = 0; i < 8; ++i) Frame();
  // Letters are frame numbers, d being 3: the first call comes after 0.06 seconds, or three frames
  // of 0.02, then one every two frames.
  CHECK(Take() == "dfh");
  call.Kill();

  // Two passes of 0.04 seconds, the second one backwards, end after four frames at the place where
  // it began.
  TweenX(object, 10, 0.04f).Loop(true, 2).Ease(Ease::InBack).Id("way").OnLoop(object, [] { story += "loop "; });
  for (int i = 0; i < 5; ++i) Frame();
  CHECK(object->LocalPosition().x == 0);
  CHECK(Take() == "loop loop ");
  CHECK_FALSE(Tweens::IsRunning("way"));

  // The second comes while the first swings.
  PunchScale(object, {0.5f, 0.5f}, 0.1f, 3);
  Frame();
  Frame();
  CHECK(object->LocalScale() != Vector2{1, 1});
  PunchScale(object, {0.5f, 0.5f}, 0.06f, 3);
  for (int i = 0; i < 8; ++i) Frame();
  // Back at exactly one, and not at the scale in mid-swing that the second punch met when it
  // began.
  CHECK(object->LocalScale() == Vector2{1, 1});

  SceneObject* id = SceneObject::Make("id");
  TweenX(object, 1, 1).Id(id);
  CHECK(Tweens::IsRunning(id));
  Tweens::KillAllBut({}, {id});
  CHECK(Tweens::Kill(id) == 1);
}
