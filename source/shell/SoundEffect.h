#pragma once

#include <limits>

#include "engine/Callback.h"
#include "engine/Component.h"
#include "engine/SoundClip.h"
#include "engine/SoundSource.h"

// An effect that the sound manager started, on an object of its own.
class SoundEffect final : public Component {
 public:
  static constexpr float endless = std::numeric_limits<float>::infinity();

  Ref<SoundSource> audioSource;
  float originalVolume = 1;  // before the player's volume
  float duration = 0;        // seconds that it is meant to play
  float time = 0;            // seconds left
  Callback<> callback;
  bool singleton = false;  // a later request for the same clip lengthens it

  const std::string& Name() const { return audioSource->clip->name; }
  float Length() const { return audioSource->clip->length; }
  float PlaybackPosition() const { return audioSource->Position(); }
  float NormalisedTime() const { return time / duration; }
};
