/*
 * Plays music and effects through two sources on its own object. The static calls go through main
 * and do nothing while there is none. Shot picks a clip by name and plays it once; PlayMusic
 * starts a routine that fades the old track out and the new one in.
 */
#include "shell/AudioAssistant.h"

#include "board/Project.h"
#include "engine/Classes.h"
#include "engine/Clock.h"
#include "engine/Fields.h"
#include "engine/Log.h"
#include "engine/Random.h"
#include "engine/SoundClip.h"
#include "engine/SoundSource.h"
#include "foundation/SaveManager.h"
#include "shell/AudioManager.h"

template struct Registered<AudioAssistant>;

void AudioAssistant::MusicTrack::Describe(Fields& f) { f("name", name)("track", track); }
void AudioAssistant::Sound::Describe(Fields& f) { f("name", name)("clips", clips); }
void AudioAssistant::Describe(Fields& f) { f("tracks", tracks)("sounds", sounds); }

void AudioAssistant::OnCreate() {
  music = object->Add<SoundSource>();
  music->loops = true;
  sfx = object->Add<SoundSource>();
  // Both sources must exist by now, as this writes to them.
  UpdateMuteStatus();
}

// Music and effects that are hardly heard count as off.
void AudioAssistant::UpdateMuteStatus() {
  constexpr float hardlyHeard = 0.1f, effectVolume = 0.5f;
  const AudioManager* audio = AudioManager::Instance();
  const PlayerData& player = SaveManager::playerData();
  music->muted = player.muteMusic || audio->MusicVolume() <= hardlyHeard;
  sfx->muted = player.muteSound || audio->SoundVolume() <= hardlyHeard;
  sfx->volume = effectVolume;
}

// The next scene's may not have begun yet while something of the last one still arrives.
void AudioAssistant::Shot(std::string_view name) {
  // The player's switch is read afresh here, so turning sounds off works at once for new effects,
  // even before UpdateMuteStatus runs.
  if (name.empty() || !main || !main->sfx || SaveManager::playerData().muteSound) return;
  if (!AudioManager::MayBegin(name)) return;
  if (const SoundClip* clip = main->Choose(name)) return main->sfx->PlayOnce(clip);
  Log::Error("[AudioAssistant] There is no sound " + std::string(name));
}

const SoundClip* AudioAssistant::Choose(std::string_view name) const {
  // A listed name plays one of its clips at random. Listed without clips, it gives none and does
  // not fall back to the folder.
  for (const Sound& sound : sounds)
    if (sound.name == name) return sound.clips.empty() ? nullptr : Random::Choice(sound.clips);
  return SoundClip::Find("Sounds/SFX/" + std::string(name));
}

void AudioAssistant::PlayMusic(std::string_view trackName) {
  // Asking for the current track again lets it play on without a restart.
  if (!main || trackName == main->currentTrack) return;
  if (!trackName.empty()) main->currentTrack = trackName;
  const SoundClip* clip = nullptr;
  for (const MusicTrack& track : main->tracks)
    if (track.name == trackName) clip = track.track;
  // A fade that is still under way must end first, or two routines would set the volume in turn.
  main->StopRoutines();
  main->StartRoutine(main->FadeTo(clip));
}

Routine<> AudioAssistant::FadeTo(const SoundClip* clip) {
  const float loudest = Project::main ? Project::main->music_volume_max : 0.4f;
  // The first track has nothing to fade out and starts right away.
  if (music->clip)
    for (float left = 0.1f; left > 0; left -= Clock::RealFrameTime()) {
      music->volume = left * loudest;
      co_await NextFrame();
    }
  music->Stop();
  music->clip = clip;
  // An empty or unknown name ends here, with the source stopped and no clip left in it.
  if (!clip) co_return;
  music->Play();
  for (float passed = 0; passed < 0.3f; passed += Clock::RealFrameTime()) {
    music->volume = passed * loudest;
    co_await NextFrame();
  }
  // The loop ends below full volume, so the last step sets it exactly.
  music->volume = loudest;
}
