#include "shell/AudioAssistant.h"

#include <map>
#include <string>

#include "engine/Classes.h"
#include "engine/Clock.h"
#include "engine/SoundClip.h"
#include "engine/SoundSource.h"
#include "foundation/SaveManager.h"
#include "shell/AudioManager.h"

static const Registered<AudioAssistant> registered;

void AudioAssistant::Shot(std::string_view name) {
  if (!main || SaveManager::playerData().muteSound) return;
  constexpr double pause = 0.02;
  static RunState<std::map<std::string, double, std::less<>>> lastShots;
  const auto [last, isFirst] = lastShots->emplace(name, Clock::RealTime());
  if (!isFirst && Clock::RealTime() - last->second < pause) return;
  last->second = Clock::RealTime();
  main->object->GetOrAdd<SoundSource>()->PlayOnce(SoundClip::Find("Sounds/SFX/" + std::string(name)));
}

void AudioAssistant::PlayMusic(std::string_view track) {
  AudioManager* audio = AudioManager::Instance();
  if (audio && track != "None") audio->PlayBGM(audio->LoadClip("Sounds/" + std::string(track)));
}
