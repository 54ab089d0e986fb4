#include "engine/Mixer.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <string>
#include <vector>

#include "engine/RunState.h"
#include "engine/SoundSource.h"

namespace {
struct State {
  std::map<std::string, float, std::less<>> decibels;
  std::vector<Ref<SoundSource>> sources;
};
RunState<State> state;
}  // namespace

void Mixer::Open(bool /*silent*/) {}
void Mixer::Close() { state->sources.clear(); }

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
