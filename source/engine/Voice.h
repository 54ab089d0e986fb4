#pragma once

struct SoundClip;

// One playing sound. Its time is the game's, so that it ends without a sound card too, and in runs
// that are faster than real time.
class Voice {
 public:
  Voice(const SoundClip& clip, float start);
  ~Voice();
  Voice(const Voice&) = delete;
  Voice& operator=(const Voice&) = delete;

  // Goes on to the present time. Called once a frame.
  void Update(float volume, float pitch, bool loops);
  void Pause(bool on);
  bool IsPaused() const { return paused; }
  bool HasEnded() const { return ended; }
  float Position() const { return position; }
  void SetPosition(float seconds);

 private:
  const SoundClip& clip;
  float position;
  double lastTime;
  bool paused = false;
  bool ended = false;
};
