/*
 * Tests the engine's ground floor: objects and their hooks, references, routines, replies,
 * callbacks, events and tweens. Teller components write a short mark into the shared story
 * whenever something happens to them, Frame() moves time on by one step, and Take() hands out the
 * story and empties it. A test therefore calls Take() first to drop the marks of its own setup,
 * and then compares the exact text.
 */
#include "LogLines.h"
#include "Testing.h"
#include "engine/Classes.h"
#include "engine/Clock.h"
#include "engine/Event.h"
#include "engine/Fields.h"
#include "engine/Patience.h"
#include "engine/Reply.h"
#include "engine/Routines.h"
#include "engine/RunState.h"
#include "engine/Tween.h"
#include "engine/World.h"

namespace {

std::string story;  // what happened, in order

// The order is what the tests rely on: first-frame hooks come before the ordinary ones, routines
// and tweens after them, and removals last. An object destroyed before a frame thus still lives
// through that frame.
void Frame(float seconds = 0.1f) {
  Clock::Advance(seconds, true);
  World::RunFirstFrames();
  World::RunFrames();
  Routines::StepAll();
  Tweens::StepAll();
  World::RunLateFrames();
  Routines::StepEndOfFrame();
  World::RunRemovals();
}

struct Fixture {
  Fixture() {
    RunStateBase::ResetAll();
    story.clear();
  }
  ~Fixture() {
    // Clearing may still add marks to the story; the next constructor drops them.
    World::Clear(true);
    Routines::Clear();
    Tweens::Clear();
    World::RunRemovals();
  }
};

// Tells each hook by one letter.
struct Teller : Component {
  void Describe(Fields& f) override { f("word", word)("friendly", other)("list", list); }
  void OnCreate() override { Tell("c"); }
  void OnEnable() override { Tell("e"); }
  void OnFirstFrame() override { Tell("1"); }
  void OnFrame() override { Tell("f"); }
  void OnDisable() override { Tell("d"); }
  void OnDestroy() override { Tell("x"); }
  // Only the first letter of the object's name is told, so "parent" being enabled gives "pe ".
  // Objects that have to be told apart need different initials.
  void Tell(const char* what) { story += object->name.substr(0, 1) + what + " "; }

  Routine<int> Count(int to) {
    for (int i = 0; i < to; ++i) co_await NextFrame();
    co_return to;
  }
  Routine<> Wait() {
    Tell("<");
    const int frames = co_await Count(2);
    Tell(std::to_string(frames).c_str());
    co_await Seconds(0.25f);
    Tell(">");
  }
  Routine<> WaitFor(RunningRoutine other) {
    co_await other;
    Tell("!");
  }
  Routine<> Hear(Reply<int> answer) {
    const bool hasCome = co_await CameWithin(0.25, answer);
    Tell(hasCome ? std::to_string(*answer).c_str() : "nothing");
  }
  Routine<> UseDead() {
    // The pause gives the test time to remove the other object. Using the dead reference then ends
    // the routine, so the last mark isn't reached.
    co_await NextFrame();
    other->Tell("?");
    Tell("never");
  }

  std::string word;
  Ref<Teller> other;
  std::vector<Ref<SceneObject>> list;
};

std::string Take() { return std::exchange(story, {}); }

}  // namespace

// Instantiates all members of Registered for Teller, even those that nothing here uses.
template struct Registered<Teller>;

TEST_CASE_FIXTURE(Fixture, "hooks run in order, once shown, and for the last time at removal") {
  SceneObject* parent = SceneObject::Make("parent");
  parent->SetActive(false);
  parent->Add<Teller>();
  SceneObject::Make("kid", parent)->Add<Teller>();
  Frame();
  // An object that hasn't been shown gets no hook at all, not even OnCreate().
  CHECK(Take() == "");
  parent->SetActive(true);
  CHECK(Take() == "pc pe kc ke ");
  Frame();
  CHECK(Take() == "p1 k1 pf kf ");
  parent->SetActive(false);
  parent->SetActive(true);
  CHECK(Take() == "pd kd pe ke ");

  const Ref<SceneObject> reference = parent;
  parent->Destroy();
  parent->Destroy();
  CHECK(reference);
  Frame();
  // The second Destroy() adds nothing: each hook runs once. Both objects get a last OnFrame(),
  // then are disabled, parent first, and only then destroyed.
  CHECK(Take() == "pf kf pd kd px kx ");
  CHECK_FALSE(reference);
}

TEST_CASE_FIXTURE(Fixture, "what is taken out of a removed object in time lives on") {
  SceneObject* removed = SceneObject::Make("removed");
  const Ref<SceneObject> child = SceneObject::Make("child", removed), saved = SceneObject::Make("saved", removed);
  removed->Destroy();
  CHECK(saved->IsDoomed());
  // The parent's Destroy() has doomed the child objects at once, but removal waits for the end of
  // the frame. Moving one out before that lifts the doom.
  saved->SetParent(nullptr);
  Frame();
  CHECK_FALSE(child);
  REQUIRE(saved);
  CHECK_FALSE(saved->IsDoomed());
  saved->Destroy();
  Frame();
  CHECK_FALSE(saved);
}

TEST_CASE_FIXTURE(Fixture, "references inside a copied tree lead into the copy") {
  SceneObject* tree = SceneObject::Make("tree");
  SceneObject* leaf = SceneObject::Make("leaf", tree);
  SceneObject* stranger = SceneObject::Make("stranger");
  auto* teller = tree->Add<Teller>();
  teller->word = "hello";
  teller->other = leaf->Add<Teller>();
  teller->list = {leaf, stranger};

  SceneObject* copy = tree->Copy();
  auto* twin = copy->Get<Teller>();
  CHECK(copy->name == "tree(Clone)");
  CHECK(twin->word == "hello");
  CHECK(twin->other->object == copy->Find("leaf"));
  CHECK(twin->list[0] == copy->Find("leaf"));
  // An object outside the tree has no counterpart in the copy, so the reference stays with the
  // original.
  CHECK(twin->list[1] == stranger);
}

TEST_CASE_FIXTURE(Fixture, "routines wait, return values and end with their host") {
  auto* a = SceneObject::Make("a")->Add<Teller>();
  auto* b = SceneObject::Make("b")->Add<Teller>();
  Take();
  b->StartRoutine(b->WaitFor(a->StartRoutine(a->Wait())));
  CHECK(Take() == "a< ");
  a->SetEnabled(false);
  b->SetEnabled(false);
  Take();
  // Disabled components get no OnFrame(), yet their routines go on. Count(2) ends in the second
  // frame; the 0.25 seconds then take three frames of 0.1, and b, waiting for a, goes on in the
  // same frame.
  Frame();
  CHECK(Take() == "");
  Frame();
  CHECK(Take() == "a2 ");
  Frame();
  Frame();
  Frame();
  CHECK(Take() == "a> b! ");  // both in one frame

  // A member routine that another object hosts keeps its object's memory.
  b->StartRoutine(a->Wait());
  a->object->DestroyNow();
  Frame();
  Frame();
  Take();
  b->object->Destroy();
  Frame();
  Frame();
  CHECK(Take() == "bx ");
}

TEST_CASE_FIXTURE(Fixture, "a routine hears what is answered in time, unless the answer's owner is gone") {
  struct Case {
    int frame;  // of the answer; the wait begins in the first
    bool isOwnerGone;
    const char* heard;
  };
  // The limit is 0.25 seconds. An answer in frame 0 is there before the wait begins; one in frame
  // 2 comes after 0.2 seconds and counts, although the next step leads to 0.3; one in frame 5 is
  // too late. With its owner gone the callback does nothing, so the wait runs out.
  for (const Case& now : {Case{0, false, "a7 "}, {2, false, "a7 "}, {5, false, "anothing "}, {2, true, "anothing "}}) {
    CAPTURE(now.frame);
    auto* a = SceneObject::Make("a")->Add<Teller>();
    a->SetEnabled(false);
    Take();
    SceneObject* owner = SceneObject::Make("owner");
    const Reply<int> reply;
    const Callback<int> answer = reply.To(owner);
    if (now.isOwnerGone) owner->DestroyNow();
    for (int frame = 0; frame < 7; ++frame) {
      if (frame == now.frame) answer(7);
      if (frame == 0) a->StartRoutine(a->Hear(reply));
      Frame();
    }
    CHECK(Take() == now.heard);
  }
}

TEST_CASE_FIXTURE(Fixture, "a dead reference ends only the routine that used it") {
  const LogLines errors;
  auto* a = SceneObject::Make("a")->Add<Teller>();
  auto* b = SceneObject::Make("friend")->Add<Teller>();
  a->other = b;
  a->StartRoutine(a->UseDead());
  b->object->DestroyNow();
  Frame();
  CHECK(errors.Tell("friend"));
  CHECK(Take().find("never") == std::string::npos);
}

TEST_CASE_FIXTURE(Fixture, "a callback does nothing when its owner was removed, be it before it was made") {
  auto* a = SceneObject::Make("a")->Add<Teller>();
  const Callback<> before(a, &Teller::OnFrame);
  a->object->DestroyNow();
  const Callback<> after(a, &Teller::OnFrame);
  Take();
  before();
  after();
  CHECK(Take().empty());
}

TEST_CASE_FIXTURE(Fixture, "listeners may come and go during a raise") {
  auto* a = SceneObject::Make("a")->Add<Teller>();
  auto* b = SceneObject::Make("b")->Add<Teller>();
  Take();
  Event<> event;
  event.Add(a, &Teller::OnFirstFrame);
  event.Add(a, [&] {
    event.Remove(b, &Teller::OnFrame);
    event.Add(b, &Teller::OnFirstFrame);
  });
  event.Add(b, &Teller::OnFrame);
  event();
  // During a raise a removed listener is skipped at once, while an added one has to wait for the
  // next raise.
  CHECK(Take() == "a1 ");
  a->object->DestroyNow();
  Take();
  event();
  CHECK(Take() == "b1 ");
}

TEST_CASE_FIXTURE(Fixture, "an event that is hardly ever raised forgets the listeners of removed objects") {
  Event<> event;
  const auto kept = std::make_shared<int>();
  for (int visits = 0; visits < 300; ++visits) {
    SceneObject* screen = SceneObject::Make("screen");
    event.Add(screen, [kept] {});
    screen->Destroy();
    Frame();
  }
  // Each listener holds a share of kept, so the count shows how many are left. The event isn't
  // raised, so they must be dropped without it.
  CHECK(kept.use_count() < 10);
}

TEST_CASE_FIXTURE(Fixture, "tweens start after their delay and land exactly") {
  SceneObject* object = SceneObject::Make("a");
  auto* teller = object->Add<Teller>();
  teller->SetEnabled(false);
  Take();
  TweenX(object, 10, 0.2f).Ease(Ease::Linear);
  // Starts when the first tween ends, at 0.2 seconds, and is done at 0.4, within the five frames.
  // The end is compared with ==, so the last step has to set the target itself and not a sum of
  // steps.
  TweenX(object, 0.3f, 0.2f).Delay(0.2f).Ease(Ease::Linear).OnDone(teller, [=] { teller->Tell("!"); });
  Frame();
  CHECK(object->LocalPosition().x == doctest::Approx(5));
  for (int i = 0; i < 4; ++i) Frame();
  CHECK(object->LocalPosition().x == 0.3f);
  CHECK(Take() == "a! ");

  TweenX(object, 1, 1).Id("way").OnDone(teller, [=] { teller->Tell("never"); });
  CHECK(Tweens::Kill("way") == 1);
  object->Destroy();
  TweenX(object, 1, 0).OnDone(teller, [=] { teller->Tell("in time"); });
  Frame();
  CHECK(Take().find("never") == std::string::npos);
}
