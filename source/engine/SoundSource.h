#pragma once

#include <string>

#include "engine/Component.h"

struct SoundClip;

// Plays one sound at a time, and any number of short ones over it. Without a sound card, and when
// the game runs faster than real time, sounds still end, by the game's clock.
class SoundSource : public Component {
 public:
  void Describe(Fields& f) override;
  void OnDestroy() override;

  const SoundClip* clip = nullptr;
  bool loops = false;
  float volume = 1;
  float pitch = 1;  // -3 to 3; 0 stands still
  bool muted = false;
  std::string group;  // of the mixer, "Music" or "Effects"

  void Play();
  void Stop();
  void Pause();
  void Resume();
  bool IsPlaying() const;
  float Position() const;
  void SetPosition(float seconds);
  void PlayOnce(const SoundClip* sound, float scale = 1);

 private:
  friend class Mixer;
  int voice = 0;
};
