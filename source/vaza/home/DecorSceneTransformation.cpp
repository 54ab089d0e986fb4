// What the home shows when a room is finished.

#include "shell/Core.h"
#include "vaza/dialogues/DialogueManager.h"
#include "vaza/home/DecorSceneController.h"

Routine<> DecorSceneController::ShowTransformation() {
  Core::Instance()->dialogueManager->DialogueEvent("show_transformation_complete");
  co_return;
}
Routine<> DecorSceneController::RollSketch() { co_return; }
Routine<> DecorSceneController::ShowSpecialEnding(const Sprite*) { co_return; }
