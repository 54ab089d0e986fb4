/*
 * Plays effects on a board and checks where they fly, how long they take and that no locker stays
 * behind. A case registers a template by name, sets its values, emits a copy and steps frames,
 * mostly through Run, which counts simulated time, so the bounds hold on a slow machine too. The
 * warnings gathered in errors are a second result: none where all goes well, and a line with the
 * effect's name or the error where it can't.
 */
#include "BoardFixture.h"
#include "LogLines.h"
#include "board/BoardContents.h"
#include "board/effects/CollectionEffect.h"
#include "board/effects/LineExplosionEffect.h"
#include "board/effects/RocketEffect.h"
#include "engine/Clip.h"
#include "engine/ClipPlayer.h"
#include "engine/Engine.h"

namespace {

struct Effects : Board {
  // Starts it at the origin and runs until it has gone; gives the seconds.
  float Run(IEffect* effect) {
    effect->Play();
    effect->Play();  // once is enough
    const Ref<IEffect> running = effect;
    float time = 0;
    for (; running && time < 10; time += 0.01f) {
      // A strike with killAfterLifetime off stays after its arrival, so its end has to be asked
      // for; otherwise the loop would run on to its limit of 10 seconds.
      if (auto* strike = running->As<StrikeEffect>(); strike && strike->IsComplete()) break;
      Engine::Frame(0.01f);
    }
    return time;
  }

  SceneObject* folder = *BoardContents::sceneFolder = SceneObject::Make("folder");
  const LogLines errors{Log::Level::Warning};
};

struct Landing : Component {
  void Land() {
    ++count;
    // Has to be read during the call, since the lockers are empty again once the flight is over.
    heldBoard = !ISlotContent::gravityLockers->IsEmpty();
  }
  int count = 0;
  bool heldBoard = false;
};

Routine<> Fail() {
  co_await NextFrame();
  throw std::runtime_error("no way");
}

}  // namespace

TEST_CASE_FIXTURE(Effects, "What flies lands on its target, also when that moves, and holds the board until then") {
  auto* node = Register<NodeEffect>("Node");
  node->speed = {2, 2};
  node->offsetAngle = {0, 360};
  auto* rocket = Register<RocketEffect>("Rocket");
  rocket->speed = {10, 10};
  rocket->offsetDistace = {1, 1};
  rocket->offsetAngle = {90, 90};
  auto* icon = Register<CollectionEffect>("Icon");
  icon->speed = {2, 2};

  struct Case {
    std::string name;
    float least, most;
  };
  for (const Case& test : std::vector<Case>{{"Node", 0.4f, 0.52f}, {"Rocket", 0.3f, 0.6f}, {"Icon", 0.4f, 0.52f}}) {
    CAPTURE(test.name);
    auto* strike = Content::Emit<StrikeEffect>(test.name);
    strike->killAfterLifetime = false;
    SceneObject* target = SceneObject::Make("target");
    target->SetPosition({3, 1});
    strike->SetTarget(target);
    auto* landing = target->Add<Landing>();
    strike->onReach.Add(landing, &Landing::Land);
    strike->Play();
    Board::Run(0.1f);
    // Moves in mid-flight: a strike that kept the first place would end a whole unit away from
    // where the check below looks.
    target->SetPosition({3, 2});
    const float time = 0.1f + Run(strike);
    CHECK(time >= test.least);
    CHECK(time <= test.most);
    CHECK(Distance(strike->object->Position(), {3, 2}) < 0.001f);
    CHECK(landing->count == 1);
    CHECK(landing->heldBoard);
    CHECK(ISlotContent::gravityLockers->IsEmpty());
    CHECK(ISlotContent::targetCollectionLockers->IsEmpty());
  }
  CHECK(errors.lines == std::vector<std::string>());
}

TEST_CASE_FIXTURE(Effects, "A rocket that starts on its target comes back to it") {
  auto* rocket = Register<RocketEffect>("Rocket");
  rocket->speed = {10, 10};
  rocket->offsetDistace = {1, 1};
  Board::Run(0.1f);
  CHECK(Run(Content::Emit<IEffect>("Rocket")) < 1);
}

TEST_CASE_FIXTURE(Effects, "What shows itself first flies after that, and only then leaves its first part behind") {
  // Static, as the player is given the address of the clip, which has to outlive the template and
  // its copies.
  static const std::vector<Clip> clips = Clip::Parse("Test", "[OnAwake]\nscale: 0 0, 0.3 1\n");
  auto* node = Register<NodeEffect>("Node");
  node->speed = {5, 5};
  node->shouldWaitForAwakeAnim = true;
  node->object->Add<ContentAnimator>();
  node->object->Add<ClipPlayer>()->Add(&clips.front());
  SceneObject::Make("OnAwake", node->object)->SetActive(false);

  auto* strike = Content::Emit<StrikeEffect>("Node");
  // Looked up before the flight, because afterwards the part hangs below folder and no longer
  // below the strike.
  const Ref<SceneObject> part = strike->object->Find("OnAwake");
  strike->SetTarget(Vector2{3, 1});
  strike->Play();
  // The clip takes 0.3 seconds, so after 0.2 the strike still waits at the origin, and after 0.4
  // it is on its way.
  Board::Run(0.2f);
  CHECK(strike->object->Position() == Vector2());
  CHECK_FALSE(part->IsActive());
  Board::Run(0.2f);
  CHECK(strike->object->Position() != Vector2());
  CHECK(part->IsActive());
  CHECK(part->Parent() == folder);
}

TEST_CASE_FIXTURE(Effects, "An arrival that fails doesn't hold the board for ever") {
  auto* node = Register<NodeEffect>("Node");
  node->speed = {5, 5};
  auto* strike = Content::Emit<StrikeEffect>("Node");
  strike->onReachRoutine = Fail();
  CHECK(Run(strike) < 1);
  CHECK(ISlotContent::gravityLockers->IsEmpty());
  CHECK(errors.Tell("no way"));
}

TEST_CASE_FIXTURE(Effects, "An effect that can't end ends at once and is named in the log") {
  Register<RocketEffect>("Snail")->speed = {1, 1};
  // Has no child "Effector", which is what the next case adds to get its beams.
  Register<LineExplosionEffect>("Beamless");
  for (const std::string name : {"Snail", "Beamless"}) {
    CAPTURE(name);
    CHECK(Run(Content::Emit<IEffect>(name)) < 0.05f);
    CHECK(errors.Tell(name));
  }
  CHECK(ISlotContent::gravityLockers->IsEmpty());
}

TEST_CASE_FIXTURE(Effects, "A line explosion shows a beam for each ray, and lasts as long as they do") {
  Register<LineExplosionEffect>("Lines");
  SceneObject* beam = SceneObject::Make("Effector", Content::GetTemplate("Lines"));
  beam->Add<ParticleEffect>();
  beam->SetActive(false);

  auto* lines = Content::Emit<LineExplosionEffect>("Lines");
  lines->SetSides({Side::Left, Side::Top, Side::BottomRight});
  std::vector<float> angles;
  // The inactive template of the beam is a child as well, so only active ones count: Left turns to
  // 180 degrees, Top to 90 and BottomRight to 315, in the order of the sides.
  for (const SceneObject* child : lines->object->Children())
    if (child->IsActive()) angles.push_back(child->Rotation());
  CHECK(angles == std::vector<float>{180, 90, 315});
  const float time = Run(lines);
  CHECK(time >= 0.49f);
  CHECK(time <= 0.6f);
  CHECK(errors.lines == std::vector<std::string>());
}
