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

struct State {
  std::map<std::string, float, std::less<>> decibels;
  std::vector<Ref<SoundSource>> sources;  // that play something
  bool isPaused = false;
  double pauseStart = 0;
  double pauses = 0;
};
RunState<State> state;

ALCdevice* device = nullptr;
ALCcontext* context = nullptr;

}  // namespace

void Mixer::Open(bool silent) {
  Close();
  if (silent) return;
  // Many effects at once add up to more than full scale.
  const ALCint options[] = {ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE, 0};
  device = alcOpenDevice(nullptr);
  if (device) context = alcCreateContext(device, options);
  if (context && alcMakeContextCurrent(context)) return;
  Log::Warning("[Mixer] There is no sound card: the game stays silent");
  Close();
}

void Mixer::Close() {
  for (const Ref<SoundSource>& source : state->sources)
    if (source) source->Stop();
  state->sources.clear();
  Voice::Forget();
  alcMakeContextCurrent(nullptr);
  if (context) alcDestroyContext(context);
  if (device) alcCloseDevice(device);
  context = nullptr;
  device = nullptr;
}

bool Mixer::IsSilent() { return !context; }

void Mixer::Pause(bool paused) {
  if (paused == state->isPaused) return;
  if (paused) state->pauseStart = Clock::RealTime();
  else state->pauses += Clock::RealTime() - state->pauseStart;
  state->isPaused = paused;
  if (!context) return;
  if (paused) alcDevicePauseSOFT(device);
  else alcDeviceResumeSOFT(device);
}

double Mixer::Time() { return (state->isPaused ? state->pauseStart : Clock::RealTime()) - state->pauses; }

bool Mixer::GetVolume(std::string_view group, float& decibels) {
  const auto found = state->decibels.find(group);
  if (found == state->decibels.end()) return false;
  decibels = found->second;
  return true;
}

void Mixer::SetVolume(std::string_view group, float decibels) { state->decibels[std::string(group)] = decibels; }

float Mixer::Loudness(std::string_view group) {
  float decibels = 0;
  return GetVolume(group, decibels) ? std::pow(10.f, decibels / 20) : 1;
}

void Mixer::Add(SoundSource* source) {
  if (std::find(state->sources.begin(), state->sources.end(), source) == state->sources.end())
    state->sources.push_back(source);
}

void Mixer::Update() {
  std::erase_if(state->sources, [](const Ref<SoundSource>& source) { return !source || !source->Update(); });
}
