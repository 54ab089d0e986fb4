#include "shell/windows/WSettings.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "engine/Toggle.h"
#include "foundation/SaveManager.h"
#include "shell/AudioAssistant.h"
#include "shell/AudioManager.h"
#include "shell/Core.h"
#include "shell/TooltipManager.h"
#include "shell/language/LocalizationTable.h"
#include "shell/windows/WindowManager.h"

static const Registered<WSettings> registered;

void WSettings::Describe(Fields& f) {
  f("musicCheck", musicCheck)("soundCheck", soundCheck)("languageLabel", languageLabel);
  f.Operation<&WSettings::OnButtonClick>("OnButtonClick", this);
}

void WSettings::OnFirstFrame() {
  const PlayerData& player = SaveManager::playerData();
  musicCheck->SetOn(!player.muteMusic);
  soundCheck->SetOn(!player.muteSound);
  musicCheck->changed.Add(this, &WSettings::TakeSwitches);
  soundCheck->changed.Add(this, &WSettings::TakeSwitches);
  if (languageLabel) languageLabel->SetText(LocalizationTable::NameOf(player.currentLanguage));
}

void WSettings::TakeSwitches(bool) {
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

void WSettings::OnButtonClick(std::string_view name) {
  const Core& core = *Core::Instance();
  core.tooltipManager->HideTooltipImmediately();
  if (name == "music") musicCheck->SetOn(!musicCheck->IsOn());
  if (name == "sound") soundCheck->SetOn(!soundCheck->IsOn());
  if (name == "close" || name == "language") core.windowManager->CloseActiveWindow();
  if (name == "language") core.windowManager->ShowWindow("Title/WChangeLanguage");
}
