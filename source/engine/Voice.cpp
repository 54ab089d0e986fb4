#include "engine/Voice.h"

#include <algorithm>
#include <cmath>

#include "engine/Clock.h"
#include "engine/SoundClip.h"

Voice::Voice(const SoundClip& clip, float start) : clip(clip), position(start), lastTime(Clock::RealTime()) {}
Voice::~Voice() = default;

void Voice::Update(float /*volume*/, float pitch, bool loops) {
  const double now = Clock::RealTime();
  if (!paused) position += static_cast<float>(now - lastTime) * pitch;
  lastTime = now;
  if (position >= 0 && position < clip.length) return;
  if (loops && clip.length > 0) position -= std::floor(position / clip.length) * clip.length;
  else ended = true;
}

void Voice::Pause(bool on) { paused = on; }
void Voice::SetPosition(float seconds) { position = std::clamp(seconds, 0.f, clip.length); }
