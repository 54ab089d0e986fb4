/*
 * Switches on the current room's child and lights the fire placed by hand. OnFirstFrame lights it
 * if the purchase requirement is met; the story's action does so without that check.
 */
#include "vaza/decoration/DecorEffectController.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/SceneObject.h"
#include "foundation/Requirements.h"
#include "foundation/SaveManager.h"
#include "vaza/dialogues/DialogueManager.h"

template struct Registered<DecorEffectController>;

void DecorEffectController::Describe(Fields& f) { f("fireplaceLight", fireplaceLight); }

void DecorEffectController::OnCreate() {
  Dialogues().DialogueActionEvent.Add(this, &DecorEffectController::OnDialogueActionTriggered);
}

void DecorEffectController::OnFirstFrame() {
  // Rooms without such a child have no fire here, and nothing is switched on.
  SceneObject* room = object->Find("decor_" + std::to_string(CurrentRoom()));
  if (!room) return;
  room->SetActive(true);
  LightUpFireplace(true);
}

void DecorEffectController::LightUpFireplace(bool checkRequirement) {
  // The parent is asked because the light itself may still be off. If its room is not showing,
  // even the story's action does nothing.
  if (!fireplaceLight->Parent()->IsActiveInTree()) return;
  if (checkRequirement &&
      !Utilities::CheckRequirements(CurrentRoom(), "decor_bought:VALENTINE_LOG_CABIN-Fireplace >= 1"))
    return;
  fireplaceLight->SetActive(true);
}

void DecorEffectController::OnDialogueActionTriggered(std::string action) {
  if (action == "light_up_fireplace") LightUpFireplace(false);
}
