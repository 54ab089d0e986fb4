/*
 * Keeps the OpenAL device and context, the loudness of groups and the list of playing sources.
 * Open connects to the card and Add enters a source. Update first connects anew if the device was
 * lost, then updates the sources and drops those that are done. Time and the volumes work without
 * a card too.
 */
#include "engine/Mixer.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/alc.h>
#include <AL/alext.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <string>
#include <vector>

#include "engine/Clock.h"
#include "engine/Log.h"
#include "engine/RunState.h"
#include "engine/SoundSource.h"
#include "engine/Voice.h"

namespace {

struct MixerState {
  std::map<std::string, float, std::less<>> decibels;
  std::vector<Ref<SoundSource>> sources;  // that play something
  bool isPaused = false;
  double pauseStart = 0;
  double pauses = 0;
  bool hasCard = false;  // or had one when the run began
  double lastLook = 0;   // whether it is still there
};
RunState<MixerState> mixer;

ALCdevice* device = nullptr;
ALCcontext* context = nullptr;

bool Connect() {
  // Many effects at once add up to more than full scale.
  const ALCint options[] = {ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE, 0};
  device = alcOpenDevice(nullptr);
  if (device) context = alcCreateContext(device, options);
  if (context && alcMakeContextCurrent(context)) return true;
  // Frees a device that opened but got no context.
  Mixer::Close();
  return false;
}

bool IsConnected() {
  // Stays false without a device, so a failed attempt to connect again counts as a lost connection
  // at the next look.
  ALCint isConnected = ALC_FALSE;
  if (device) alcGetIntegerv(device, ALC_CONNECTED, 1, &isConnected);
  return isConnected;
}

// The sound server may start anew, and a headset come and go. What plays then goes on from where it is.
void KeepConnected() {
  constexpr double secondsBetween = 2;
  // Only Open sets hasCard. A failed attempt is therefore repeated every two seconds, while a run
  // that began silent doesn't look for a card.
  if (!mixer->hasCard || Clock::RealTime() - mixer->lastLook < secondsBetween) return;
  mixer->lastLook = Clock::RealTime();
  if (IsConnected()) return;
  struct Playing {
    Ref<SoundSource> source;
    float position;
    bool isPaused;
  };
  // Noted before Close, which stops the sources and empties their list.
  std::vector<Playing> playing;
  for (const Ref<SoundSource>& source : mixer->sources)
    if (source && (source->IsPlaying() || source->IsPaused()))
      playing.push_back({source, source->Position(), source->IsPaused()});
  Mixer::Close();
  if (Connect()) Log::Info("[Mixer] The sound is back");
  for (const auto& [source, position, isPaused] : playing) {
    // The position is set before Play, and a paused source is started first and then paused again.
    source->SetPosition(position);
    source->Play();
    if (isPaused) source->Pause();
  }
}

}  // namespace

void Mixer::Open(bool silent) {
  // Lets go of an earlier device, so that Open can be called again.
  Close();
  mixer->hasCard = !silent && Connect();
  if (!silent && !mixer->hasCard) Log::Warning("[Mixer] There is no sound card: the game stays silent");
}

void Mixer::Close() {
  // The order matters: sources stop while their context still exists, the context is no longer
  // current when it is destroyed, and the device closes last.
  for (const Ref<SoundSource>& source : mixer->sources)
    if (source) source->Stop();
  mixer->sources.clear();
  Voice::Forget();
  alcMakeContextCurrent(nullptr);
  if (context) alcDestroyContext(context);
  if (device) alcCloseDevice(device);
  context = nullptr;
  device = nullptr;
}

bool Mixer::IsSilent() { return !context; }

void Mixer::Pause(bool paused) {
  // A second Pause(true) would otherwise move pauseStart, and the time before it would count as
  // played.
  if (paused == mixer->isPaused) return;
  if (paused)
    mixer->pauseStart = Clock::RealTime();
  else
    mixer->pauses += Clock::RealTime() - mixer->pauseStart;
  mixer->isPaused = paused;
  if (!context) return;
  if (paused)
    alcDevicePauseSOFT(device);
  else
    alcDeviceResumeSOFT(device);
}

// With a pause from second 10 to 15, it stays at 10 during the pause, and at second 20 it gives
// 15.
double Mixer::Time() { return (mixer->isPaused ? mixer->pauseStart : Clock::RealTime()) - mixer->pauses; }

bool Mixer::GetVolume(std::string_view group, float& decibels) {
  const auto found = mixer->decibels.find(group);
  if (found == mixer->decibels.end()) return false;
  decibels = found->second;
  return true;
}

void Mixer::SetVolume(std::string_view group, float decibels) { mixer->decibels[std::string(group)] = decibels; }

float Mixer::Loudness(std::string_view group) {
  float decibels = 0;
  // Every 20 dB is a factor of ten: -20 gives 0.1, and -6 about a half.
  return GetVolume(group, decibels) ? std::pow(10.f, decibels / 20) : 1;
}

void Mixer::Add(SoundSource* source) {
  // A source listed twice would be updated twice a frame.
  if (std::find(mixer->sources.begin(), mixer->sources.end(), source) == mixer->sources.end())
    mixer->sources.push_back(source);
}

void Mixer::Update() {
  KeepConnected();
  std::erase_if(mixer->sources, [](const Ref<SoundSource>& source) { return !source || !source->Update(); });
}
