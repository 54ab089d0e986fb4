// What the home shows when a room is finished.

#include "vaza/home/DecorSceneController.h"

Routine<> DecorSceneController::ShowTransformation() { co_return; }
Routine<> DecorSceneController::RollSketch() { co_return; }
Routine<> DecorSceneController::ShowSpecialEnding(const Sprite*) { co_return; }
