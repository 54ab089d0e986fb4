#include "shell/windows/SoundSwitches.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Toggle.h"
#include "foundation/SaveManager.h"
#include "shell/AudioAssistant.h"
#include "shell/AudioManager.h"

template struct Registered<SoundSwitches>;

void SoundSwitches::Describe(Fields& f) { f("musicCheck", musicCheck)("soundCheck", soundCheck); }

void SoundSwitches::OnFirstFrame() {
  const PlayerData& player = SaveManager::playerData();
  musicCheck->SetOn(!player.muteMusic);
  soundCheck->SetOn(!player.muteSound);
  musicCheck->changed.Add(this, &SoundSwitches::TakeSwitches);
  soundCheck->changed.Add(this, &SoundSwitches::TakeSwitches);
}

void SoundSwitches::TakeSwitches(bool) {
  PlayerData& player = SaveManager::playerData();
  player.muteMusic = !musicCheck->IsOn();
  player.muteSound = !soundCheck->IsOn();
  SaveManager::SaveGame();
  AudioManager* audio = AudioManager::Instance();
  audio->ToggleBGMMute(musicCheck->IsOn());
  audio->ToggleSFXMute(soundCheck->IsOn());
  if (AudioAssistant::main) AudioAssistant::main->UpdateMuteStatus();
  AudioManager::PlayEffect("button_click");
}
