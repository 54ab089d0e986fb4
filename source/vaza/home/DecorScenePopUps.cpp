// What comes up by itself when the player comes home, one thing after the other.

#include "shell/Core.h"
#include "shell/windows/WindowManager.h"
#include "vaza/dialogues/DialogueManager.h"
#include "vaza/home/DecorSceneController.h"
#include "vaza/home/LevelStar.h"

void DecorSceneController::RemovePopUpCor() { popUp.Stop(); }

namespace {

While NoWindowIsOpen() {
  return While([] { return Core::Instance()->windowManager->CurrentActiveWindow() != nullptr; });
}
While NobodySpeaks() {
  return While([] { return Core::Instance()->dialogueManager->IsShowing(); });
}

}  // namespace

Routine<> DecorSceneController::CheckForPopUp() {
  isCheckingPopUp = true;
  co_await While([] { return Core::Instance()->isLoadingScene; });
  co_await NobodySpeaks();
  co_await NoWindowIsOpen();
  if (LevelStar::Instance().ShouldShowStarAnim()) co_await ShowEarnedStar();

  Core::Instance()->dialogueManager->CheckForAvailableTutorial(false);
  CheckUIRequirement();
  co_await NobodySpeaks();
  co_await While([this] { return transformInProgress; });
  co_await NoWindowIsOpen();
  isCheckingPopUp = false;
}
