#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/Component.h"

struct SoundClip;
class Voice;

// Plays one sound at a time, and any number of short ones over it. Without a sound card, and when
// the game runs faster than real time, sounds still end, by the game's clock.
class SoundSource final : public Component {
 public:
  SoundSource();
  ~SoundSource() override;
  void Describe(Fields& f) override;
  void OnDestroy() override;

  const SoundClip* clip = nullptr;
  bool loops = false;
  float volume = 1;
  float pitch = 1;  // -3 to 3; 0 stands still
  bool muted = false;
  std::string group;  // of the mixer, "Music" or "Effects"

  // From the start, or from the position set before.
  void Play();
  // Also ends the short ones.
  void Stop();
  void Pause();
  void Resume();
  bool IsPlaying() const;
  bool IsPaused() const;
  float Position() const;
  void SetPosition(float seconds);
  // Over what plays already, at a share of the volume.
  void PlayOnce(const SoundClip* sound, float scale = 1);

 private:
  friend class Mixer;
  struct Short {
    std::unique_ptr<Voice> voice;
    float scale;
  };

  // False once nothing sounds any more.
  bool Update();

  std::unique_ptr<Voice> voice;
  std::vector<Short> shorts;
  float start = 0;
};
