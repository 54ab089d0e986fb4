/*
 * Copies a level with its slots tidied by SlotSettings::Clone.
 */
#include "board/levels/LevelDesign.h"

LevelDesign LevelDesign::Clone() const {
  LevelDesign clone = *this;
  for (SlotSettings& slot : clone.slots) slot = slot.Clone();
  return clone;
}
