#include "engine/Voice.h"

#include <AL/al.h>
#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdint>
#include <future>
#include <map>
#include <vector>

#include "engine/Mixer.h"
#include "engine/SoundClip.h"

namespace {

constexpr int mostVoices = 32;
int voices = 0;

// Longer ones are music: decoded anew each time, rather than kept.
constexpr float longestKept = 10;

struct Decoded {
  std::vector<std::int16_t> samples;
  int channels = 1;
  int rate = 44100;
};

// Runs on a thread of its own: a minute of music takes a while.
Decoded Decode(std::string file) {
  Decoded sound;
  OggVorbis_File ogg;
  if (ov_fopen(file.c_str(), &ogg) != 0) return sound;
  sound.channels = ov_info(&ogg, -1)->channels;
  sound.rate = static_cast<int>(ov_info(&ogg, -1)->rate);
  sound.samples.resize(static_cast<std::size_t>(std::max<ogg_int64_t>(ov_pcm_total(&ogg, -1), 0)) * sound.channels);
  char* at = reinterpret_cast<char*>(sound.samples.data());
  char* const end = at + sound.samples.size() * sizeof(std::int16_t);
  while (at < end) {
    const long bytes = ov_read(&ogg, at, static_cast<int>(std::min<std::ptrdiff_t>(end - at, 65536)), 0, 2, 1, nullptr);
    if (bytes == 0) break;
    if (bytes > 0) at += bytes;  // below zero: a damaged spot, left out
  }
  ov_clear(&ogg);
  return sound;
}

}  // namespace

// A decoded sound on the card, shared by all voices that play it.
struct Voice::Samples {
  explicit Samples(const SoundClip& clip) : decoding(std::async(std::launch::async, Decode, clip.file)) {}
  ~Samples() {
    if (buffer) alDeleteBuffers(1, &buffer);
  }

  // None while it is still being decoded.
  unsigned Buffer() {
    if (!buffer && decoding.valid() && decoding.wait_for(std::chrono::seconds(0)) == std::future_status::ready) {
      const Decoded sound = decoding.get();
      alGenBuffers(1, &buffer);
      alBufferData(buffer, sound.channels == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, sound.samples.data(),
                   static_cast<ALsizei>(sound.samples.size() * sizeof(std::int16_t)), sound.rate);
    }
    return buffer;
  }

  std::future<Decoded> decoding;
  unsigned buffer = 0;

  static inline std::map<const SoundClip*, std::weak_ptr<Samples>> loaded;
  static inline std::vector<std::shared_ptr<Samples>> kept;
};

std::shared_ptr<Voice::Samples> Voice::Load(const SoundClip& clip) {
  std::weak_ptr<Samples>& known = Samples::loaded[&clip];
  std::shared_ptr<Samples> samples = known.lock();
  if (samples) return samples;
  known = samples = std::make_shared<Samples>(clip);
  if (clip.length <= longestKept) Samples::kept.push_back(samples);
  return samples;
}

void Voice::Forget() {
  Samples::loaded.clear();
  Samples::kept.clear();
}

Voice::Voice(const SoundClip& clip, float start)
    : clip(clip), position(start), heardFrom(start), lastTime(Mixer::Time()) {
  if (Mixer::IsSilent() || voices == mostVoices) return;
  alGenSources(1, &source);
  if (!source) return;
  ++voices;
  samples = Load(clip);
}

Voice::~Voice() {
  if (!source) return;
  alDeleteSources(1, &source);
  --voices;
}

void Voice::Update(float loudness, float pitch, bool loops) {
  const double now = Mixer::Time();
  if (!paused) position += static_cast<float>(now - lastTime) * pitch;
  lastTime = now;
  const bool isHeard = source && Sound(loudness, pitch, loops);
  if (position >= 0 && position < clip.length) return;
  if (loops && clip.length > 0) {
    position -= std::floor(position / clip.length) * clip.length;
  } else {
    position = std::clamp(position, 0.f, clip.length);
    ended = !isHeard;  // the card may lag a little behind
  }
}

bool Voice::Sound(float loudness, float pitch, bool loops) {
  alSourcef(source, AL_GAIN, loudness);
  alSourcei(source, AL_LOOPING, loops);
  const bool isStill = paused || pitch <= 0;  // backwards can't be heard
  if (!isStill) alSourcef(source, AL_PITCH, pitch);
  ALint state = 0;
  alGetSourcei(source, AL_SOURCE_STATE, &state);
  if (state == AL_INITIAL && !isStill && samples->Buffer()) {
    alSourcei(source, AL_BUFFER, static_cast<ALint>(samples->Buffer()));
    alSourcef(source, AL_SEC_OFFSET, heardFrom);
    alSourcePlay(source);
  } else if (state == AL_PLAYING && isStill) {
    alSourcePause(source);
  } else if (state == AL_PAUSED && !isStill) {
    alSourcePlay(source);
  }
  return state != AL_STOPPED && !isStill;
}

void Voice::Pause(bool on) { paused = on; }

void Voice::SetPosition(float seconds) {
  position = heardFrom = std::clamp(seconds, 0.f, clip.length);
  if (source) alSourceRewind(source);  // begins anew from there
}
