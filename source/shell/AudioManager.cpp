#include "shell/AudioManager.h"

#include "engine/Classes.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "engine/SceneObject.h"
#include "engine/SoundClip.h"
#include "engine/SoundSource.h"
#include "engine/Tween.h"
#include "engine/World.h"
#include "foundation/SaveManager.h"

static const Registered<AudioManager> registered;

AudioManager* AudioManager::Instance() {
  if (Engine::IsQuitting()) return nullptr;
  if (auto* found = World::Find<AudioManager>()) return found;
  SceneObject* object = SceneObject::Make("AudioManager");
  object->MakePersistent();
  return object->Add<AudioManager>();
}

const SoundClip* AudioManager::LoadClip(std::string_view path, bool) {
  const SoundClip* clip = SoundClip::Find(path);
  if (!clip) Log::Error("AudioClip '" + std::string(path) + "' not found");
  return clip;
}

SoundSource* AudioManager::PlayOneShot(const SoundClip* clip, Callback<> callback) {
  if (!clip || !IsSoundOn()) return nullptr;
  auto* source = object->GetOrAdd<SoundSource>();
  source->PlayOnce(clip, SoundVolume());
  if (callback) After(this, clip->length, [callback] { callback(); }).Id("global");
  return source;
}

SoundSource* AudioManager::PlayEffect(std::string_view name) {
  return PlayOneShot(LoadClip("Sounds/SFX/" + std::string(name)));
}

// The old piece fades out, then the new one in, both on one source.
void AudioManager::PlayBGM(const SoundClip* clip, MusicTransition, float seconds, float volume) {
  if (!music) music = SceneObject::Make("Music", object)->Add<SoundSource>();
  if (music->clip == clip && music->IsPlaying()) return;
  const auto begin = [this, clip, seconds, volume] {
    music->clip = clip;
    music->loops = true;
    music->muted = !IsMusicOn();
    if (clip) music->Play();
    TweenValue(music, 0, volume * musicVolume, seconds, [this](float v) { music->volume = v; }).Id("global");
  };
  if (!music->IsPlaying()) return begin();
  TweenValue(music, music->volume, 0, seconds, [this](float v) { music->volume = v; }).Id("global").OnDone(this, begin);
}

void AudioManager::StopBGM() {
  if (music) music->Stop();
}
void AudioManager::PauseBGM() {
  if (music) music->Pause();
}
void AudioManager::ResumeBGM() {
  if (music) music->Resume();
}

bool AudioManager::IsMusicOn() const { return !SaveManager::playerData().muteMusic; }
void AudioManager::SetMusicOn(bool on) {
  SaveManager::playerData().muteMusic = !on;
  if (music) music->muted = !on;
}
bool AudioManager::IsSoundOn() const { return !SaveManager::playerData().muteSound; }
void AudioManager::SetSoundOn(bool on) { SaveManager::playerData().muteSound = !on; }
float AudioManager::MusicVolume() const { return musicVolume; }
void AudioManager::SetMusicVolume(float volume) {
  musicVolume = volume;
  if (music) music->volume = volume;
}
float AudioManager::SoundVolume() const { return soundVolume; }
void AudioManager::SetSoundVolume(float volume) { soundVolume = volume; }
