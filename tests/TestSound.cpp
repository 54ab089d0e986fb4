#include "GameFixture.h"
#include "LogLines.h"
#include "engine/Clock.h"
#include "engine/Mixer.h"
#include "engine/SceneObject.h"
#include "engine/SoundClip.h"
#include "engine/SoundSource.h"

namespace {

struct Fixture : Game {
  Fixture() {
    source = SceneObject::Make("speaker")->Add<SoundSource>();
    source->clip = SoundClip::Find("Sounds/SFX/bomb_1");
  }

  // Frames of 0.05 s until the source is silent.
  float SecondsToEnd() {
    const double start = Clock::Time();
    while (source->IsPlaying() && Clock::Time() - start < 100) Engine::Frame(0.05f);
    return static_cast<float>(Clock::Time() - start);
  }

  SoundSource* source;
};

}  // namespace

TEST_CASE_FIXTURE(Fixture, "clips are found by name and path") {
  REQUIRE(source->clip);
  CHECK(source->clip->name == "bomb_1");
  CHECK(source->clip->length > 0.3f);
  CHECK(SoundClip::Find("bomb_1") == source->clip);
  CHECK(SoundClip::Find("Sounds/BGM_Menu")->length == doctest::Approx(78.26).epsilon(0.001));
  CHECK(SoundClip::Find("Sounds/SFX/no_such_sound") == nullptr);
  CHECK(SoundClip::Find("") == nullptr);
}

TEST_CASE_FIXTURE(Fixture, "without a card sounds last as long as they are") {
  const float length = source->clip->length;
  source->Play();
  CHECK(source->IsPlaying());
  const float seconds = SecondsToEnd();
  CHECK(seconds >= length);
  CHECK(seconds < length + 0.1f);

  source->pitch = 2;
  source->Play();
  CHECK(SecondsToEnd() < length / 2 + 0.1f);

  source->pitch = 1;
  source->SetPosition(length - 0.1f);
  source->Play();
  CHECK(SecondsToEnd() < 0.2f);

  source->pitch = 0;
  source->Play();
  Engine::Frame(5);
  CHECK(source->IsPlaying());
  CHECK(source->Position() == 0);
}

TEST_CASE_FIXTURE(Fixture, "a paused sound waits, a looping one starts over") {
  source->Play();
  Engine::Frame(0.1f);
  source->Pause();
  CHECK_FALSE(source->IsPlaying());
  Engine::Frame(10);
  CHECK(source->Position() == doctest::Approx(0.1f));
  source->Resume();
  CHECK(source->IsPlaying());

  source->loops = true;
  source->SetPosition(0);
  Engine::Frame(source->clip->length * 2.5f);
  CHECK(source->IsPlaying());
  CHECK(source->Position() == doctest::Approx(source->clip->length / 2).epsilon(0.01));

  Mixer::Pause(true);
  Engine::Frame(0.1f);
  Mixer::Pause(false);
  CHECK(source->Position() == doctest::Approx(source->clip->length / 2).epsilon(0.01));
  source->Stop();
  CHECK_FALSE(source->IsPlaying());
}

TEST_CASE_FIXTURE(Fixture, "a missing sound is logged and plays nothing") {
  const LogLines errors(Log::Level::Error);
  source->PlayOnce(nullptr);
  source->clip = nullptr;
  source->Play();
  CHECK(errors.lines.size() == 2);
  CHECK_FALSE(source->IsPlaying());
}

TEST_CASE_FIXTURE(Fixture, "groups have a volume once it was set") {
  float decibels = 5;
  CHECK_FALSE(Mixer::GetVolume("Music", decibels));
  CHECK(Mixer::Loudness("Music") == 1);
  Mixer::SetVolume("Music", -20);
  CHECK(Mixer::GetVolume("Music", decibels));
  CHECK(decibels == -20);
  CHECK(Mixer::Loudness("Music") == doctest::Approx(0.1f));
}
