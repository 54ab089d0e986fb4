#include "shell/AudioManager.h"

AudioManager* AudioManager::Instance() { return nullptr; }
SoundSource* AudioManager::PlayEffect(std::string_view) { return nullptr; }
void AudioManager::SetMusicVolume(float) {}
