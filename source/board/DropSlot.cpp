#include "board/DropSlot.h"

#include "board/Project.h"
#include "board/Slot.h"
#include "engine/Classes.h"
#include "shell/AudioAssistant.h"

static const Registered<DropSlot> registered;

void DropSlot::ItemCollected(IChip* chip) {
  if (!chip->slot) return;
  const bool isBalloon = chip->object->name.find("Balloon") != std::string::npos;
  AudioAssistant::Shot(isBalloon ? "balloon_collect" : "cactus_collect");
  chip->slot->SetChip(nullptr);
  chip->object->SetParent(nullptr);
  chip->object->SetActive(false);
  Project::onDropItemCollected(chip);
  chip->Kill();
}
