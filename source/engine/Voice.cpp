#include "engine/Voice.h"

#include <AL/al.h>
#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <atomic>
#include <cmath>
#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "engine/Errand.h"
#include "engine/Mixer.h"
#include "engine/SoundClip.h"

namespace {

constexpr int mostVoices = 32;
int voices = 0;

// Fills it, unless the sound ends before.
std::size_t Read(OggVorbis_File& ogg, std::vector<char>& part) {
  std::size_t filled = 0;
  while (filled < part.size()) {
    const int room = static_cast<int>(part.size() - filled);
    const long bytes = ov_read(&ogg, &part[filled], room, 0, sizeof(std::int16_t), 1, nullptr);
    if (bytes == 0) break;
    if (bytes > 0) filled += bytes;  // below zero: a damaged spot, left out
  }
  return filled;
}

// Longer ones are music: decoded anew each time, rather than kept.
constexpr float longestKept = 10;

// Of the card's: a second each, in their order. No other sound can begin while one is handed over.
struct Buffers : std::vector<ALuint> {
  ~Buffers() { alDeleteBuffers(static_cast<ALsizei>(size()), data()); }
};

}  // namespace

// A decoded sound on the card, shared by all voices that play it.
struct Voice::Samples {
  explicit Samples(const SoundClip& clip) : decoding([this, file = clip.file] { Decode(file); }) {}
  ~Samples() { isUnwanted = true; }

  // A minute of music takes a while.
  void Decode(const std::string& file) {
    OggVorbis_File ogg;
    if (ov_fopen(file.c_str(), &ogg) != 0) return;
    const int channels = ov_info(&ogg, -1)->channels, rate = static_cast<int>(ov_info(&ogg, -1)->rate);
    std::vector<char> second(sizeof(std::int16_t) * channels * rate);
    for (std::size_t filled = second.size(); filled == second.size() && !isUnwanted;) {
      filled = Read(ogg, second);
      if (filled == 0) break;
      alGenBuffers(1, &buffers.emplace_back());
      alBufferData(buffers.back(), channels == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, second.data(),
                   static_cast<ALsizei>(filled), rate);
    }
    ov_clear(&ogg);
  }

  std::atomic<bool> isUnwanted = false;
  Buffers buffers;
  Errand decoding;  // last: it uses the others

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
  if (state == AL_INITIAL && !isStill && samples->decoding.IsDone()) {
    alSourcei(source, AL_BUFFER, 0);  // those from before it was wound back
    alSourceQueueBuffers(source, static_cast<ALsizei>(samples->buffers.size()), samples->buffers.data());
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
