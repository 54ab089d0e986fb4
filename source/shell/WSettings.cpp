/*
 * Shows the player's music and sound settings and his language, and leads the window's actions
 * through OnButtonClick, which tells them apart by name.
 */
#include "shell/WSettings.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "engine/Toggle.h"
#include "foundation/SaveManager.h"
#include "foundation/Utilities.h"
#include "shell/AudioAssistant.h"
#include "shell/AudioManager.h"
#include "shell/Core.h"
#include "shell/LocalizationTable.h"
#include "shell/TooltipManager.h"
#include "shell/WindowController.h"
#include "shell/WindowManager.h"

static const Registered<WSettings> registered;

void WSettings::Describe(Fields& f) {
  f("musicCheck", musicCheck)("soundCheck", soundCheck)("languageLabel", languageLabel);
  f.Operation<&WSettings::OnButtonClick>("OnButtonClick", this);
}

void WSettings::OnFirstFrame() {
  const PlayerData& player = SaveManager::playerData();
  // The record says what is muted and the switches what is on, hence the negation. They are set
  // before the listeners are added, so this doesn't count as a tap that clicks and saves.
  musicCheck->SetOn(!player.muteMusic);
  soundCheck->SetOn(!player.muteSound);
  musicCheck->changed.Add(this, [this](bool) { OnButtonClick("music"); });
  soundCheck->changed.Add(this, [this](bool) { OnButtonClick("sound"); });
  std::string code = player.currentLanguage;
  // The cast to unsigned char is needed because std::tolower is undefined for negative values.
  // "EN" becomes "en" and the key "language_en".
  for (char& letter : code) letter = static_cast<char>(std::tolower(static_cast<unsigned char>(letter)));
  languageLabel->SetText(Utilities::ToTitleCaseWithSpaces(Utilities::GetTranslationText("language_" + code, code)));
}

void WSettings::OnButtonClick(std::string_view name) {
  const Core& core = *Core::Instance();
  core.tooltipManager->HideTooltipImmediately();
  AudioAssistant::Shot("button_click");
  AudioManager* audio = AudioManager::Instance();
  // The switch has already changed when this runs, so its state is the new setting. A call by name
  // alone applies the state that it has.
  if (name == "music") audio->SetMusicOn(musicCheck->IsOn());
  if (name == "sound") audio->SetSoundOn(soundCheck->IsOn());
  if (name == "music" || name == "sound") SaveManager::SaveGame();
  if (name == "close") core.windowManager->CloseActiveWindow();
  if (name == "language") {
    // This window closes first, and then the language window opens.
    object->Get<WindowController>()->CloseWindow();
    core.windowManager->ShowWindow("Title/WChangeLanguage");
  }
}
