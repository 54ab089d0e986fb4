/*
 * Narrows the targets of NodeBomb to plain chips, except when two such bombs are mixed.
 */
#include "board/bombs/NodeGrayBomb.h"

#include "board/SimpleChip.h"
#include "board/Slot.h"
#include "engine/Classes.h"

template struct Registered<NodeGrayBomb>;

std::vector<Slot*> NodeGrayBomb::GetTargets(IChip* secondChip) {
  std::vector<Slot*> targets = NodeBomb::GetTargets(secondChip);
  if (!secondChip || !secondChip->As<NodeBomb>())
    std::erase_if(targets, [](const Slot* target) {
      const IChip* chip = target->chip;
      // Compares the exact type, so chips of classes derived from SimpleChip are left out.
      return !chip || typeid(*chip) != typeid(SimpleChip);
    });
  return targets;
}
