/*
 * Runs the whole game frame by frame and checks what its sound sources do: music and its
 * transitions, effects with their callbacks, switches and volumes, the board's own tracks, and the
 * presence of named clips. The tests ask the audio manager for a sound, let time pass, and then
 * read the sources on its object or in its pool. Time moves only through frames, so lengths and
 * fades are measured in game seconds. Settings are expected to outlive a restart of the game.
 */
#include "GameFixture.h"
#include "engine/SceneObject.h"
#include "engine/SoundClip.h"
#include "engine/SoundSource.h"
#include "engine/Tween.h"
#include "foundation/SaveManager.h"
#include "shell/AudioAssistant.h"
#include "shell/AudioManager.h"
#include "shell/Core.h"

namespace {

struct Fixture : Game {
  static AudioManager& Audio() { return *AudioManager::Instance(); }
  static const SoundClip* Clip(const char* name) { return SoundClip::Find(name); }
  // The loudness of each piece of music that plays, the main one first.
  static std::vector<float> Music() {
    std::vector<float> volumes;
    // A muted source still gives an entry, of 0, so the length of the list is the number of
    // sources that play, heard or not.
    for (const SoundSource* source : Audio().object->GetAll<SoundSource>())
      if (source->IsPlaying()) volumes.push_back(source->muted ? 0 : source->volume);
    return volumes;
  }

  // The clips are looked up after the base class has been constructed, so the game is already
  // there when they are searched for.
  const SoundClip* menu = Clip("BGM_Menu");
  const SoundClip* game = Clip("BGM_Game");
  const SoundClip* pop = Clip("bomb_1");
};

}  // namespace

TEST_CASE_FIXTURE(Fixture, "what was switched off stays off in the next run") {
  CHECK(Audio().IsMusicOn());
  CHECK(Audio().MusicVolume() == 1);
  Audio().ToggleBGMMute(false);
  Audio().SetBGMVolume(0.5f);
  // More than full volume is asked for on purpose: after the restart it reads as 1.
  Audio().SetSFXVolume(1.5f);

  Restart();
  Audio().PlayBGM(menu);
  Frames(0.1f);
  CHECK_FALSE(Audio().IsMusicOn());
  CHECK(Audio().IsSoundOn());
  CHECK_FALSE(Audio().IsMasterMute());
  CHECK(Audio().SoundVolume() == 1);
  // Music that is switched off still plays, muted, which is why switching it on below is heard at
  // once and at the saved volume of 0.5.
  CHECK(Music() == std::vector<float>{0});
  Audio().ToggleBGMMute(true);
  CHECK(Music() == std::vector<float>{0.5f});
  Audio().ToggleMute(false);
  CHECK(Audio().IsMasterMute());
  CHECK(World::FindAll<AudioManager>().size() == 1);
}

TEST_CASE_FIXTURE(Fixture, "one piece of music follows another in three ways") {
  // A path finds the same clip as the name alone does. With no music before it the piece is
  // current at once, despite the fade of 5 seconds.
  Audio().PlayBGM("Sounds/BGM_Menu", MusicTransition::LinearFade, 5);
  CHECK(Audio().CurrentMusicClip() == menu);  // nothing was there to fade
  Frames(1);

  // doctest runs the test from the top for each subcase, so all three begin with the menu music
  // and share the checks that follow them.
  SUBCASE("one fades out, then the other in") {
    // The second given is the length of each half. After 0.5 s the old piece is at half volume,
    // and at 1.5 s the new one is halfway in.
    Audio().PlayBGM(game, MusicTransition::LinearFade, 1);
    Frames(0.5f);
    CHECK(Audio().CurrentMusicClip() == menu);
    CHECK(Music().at(0) == doctest::Approx(0.5f).epsilon(0.05));
    Frames(1);
    CHECK(Music().at(0) == doctest::Approx(0.5f).epsilon(0.1));
  }
  SUBCASE("both at a time") {
    Audio().PlayBGM(game, MusicTransition::CrossFade, 1);
    Frames(0.25f);
    CHECK(Music().size() == 2);
    // The two volumes add up to one all through the fade, here about 0.75 and 0.25.
    CHECK(Music().at(0) + Music().at(1) == doctest::Approx(1));
    // Requests made during a cross fade don't replace it: the piece that was coming in is still
    // the one that stays.
    Audio().PlayBGM(menu, MusicTransition::CrossFade, 1);
    Audio().PlayBGM(Clip("saw"), MusicTransition::CrossFade, 1);  // dropped
  }
  SUBCASE("at once") { Audio().PlayBGM(game); }
  // Long enough for the slowest way: the linear fade takes 2 seconds in all, of which 1.5 have
  // passed.
  Frames(1.1f);
  CHECK(Audio().CurrentMusicClip() == game);
  CHECK(Music() == std::vector<float>{1});

  Audio().StopBGM();
  CHECK_FALSE(Audio().IsMusicPlaying());
  // The same clip starts again after a stop, so a stopped piece must not count as one that is
  // playing already.
  Audio().PlayBGM(game);
  CHECK(Audio().IsMusicPlaying());
}

TEST_CASE_FIXTURE(Fixture, "scenes that follow each other quickly end with the music of the last one") {
  for (const SoundClip* clip : {menu, game, Clip("saw")}) {
    Audio().GoOverTo(clip, 1);
    Frames(0.4f);
    // The fades have to survive this. If they ran on these tweens, the sources would stay at the
    // volumes they had reached.
    Tweens::KillAllBut(*Core::globalTweens, {});  // as a change of scene does
  }
  // Each change comes 0.4 s into a fade of one second, so the earlier pieces are still fading out
  // when the third comes in.
  CHECK(Music().size() == 3);
  // The last fade has 0.6 s to go, so one second more leaves a single source at full volume.
  Frames(1);
  CHECK(Audio().CurrentMusicClip() == Clip("saw"));
  CHECK(Music() == std::vector<float>{1});
}

TEST_CASE_FIXTURE(Fixture, "effects last as long as they should, then tell it") {
  int ended = 0;
  const Callback<> end{&Audio(), [&] { ++ended; }};
  // Counts frames of 0.02 s until the callback has come that many times in all. It gives up after
  // 1000 frames, so a callback that doesn't come yields 20 seconds and a failed check, not an
  // endless loop.
  const auto secondsUntil = [&](int count) {
    int frames = 0;
    while (ended < count && frames < 1000) Engine::Frame(0.02f), ++frames;
    return static_cast<float>(frames) * 0.02f;
  };
  // The last 0.09 s are silence.
  Audio().PlayOneShot(pop, end);
  CHECK(secondsUntil(1) == doctest::Approx(pop->length - 0.09f).epsilon(0.1));
  Audio().PlayOneShot(pop, 1, 3, end);  // ends early by itself
  secondsUntil(2);
  CHECK(Audio().SoundFxPool().empty());
  // The length asked for counts here, not the clip's own: 4 seconds less the silent end make about
  // 3.9.
  Audio().PlaySFX(pop, 4, false, end);
  CHECK(secondsUntil(3) == doctest::Approx(3.9f).epsilon(0.02));
  // The silence is taken off once, after the last of the three rounds, not from each.
  Audio().RepeatSFX(pop, 3, false, end);
  CHECK(secondsUntil(4) == doctest::Approx(pop->length * 3 - 0.09f).epsilon(0.1));

  SoundSource* humming = Audio().RepeatSFX(pop, -1, true, end);
  // The second request is given the source that hums already, not a new one.
  CHECK(Audio().PlaySFX(pop, 60, true) == humming);
  Audio().PauseAllSFX();
  // Paused effects don't run out: 70 seconds are more than the 60 just asked for, and the source
  // is still in the pool.
  Frames(70);
  CHECK(Audio().SoundFxPool().size() == 1);
  Audio().StopAllSFX();
  Frames(0.1f);
  // A stopped effect doesn't report its end, so the count stays at the four from before. Its
  // source is gone from the manager's children after a few frames.
  CHECK(ended == 4);
  CHECK(Audio().object->Children().empty());

  // No time to play and a clip that can't be found both give no source, so callers have to check
  // for null before they use one.
  CHECK(Audio().PlaySFX(pop, 0) == nullptr);
  CHECK(Audio().PlayOneShot(Audio().LoadClip("Sounds/SFX/no_such_sound")) == nullptr);
}

TEST_CASE_FIXTURE(Fixture, "switches and volumes reach the effects that play") {
  SoundSource* source = Audio().PlayOneShot(pop, 0.5f);
  Audio().SetSFXVolume(0.5f);
  // An effect's own volume and the common one are multiplied: 0.5 * 0.5 = 0.25.
  CHECK(source->volume == 0.25f);
  Audio().ToggleSFXMute(false);
  CHECK(source->muted);
  // The switch also holds for effects that start after it was set.
  CHECK(Audio().PlayOneShot(pop)->muted);
}

TEST_CASE_FIXTURE(Fixture, "the board's music follows the level") {
  // The save data is set up before the assistant is made, since the mute flag further down lives
  // in it.
  SaveManager::Init({});
  auto* assistant = SceneObject::Make("Board Kit")->Add<AudioAssistant>();
  assistant->tracks = {{"waltz", menu}};
  const std::vector<SoundSource*> sources = assistant->object->GetAll<SoundSource>();
  AudioAssistant::PlayMusic("waltz");
  Frames(0.5f);
  CHECK(sources.at(0)->IsPlaying());
  CHECK(sources.at(0)->volume == 0.4f);
  SaveManager::playerData().muteMusic = true;
  // Writing the flag isn't relied on to reach the sources; this call carries it over.
  assistant->UpdateMuteStatus();
  CHECK(sources.at(0)->muted);
  // An unknown name isn't ignored: it ends the track that plays.
  AudioAssistant::PlayMusic("no such track");
  Frames(0.5f);
  CHECK_FALSE(sources.at(0)->IsPlaying());
}

TEST_CASE("every effect that the game names has its sound") {
  // Clips are found by name at run time, so a wrong name shows up here and not when compiling. A
  // new effect needs its name in this list.
  for (const char* name : {"BombDestroying02",
                           "Hammer",
                           "Shuffle",
                           "balloon_collect",
                           "balloon_move",
                           "boltnut_destroy",
                           "boltnut_move",
                           "booster_generate",
                           "bubble_shoot",
                           "button_click",
                           "cactus_collect",
                           "camera_shutter",
                           "card_open",
                           "chest_close",
                           "choose_decor",
                           "coin_found_1",
                           "coinsafe_close",
                           "coinsafe_destroy",
                           "coinsafe_open",
                           "collect_energy",
                           "concrete_shoot",
                           "cuckooclock_destroy",
                           "cuckooclock_show",
                           "durian_destroy",
                           "durian_open",
                           "foam_generate",
                           "generate_bubble",
                           "generate_giftbox",
                           "generate_star",
                           "get_star",
                           "goal_preview",
                           "goldbarcement_break",
                           "goldbarcement_collect",
                           "ironcrate_destroy",
                           "lavalamp_break_lamp",
                           "lavalamp_destroy",
                           "level_complete",
                           "level_failed",
                           "money_spent_2",
                           "paintbucket_destroy",
                           "paintbucket_open",
                           "paperlantern_destroy",
                           "pineapple_destroy",
                           "prize_tween",
                           "room_dezeruru",
                           "saw",
                           "scraper",
                           "scroll_open",
                           "show_furniture",
                           "single_knock",
                           "starbox_open",
                           "teacup_destroy",
                           "teacup_open",
                           "treasurechest_hit",
                           "tween_star",
                           "vacuumcleaner_activate",
                           "vacuumcleaner_fill",
                           "wallpaper_destroy",
                           "wallpaper_rip",
                           "wheel_start",
                           "wheel_tick",
                           "win_prize",
                           "window_appears",
                           "woodconveyor_break",
                           "woodconveyor_destroy"}) {
    CAPTURE(name);
    const SoundClip* clip = SoundClip::Find(std::string("Sounds/SFX/") + name);
    // Ends the test for a missing clip, since the next line reads through the pointer.
    REQUIRE(clip);
    CHECK(clip->length > 0.1f);
  }
}
