#include "shell/title/InitSceneController.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Slider.h"
#include "engine/Text.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "shell/AudioManager.h"
#include "shell/Core.h"
#include "shell/SceneID.h"

static const Registered<InitSceneController> registered;

void InitSceneController::Describe(Fields& f) { f("bar", bar)("loadingText", loadingText); }

void InitSceneController::OnFirstFrame() { StartRoutine(LoadNextScene()); }

Routine<> InitSceneController::LoadNextScene() {
  co_await NextFrame();  // the picture is seen before the work begins
  Core::Instance()->Init();
  SwitchSounds();
  loadingText->SetText(outside->translate("loading_txt", "LOADING..."));
  Core::Instance()->LoadScene(SceneID::TitleScene, nullptr, {this, &InitSceneController::ShowProgress}, {}, {}, false);
}

void InitSceneController::SwitchSounds() {
  const PlayerData& player = SaveManager::playerData();
  AudioManager::Instance()->ToggleBGMMute(!player.muteMusic);
  AudioManager::Instance()->ToggleSFXMute(!player.muteSound);
}

void InitSceneController::ShowProgress(float part) { bar->SetValue(part); }
