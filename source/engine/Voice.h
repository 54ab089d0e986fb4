#pragma once

#include <memory>

struct SoundClip;

// One playing sound. It keeps its own time, so that it ends without a sound card too, and in runs
// that are faster than real time; where there is a card, it sounds.
class Voice {
 public:
  Voice(const SoundClip& clip, float start);
  ~Voice();
  Voice(const Voice&) = delete;
  Voice& operator=(const Voice&) = delete;

  // Goes on to the present time. Called once a frame.
  void Update(float loudness, float pitch, bool loops);
  void Pause(bool on);
  bool IsPaused() const { return paused; }
  bool HasEnded() const { return ended; }
  float Position() const { return position; }
  void SetPosition(float seconds);

  // Frees what was decoded for the card. No voice may be left.
  static void Forget();

 private:
  struct Samples;

  static std::shared_ptr<Samples> Load(const SoundClip& clip);
  // Brings the card's side in line; true while something can still be heard.
  bool Sound(float loudness, float pitch, bool loops);

  const SoundClip& clip;
  float position;
  float heardFrom;  // where the card has to begin, once the sound is decoded
  double lastTime;
  bool paused = false;
  bool ended = false;
  unsigned source = 0;  // of the card; none when too many sound at once
  std::shared_ptr<Samples> samples;
};
