// The way from the title to the home screen.

#include "shell/Core.h"
#include "shell/SceneID.h"
#include "shell/TimeManager.h"
#include "shell/title/TitleSceneController.h"

void TitleSceneController::CheckAndLoadDecor() { GoHome(); }

void TitleSceneController::GoHome() {
  Core& core = *Core::Instance();
  core.LoadScene(SceneID::DecorScene, nullptr, {},
                 {&core, [](const std::any&) { Core::Instance()->timeManager->canUpdateLoginInfoToDB = true; }});
}
