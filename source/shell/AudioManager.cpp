/*
 * Plays the game's music and effects from one persistent object. Music sources sit on that object
 * itself, with musicSource pointing at the newest, while an effect gets a child object and an
 * entry in sfxPool that counts down until RetireEffect removes it. A request passes through the
 * switch and volume of its channel, music or sound, which also follows changes made in the mixer.
 * The channels are loaded from the preferences when the manager is created and saved when it is
 * destroyed.
 */
#include "shell/AudioManager.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <map>

#include "engine/Classes.h"
#include "engine/Clock.h"
#include "engine/Engine.h"
#include "engine/Fields.h"
#include "engine/Log.h"
#include "engine/Mixer.h"
#include "engine/Preferences.h"
#include "engine/RunState.h"
#include "engine/SceneObject.h"
#include "engine/Tween.h"
#include "shell/SoundEffect.h"

template struct Registered<AudioManager>;

namespace {
RunState<Ref<AudioManager>> instance;

// Goes on while scenes change.
Tween Fade(SoundSource* source, float from, float to, float seconds, std::function<void(float)> step) {
  // Linear easing lets the halves of a cross fade add up: from 0.8 to 0.8, a quarter of the way
  // through, the old source stands at 0.6 and the new one at 0.2.
  return TweenValue(source, from, to, seconds, std::move(step)).Ease(Ease::Linear).RealTime().Id("global");
}
}  // namespace

// Callers must test for null, as PlayEffect does, because effects may still be asked for while the
// game quits.
AudioManager* AudioManager::Instance() {
  if (Engine::IsQuitting()) {
    Log::Warning("AudioManager' is already destroyed on application quit.");
    return nullptr;
  }
  return *instance ? instance->Get() : SceneObject::Make("AudioManager")->Add<AudioManager>();
}

void AudioManager::Describe(Fields& f) { f("music", music)("sound", sound); }

void AudioManager::OnCreate() {
  // A second manager leaves before it loads anything or adds a source; the first one stays in
  // charge.
  if (*instance) return object->Destroy();
  *instance = this;
  object->name = "AudioManager";
  object->MakePersistent();
  // Both channels load before AddMusicSource, which copies the music's volume and switch into the
  // new source.
  music.Load();
  sound.Load();
  musicSource = AddMusicSource();
}

void AudioManager::OnDestroy() {
  // A manager turned away in OnCreate still holds default values, and saving those would overwrite
  // the player's choices.
  if (instance->Get() == this) SaveAllPreferences();
}

void AudioManager::OnLateFrame() {
  RetireEffect();
  // Somebody may have turned the mixer.
  if (std::abs(music.MixerVolume() - music.volume) > 0.001f) SetBGMVolume(music.MixerVolume());
  // The 0.001 absorbs rounding on the way to decibels and back. A channel without a mixer group
  // gets its own volume back, so nothing changes.
  if (std::abs(sound.MixerVolume() - sound.volume) > 0.001f) SetSFXVolume(sound.MixerVolume());
}

// --- Clips

const SoundClip* AudioManager::LoadClip(std::string_view path, bool addToPlaylist) {
  const SoundClip* clip = SoundClip::Find(path);
  if (!clip) Log::Error("AudioClip '" + std::string(path) + "' not found at location Resources/" + std::string(path));
  if (addToPlaylist) AddToPlaylist(clip);
  return clip;
}

void AudioManager::AddToPlaylist(const SoundClip* clip) {
  if (clip) playlist.push_back(clip);
}

void AudioManager::RemoveFromPlaylist(const SoundClip* clip) {
  if (!clip || !GetClipFromPlaylist(clip->name)) return;
  // Compares pointers, so a clip that was added twice goes entirely.
  std::erase(playlist, clip);
  // Adding appends, but removing sorts the rest by name, so positions in the playlist don't last.
  std::sort(playlist.begin(), playlist.end(), [](const SoundClip* a, const SoundClip* b) { return a->name < b->name; });
}

const SoundClip* AudioManager::GetClipFromPlaylist(std::string_view clipName) const {
  for (const SoundClip* clip : playlist)
    if (clip->name == clipName) return clip;
  Log::Warning(std::string(clipName) + " does not exist in the playlist.");
  return nullptr;
}

// --- Music

SoundSource* AudioManager::AddMusicSource() {
  // On the manager's own object, where StopBGM and ToggleBGMMute look for sources. The caller has
  // to store it in musicSource.
  auto* source = object->Add<SoundSource>();
  source->group = music.mixerGroup;
  source->loops = true;
  source->volume = music.volume;
  source->muted = !music.isOn;
  return source;
}

void AudioManager::PlayBGM(const SoundClip* clip, MusicTransition transition, float seconds, float volume, float pitch,
                           float playbackPosition) {
  // The piece that plays already goes on untouched; the volume and pitch of such a request are
  // dropped too.
  if (!clip || clip == CurrentMusicClip()) return;
  if (transition == MusicTransition::Swift || seconds <= 0 || !CurrentMusicClip()) {
    // Comes first, because it ends running fades and leaves a fresh source, on which SetBGMVolume
    // then takes effect at once.
    StopBGM();
    PlayMusic(clip, playbackPosition, pitch);
    return SetBGMVolume(volume);
  }
  // musicSource is the one fading in or, in the first half of a linear fade, the one fading out,
  // so this test covers both.
  if (Tweens::IsRunning(musicSource))
    return Log::Warning("Trying to perform a transition on the background music while one is still active");
  SoundSource* old = musicSource;
  Tween leaving = Fade(old, old->volume, 0, seconds, [old](float loudness) { old->volume = loudness; });
  leaving.OnDone(old, [old] { old->Destroy(); });
  if (transition == MusicTransition::CrossFade) return FadeIn(clip, seconds, pitch);
  // The new piece waits for the old one to end, so a linear fade of 1 second takes 2 in all.
  leaving.OnDone(this, [=, this] { FadeIn(clip, seconds, old->pitch); });
}

void AudioManager::GoOverTo(const SoundClip* clip, float seconds) {
  // Ends the fade of a piece still coming, or PlayBGM would refuse. That piece then leaves from
  // the volume it had reached, say from 0.3 down to 0.
  if (clip != CurrentMusicClip()) Tweens::Kill(musicSource);
  PlayBGM(clip, MusicTransition::CrossFade, seconds);
  SetBGMVolume(1);
}

void AudioManager::FadeIn(const SoundClip* clip, float seconds, float pitch) {
  SoundSource* source = musicSource = AddMusicSource();
  source->volume = 0;
  PlayMusic(clip, 0, pitch);
  // Reads music.volume at each step, so a change during the fade counts: halfway at a volume of
  // 0.8 gives 0.4.
  Fade(source, 0, 1, seconds, [=, this](float share) { source->volume = music.volume * share; });
}

void AudioManager::PlayMusic(const SoundClip* clip, float position, float pitch) {
  musicSource->clip = clip;
  musicSource->pitch = std::clamp(pitch, -3.f, 3.f);
  musicSource->SetPosition(position);
  musicSource->Play();
}

void AudioManager::StopBGM() {
  // Takes in an old piece that is still fading out. Its tween is killed first, so that no later
  // step writes to a destroyed source.
  for (SoundSource* source : object->GetAll<SoundSource>()) {
    Tweens::Kill(source);
    source->Stop();
    source->Destroy();
  }
  // An idle source follows at once, so that pausing, resuming and CurrentMusicClip find one
  // without a test.
  musicSource = AddMusicSource();
}
void AudioManager::PauseBGM() { musicSource->Pause(); }
void AudioManager::ResumeBGM() { musicSource->Resume(); }
bool AudioManager::IsMusicPlaying() const { return musicSource->IsPlaying(); }
const SoundClip* AudioManager::CurrentMusicClip() const { return musicSource->clip; }

// --- Effects

bool AudioManager::MayBegin(std::string_view effect) {
  static RunState<std::map<std::string, double, std::less<>>> begun;
  constexpr double pause = 0.02;
  // emplace leaves an existing entry as it is and hands back the time of the last start.
  const auto [last, isFirst] = begun->emplace(effect, Clock::RealTime());
  // After a start at 10.000, a call at 10.010 is refused and leaves the time alone, so one at
  // 10.021 may begin. Without isFirst a new name would measure a pause of 0 and be refused.
  if (!isFirst && Clock::RealTime() - last->second < pause) return false;
  last->second = Clock::RealTime();
  return true;
}

void AudioManager::PlayEffect(std::string_view name) {
  // Asked before Instance, so a refused effect neither makes a manager nor loads a clip.
  if (!MayBegin(name)) return;
  if (AudioManager* manager = Instance()) manager->PlayOneShot(manager->LoadClip("Sounds/SFX/" + std::string(name)));
}

SoundSource* AudioManager::PlayOneShot(const SoundClip* clip, float volume, float pitch, Callback<> callback) {
  return clip ? StartEffect(*clip, clip->length, volume, pitch, false, std::move(callback)).audioSource.Get() : nullptr;
}

SoundSource* AudioManager::PlaySFX(const SoundClip* clip, float duration, float volume, bool singleton, float pitch,
                                   Callback<> callback) {
  if (!clip || duration <= 0) return nullptr;
  // A clip of 2 seconds loops to fill 5, but is cut off when asked for 1.
  return PlayFor(*clip, duration, volume, singleton, pitch, clip->length < duration, std::move(callback));
}

SoundSource* AudioManager::RepeatSFX(const SoundClip* clip, int repeat, float volume, bool singleton, float pitch,
                                     Callback<> callback) {
  if (!clip || repeat == 0) return PlayOneShot(clip, volume, pitch, std::move(callback));
  // Three times a clip of 2 seconds is 6 seconds of looping; the count itself is not kept.
  const float duration = repeat < 0 ? SoundEffect::endless : clip->length * static_cast<float>(repeat);
  return PlayFor(*clip, duration, volume, singleton, pitch, true, std::move(callback));
}

SoundSource* AudioManager::PlayFor(const SoundClip& clip, float duration, float volume, bool singleton, float pitch,
                                   bool loops, Callback<> callback) {
  // Looks for a playing singleton of this name, whatever the new request asks for. Its time starts
  // afresh rather than adding up: with 1 second left, a request for 5 gives 5, not 6. Volume,
  // pitch and callback stay those of the first request.
  if (const int playing = IndexOfSoundFxPool(clip.name, true); playing >= 0) {
    SoundEffect& effect = *sfxPool[static_cast<std::size_t>(playing)];
    effect.duration = effect.time = duration;
    return effect.audioSource;
  }
  SoundEffect& effect = StartEffect(clip, duration, volume, pitch, loops, std::move(callback));
  effect.singleton = singleton;
  return effect.audioSource;
}

SoundEffect& AudioManager::StartEffect(const SoundClip& clip, float duration, float volume, float pitch, bool loops,
                                       Callback<> callback) {
  SceneObject* made = SceneObject::Make("TempAudio", object);
  auto* source = made->Add<SoundSource>();
  source->clip = &clip;
  source->group = sound.mixerGroup;
  source->loops = loops;
  source->volume = sound.volume * volume;
  source->pitch = pitch;
  source->muted = !sound.isOn;
  source->Play();
  auto* effect = made->Add<SoundEffect>();
  effect->audioSource = source;
  // Keeps the share apart from the channel's volume, so that SetSFXVolume can work out the product
  // anew: a share of 0.5 gives 0.4 at 0.8 and 0.2 at 0.4.
  effect->originalVolume = volume;
  effect->duration = effect->time = duration;
  effect->callback = std::move(callback);
  sfxPool.push_back(effect);
  return *effect;
}

// One a frame: those that end together leave one after the other.
void AudioManager::RetireEffect() {
  constexpr float almostOver = 0.09f;
  for (std::size_t i = sfxPool.size(); i-- > 0;) {
    SoundEffect& effect = *sfxPool[i];
    // A paused effect keeps its remaining time. Real time is used, so effects also end while the
    // game's speed is 0.
    if (!effect.audioSource->IsPaused()) effect.time -= Clock::RealFrameTime();
    if (effect.time > almostOver) continue;
    effect.audioSource->Stop();
    effect.object->Destroy();
    sfxPool.erase(sfxPool.begin() + static_cast<std::ptrdiff_t>(i));
    // Called after the erase, since a callback may start or stop effects and so change sfxPool.
    return effect.callback();
  }
}

void AudioManager::PauseAllSFX() {
  for (const Ref<SoundEffect>& effect : sfxPool) effect->audioSource->Pause();
}
void AudioManager::ResumeAllSFX() {
  for (const Ref<SoundEffect>& effect : sfxPool) effect->audioSource->Resume();
}
void AudioManager::StopAllSFX() {
  for (const Ref<SoundEffect>& effect : sfxPool) {
    effect->audioSource->Stop();
    effect->object->Destroy();
  }
  sfxPool.clear();
}

// The mark must match exactly, so the default finds no singletons. The index holds until the pool
// next changes; -1 means none.
int AudioManager::IndexOfSoundFxPool(std::string_view name, bool singleton) const {
  const auto found = std::find_if(sfxPool.begin(), sfxPool.end(), [&](const Ref<SoundEffect>& effect) {
    return effect->Name() == name && effect->singleton == singleton;
  });
  return found == sfxPool.end() ? -1 : static_cast<int>(found - sfxPool.begin());
}

// --- Switches and volumes

void AudioManager::ToggleBGMMute(bool on) {
  music.isOn = on;
  for (SoundSource* source : object->GetAll<SoundSource>()) source->muted = !on;
}

void AudioManager::ToggleSFXMute(bool on) {
  sound.isOn = on;
  for (const Ref<SoundEffect>& effect : sfxPool) effect->audioSource->muted = !on;
}

void AudioManager::ToggleMute(bool on) {
  ToggleBGMMute(on);
  ToggleSFXMute(on);
}

void AudioManager::SetBGMVolume(float volume) {
  music.SetVolume(volume);
  // A running fade keeps hold of the source; one that is coming in picks up the new volume by
  // itself.
  if (!Tweens::IsRunning(musicSource)) musicSource->volume = music.volume;
}

void AudioManager::SetSFXVolume(float volume) {
  sound.SetVolume(volume);
  for (const Ref<SoundEffect>& effect : sfxPool) effect->audioSource->volume = effect->originalVolume * sound.volume;
}

void AudioManager::Channel::Describe(Fields& f) {
  f("volume", volume)("useVolumeOnStart", useVolumeOnStart)("mixerGroup", mixerGroup);
}

void AudioManager::Channel::SetVolume(float newVolume) {
  volume = std::clamp(newVolume, 0.f, 1.f);
  // 0.5 becomes -30 decibels, and MixerVolume turns -30 back into 0.5.
  if (!mixerGroup.empty()) Mixer::SetVolume(mixerGroup, volume * 100 - 80);
}

// The mixer counts in decibels, from -80 to 20.
float AudioManager::Channel::MixerVolume() const {
  float decibels = 0;
  const bool hasSay = !mixerGroup.empty() && Mixer::GetVolume(mixerGroup, decibels);
  return hasSay ? (decibels + 80) / 100 : volume;
}

// --- What the device remembers. The keys of the switches say "Mute", yet hold 1 for what is on.

void AudioManager::Channel::Load() {
  isOn = Preferences::GetInt(switchKey, isOn) != 0;
  // The switch is remembered in either case; useVolumeOnStart concerns the volume alone.
  if (!useVolumeOnStart) volume = Preferences::GetFloat(volumeKey, volume);
}

void AudioManager::Channel::Save() const {
  Preferences::SetInt(switchKey, isOn);
  Preferences::SetFloat(volumeKey, volume);
}

void AudioManager::SaveAllPreferences() const {
  music.Save();
  sound.Save();
  Preferences::Flush();
}

void AudioManager::ClearAllPreferences() {
  // Clears what is stored, not the channels in memory, which the next save writes again.
  for (const char* key : {music.volumeKey, music.switchKey, sound.volumeKey, sound.switchKey}) Preferences::Delete(key);
  Preferences::Flush();
}
