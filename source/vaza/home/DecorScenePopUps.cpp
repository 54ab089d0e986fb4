// What comes up by itself when the player comes home, one thing after the other.

#include "shell/Core.h"
#include "shell/windows/WindowManager.h"
#include "vaza/dialogues/DialogueManager.h"
#include "vaza/home/DecorSceneController.h"

Routine<> DecorSceneController::CheckForPopUp() {
  isCheckingPopUp = true;
  co_await While([] { return Core::Instance()->isLoadingScene; });
  isCheckingPopUp = false;
}

void DecorSceneController::RemovePopUpCor() { popUp.Stop(); }
