#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/Callback.h"
#include "engine/Component.h"

class SoundSource;
struct SoundClip;

enum class MusicTransition { Swift, LinearFade, CrossFade };

// Every sound of the game: one piece of music at a time, and any number of effects.
class AudioManager final : public Component {
 public:
  // Found or made at first use; none once the game is quitting.
  static AudioManager* Instance();

  // Clips by resource path, as in "Sounds/SFX/bubble_shoot". A missing one is logged.
  const SoundClip* LoadClip(std::string_view path, bool addToPlaylist = false);
  SoundSource* PlayOneShot(const SoundClip* clip, Callback<> callback = {});
  // Loads and plays an effect by its name.
  SoundSource* PlayEffect(std::string_view name);

  void PlayBGM(const SoundClip* clip, MusicTransition transition = MusicTransition::LinearFade, float seconds = 1,
               float volume = 1);
  void StopBGM();
  void PauseBGM();
  void ResumeBGM();

  bool IsMusicOn() const;
  void SetMusicOn(bool on);
  bool IsSoundOn() const;
  void SetSoundOn(bool on);
  float MusicVolume() const;
  void SetMusicVolume(float volume);
  float SoundVolume() const;
  void SetSoundVolume(float volume);

 private:
  Ref<SoundSource> music;
  float musicVolume = 1;
  float soundVolume = 1;
};
