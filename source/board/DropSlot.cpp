/*
 * Takes a chip off the board, with a sound chosen by its object's name, and reports it as
 * collected. A chip without a slot is ignored.
 */
#include "board/DropSlot.h"

#include "board/Project.h"
#include "board/Slot.h"
#include "engine/Classes.h"
#include "foundation/DataTexts.h"
#include "shell/AudioAssistant.h"

template struct Registered<DropSlot>;

void DropSlot::ItemCollected(IChip* chip) {
  if (!chip->slot) return;
  const bool isBalloon = Utilities::ToLower(chip->object->name).find("balloon") != std::string::npos;
  AudioAssistant::Shot(isBalloon ? "balloon_collect" : "cactus_collect");
  chip->slot->SetChip(nullptr);
  chip->object->SetParent(nullptr);
  chip->object->SetActive(false);
  // Listeners get the chip before it is killed.
  Project::onDropItemCollected(chip);
  chip->Kill();
}
