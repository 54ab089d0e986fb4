/*
 * Tests what moves by itself: clips read from text, particles, endless tweens and the pool of
 * objects. Fixture puts a ClipPlayer on an object with a child and a Hearer, which writes down the
 * calls made by the clips. Frames steps the engine by 0.1 seconds each, so poses and calls fall on
 * times that can be worked out by hand.
 */
#include "GameFixture.h"
#include "engine/Classes.h"
#include "engine/Clip.h"
#include "engine/ClipPlayer.h"
#include "engine/Fields.h"
#include "engine/Input.h"
#include "engine/ObjectPool.h"
#include "engine/ParticleSystem.h"
#include "engine/Resources.h"
#include "engine/SceneObject.h"
#include "engine/Tween.h"

namespace {

// Counts what clips call.
struct Hearer : Component {
  // Clips call by name, so the operation has to be described here and the class made known by
  // Registered below.
  void Describe(Fields& f) override { f.Operation<&Hearer::Hear>("Hear", this); }
  void Hear(std::string_view what) { heard += what; }
  std::string heard;
};

const std::vector<Clip>& Clips() {
  // Static, because the players are given pointers to these clips.
  static const std::vector<Clip> clips = Clip::Parse("Test", R"(# Moves to the right.
[Move]
x: 0 0, 0.4 4 Linear
Arm.rotation: 0.2 90
call: 0 Hear(a), 0.4 Hear(b)

[Loop]
loop
length: 0.4
scale: 0 1, 0.2 2 Linear
call: 0.1 Hear(.)
)");
  return clips;
}

struct Fixture : Game {
  Fixture() {
    object = SceneObject::Make("thing");
    SceneObject::Make("Arm", object);
    hearer = object->Add<Hearer>();
    player = object->Add<ClipPlayer>();
    for (const Clip& clip : Clips()) player->Add(&clip);
  }
  static void Frames(int count) {
    for (int i = 0; i < count; ++i) Engine::Frame(0.1f);
  }

  SceneObject* object;
  Hearer* hearer;
  ClipPlayer* player;
};

}  // namespace

template struct Registered<Hearer>;

TEST_CASE_FIXTURE(Fixture, "a clip moves its object and ends in its last pose") {
  CHECK(player->Play("Move"));
  Frames(2);
  // After 0.2 of 0.4 seconds the linear move from 0 to 4 is at 2, while the arm reaches its key
  // just then.
  CHECK(object->LocalPosition().x == doctest::Approx(2));
  CHECK(object->Find("Arm")->LocalRotation() == 90);
  CHECK(player->IsPlaying("Test/Move"));
  Frames(3);
  CHECK(object->LocalPosition().x == 4);
  CHECK_FALSE(player->IsPlaying());
  // The calls at the very beginning and the very end are made too, each once.
  CHECK(hearer->heard == "ab");
  CHECK_FALSE(player->Play("Unknown"));
}

TEST_CASE_FIXTURE(Fixture, "what a clip leaves halfway ends where it would have, unless the next one moves it") {
  player->Play("Move");
  Frames(2);
  player->Play("Loop");
  // Loop doesn't move x, so x goes to Move's last value at once instead of staying at 2.
  CHECK(object->LocalPosition().x == 4);
  Frames(1);
  player->Play("Move");
  // Move leaves the scale alone. The loop that was broken off at 1.5 puts it back to 1, not to the
  // 2 of its last key.
  CHECK(object->LocalScale().x == 1);
}

TEST_CASE_FIXTURE(Fixture, "time counts on over loops, and calls come once each time") {
  player->Play("Loop");
  Frames(10);
  // The time isn't wrapped at the length of 0.4. One second holds the calls at 0.1, 0.5 and 0.9,
  // hence three dots.
  CHECK(player->time == doctest::Approx(1));
  CHECK(hearer->heard == "...");
  player->time = 0.1f;
  // Setting the time alone doesn't move the object; the pose for 0.1, halfway from 1 to 2, comes
  // with this call.
  player->ApplyPose();
  CHECK(object->LocalScale().x == doctest::Approx(1.5f));
}

TEST_CASE_FIXTURE(Fixture, "nothing plays on a hidden object") {
  player->Play("Loop");
  object->SetActive(false);
  CHECK_FALSE(player->IsPlaying());
  CHECK_FALSE(player->Play("Loop"));
}

TEST_CASE("a clip file's fault is told with its line") {
  CHECK_THROWS_WITH(Clip::Parse("Box", "[Idle]\nx: 0 0\ny: 0 high"), "clips/Box line 3: no value: \"high\"");
  CHECK_THROWS_WITH(Clip::Parse("Box", "x: 0 0"), "clips/Box line 1: no clip begun before \"x: 0 0\"");
  CHECK_THROWS(Clip::Parse("Box", "[Idle]\nwidth: 0 0"));
}

TEST_CASE("every clip file can be read") {
  for (const std::string& path : Resources::List("clips")) {
    CAPTURE(path);
    CHECK_NOTHROW(Clip::Parse(path, *Resources::Text(path)));
  }
}

TEST_CASE_FIXTURE(Fixture, "particles are the same for the same seed, and end") {
  auto* system = object->Add<ParticleSystem>();
  system->burst = 3;
  system->duration = 0.2f;
  system->lifetime = {0.3f, 0.3f};
  Frames(1);
  system->Play(7);
  Frames(1);
  const Box bounds = system->Bounds();
  CHECK(bounds.Size().Length() > 0);
  system->Play(7);
  Frames(1);
  CHECK(system->Bounds() == bounds);
  // A particle born at the last moment, 0.2, lives 0.3 seconds more. With the frame before, five
  // frames make up this half second.
  Frames(4);
  CHECK_FALSE(system->IsPlaying());
  object->SetActive(false);
  object->SetActive(true);
  CHECK(system->IsPlaying());
}

TEST_CASE_FIXTURE(Fixture, "what moves for ever rests where a round ends, until something happens") {
  player->Play("Loop");
  SceneObject* swing = SceneObject::Make("swing");
  TweenX(swing, 5, 0.3f).Loop(true);
  auto* stars = object->Add<ParticleSystem>();
  stars->loops = true;
  stars->rate = 20;
  const auto rests = [&] {
    const Vector2 place = swing->LocalPosition(), scale = object->LocalScale();
    Frames(1);
    // Compares across one frame, so a pause shows only if nothing moves in it; the stars must be
    // gone altogether.
    return swing->LocalPosition() == place && object->LocalScale() == scale && stars->Bounds() == Box();
  };
  Frames(70);
  CHECK_FALSE(rests());
  Frames(70);
  // Still moving after 7 seconds, at rest after 14. The swing rests at its start and not somewhere
  // on its way.
  CHECK(rests());
  CHECK(swing->LocalPosition().x == doctest::Approx(0));
  // A pointer event wakes them even with no button pressed.
  Input::FeedPointer({}, false);
  Frames(2);
  CHECK_FALSE(rests());
}

TEST_CASE_FIXTURE(Fixture, "a pool hands out what is hidden, and grows") {
  auto* pool = ObjectPool::Make("pool", object, 2);
  SceneObject* first = pool->Take({1, 1});
  SceneObject* second = pool->Take({});
  CHECK(first != second);
  CHECK(first->Position() == Vector2{1, 1});
  // Hiding an object is all it takes to give it back to the pool.
  first->SetActive(false);
  CHECK(pool->Take({}) == first);
  // Both objects are in use again, so a third one is made; the pool never hands out one that is
  // visible.
  CHECK(pool->Take({})->IsActiveInTree());
  CHECK(pool->object->Children().size() == 3);
}
