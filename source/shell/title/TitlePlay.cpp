// The way from the title to the home screen.

#include "foundation/SaveManager.h"
#include "shell/Core.h"
#include "shell/SceneID.h"
#include "shell/TimeManager.h"
#include "shell/title/TitleSceneController.h"
#include "shell/windows/WChangeName.h"
#include "shell/windows/WindowManager.h"

void TitleSceneController::CheckAndLoadDecor() {
  if (SaveManager::playerData().publicData.playerName.empty())
    return void(Core::Instance()->windowManager->ShowWindow("Title/WChangeName", WChangeNameData{{}, true}));
  GoHome();
}

void TitleSceneController::GoHome() {
  Core& core = *Core::Instance();
  core.LoadScene(SceneID::DecorScene, nullptr, {},
                 {&core, [](const std::any&) { Core::Instance()->timeManager->canUpdateLoginInfoToDB = true; }});
}
