#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/Callback.h"
#include "engine/Component.h"

class SoundEffect;
class SoundSource;
struct SoundClip;

// How one piece of music follows another: at once; one fades out, then the other in; or both at a time.
enum class MusicTransition { Swift, LinearFade, CrossFade };

// Every sound of the game: one piece of music, and any number of effects. It lives through all scenes.
//   AudioManager::PlayEffect("window_appears");
class AudioManager final : public Component {
 public:
  // Found or made at first use; none once the game is quitting.
  static AudioManager* Instance();
  void Describe(Fields& f) override;
  void OnCreate() override;
  void OnLateFrame() override;
  void OnDestroy() override;

  // --- Clips, by resource path as in "Sounds/SFX/bubble_shoot". A missing one is logged.
  const SoundClip* LoadClip(std::string_view path, bool addToPlaylist = false);

  // --- Music. A request during a transition is dropped, unless it is for a swift one.
  void PlayBGM(const SoundClip* clip, MusicTransition transition = MusicTransition::Swift,
               float transitionDuration = 1) {
    PlayBGM(clip, transition, transitionDuration, MusicVolume());
  }
  void PlayBGM(const SoundClip* clip, MusicTransition transition, float transitionDuration, float volume,
               float pitch = 1, float playbackPosition = 0);
  template <class... Rest>
  void PlayBGM(std::string_view clipPath, Rest... rest) {
    PlayBGM(LoadClip(clipPath), rest...);
  }
  // The music of a new scene: both sound for a moment, the old one as softly as it was. One that was still coming
  // goes again.
  void GoOverTo(const SoundClip* clip, float seconds);
  void StopBGM();
  void PauseBGM();
  void ResumeBGM();
  bool IsMusicPlaying() const;
  const SoundClip* CurrentMusicClip() const;

  // --- Effects. The volume is a share of the player's own; the callback comes when the effect ends.
  // Each returns what plays, or none.
  SoundSource* PlayOneShot(const SoundClip* clip, Callback<> callback = {}) {
    return PlayOneShot(clip, SoundVolume(), 1, std::move(callback));
  }
  SoundSource* PlayOneShot(const SoundClip* clip, float volume, float pitch = 1, Callback<> callback = {});
  // For so many seconds; a shorter clip starts over. A singleton that plays already is only lengthened.
  SoundSource* PlaySFX(const SoundClip* clip, float duration, bool singleton = false, Callback<> callback = {}) {
    return PlaySFX(clip, duration, SoundVolume(), singleton, 1, std::move(callback));
  }
  SoundSource* PlaySFX(const SoundClip* clip, float duration, float volume, bool singleton, float pitch = 1,
                       Callback<> callback = {});
  // So many times; below 0 until all effects are stopped.
  SoundSource* RepeatSFX(const SoundClip* clip, int repeat, bool singleton = false, Callback<> callback = {}) {
    return RepeatSFX(clip, repeat, SoundVolume(), singleton, 1, std::move(callback));
  }
  SoundSource* RepeatSFX(const SoundClip* clip, int repeat, float volume, bool singleton, float pitch = 1,
                         Callback<> callback = {});
  void PauseAllSFX();
  void ResumeAllSFX();
  void StopAllSFX();  // without their callbacks
  const std::vector<Ref<SoundEffect>>& SoundFxPool() const { return sfxPool; }
  int IndexOfSoundFxPool(std::string_view name, bool singleton = false) const;
  // An effect by its name, from anywhere.
  static void PlayEffect(std::string_view name);
  // False while the same effect has only just begun: at once they would be one, and too loud.
  static bool MayBegin(std::string_view effect);

  // --- Switches and volumes, 0 to 1
  bool IsMusicOn() const { return music.isOn; }
  bool IsSoundOn() const { return sound.isOn; }
  bool IsMasterMute() const { return !IsMusicOn() && !IsSoundOn(); }
  void ToggleBGMMute(bool on);
  void ToggleSFXMute(bool on);
  void ToggleMute(bool on);
  float MusicVolume() const { return music.volume; }
  float SoundVolume() const { return sound.volume; }
  void SetBGMVolume(float volume);
  void SetSFXVolume(float volume);

  // --- Clips kept at hand
  const std::vector<const SoundClip*>& Playlist() const { return playlist; }
  void AddToPlaylist(const SoundClip* clip);
  void RemoveFromPlaylist(const SoundClip* clip);
  const SoundClip* GetClipFromPlaylist(std::string_view clipName) const;
  void EmptyPlaylist() { playlist.clear(); }

  // --- What the device remembers of switches and volumes
  void SaveAllPreferences() const;
  void ClearAllPreferences();

 private:
  // Music or effects as a whole.
  struct Channel {
    const char* volumeKey;
    const char* switchKey;
    bool isOn = true;
    float volume = 1;
    bool useVolumeOnStart = false;  // rather than the remembered one
    std::string mixerGroup;         // none: the mixer has no say

    void Describe(Fields& f);
    void Load();
    void Save() const;
    void SetVolume(float newVolume);
    // As the mixer has it; our own where it has no say.
    float MixerVolume() const;
  };

  SoundSource* AddMusicSource();
  void PlayMusic(const SoundClip* clip, float position, float pitch);
  void FadeIn(const SoundClip* clip, float seconds, float pitch);

  SoundSource* PlayFor(const SoundClip& clip, float duration, float volume, bool singleton, float pitch, bool loops,
                       Callback<> callback);
  SoundEffect& StartEffect(const SoundClip& clip, float duration, float volume, float pitch, bool loops,
                           Callback<> callback);
  void RetireEffect();

  Channel music{"BGMVol", "BGMMute"};
  Channel sound{"SFXVol", "SFXMute"};
  std::vector<const SoundClip*> playlist;
  std::vector<Ref<SoundEffect>> sfxPool;

  Ref<SoundSource> musicSource;  // of the newest piece; one before it fades and goes by itself
};
