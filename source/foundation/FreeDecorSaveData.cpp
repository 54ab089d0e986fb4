/*
 * Lists the fields of an owned decoration under full names, with position and scale as text like
 * "0,0".
 */
#include "foundation/FreeDecorSaveData.h"

#include "engine/Fields.h"

void FreeDecorSaveData::Describe(Fields& f) {
  f("uniqueId", uniqueId)("categoryIdx", categoryIdx)("variantIdx", variantIdx)("position", position);
  f("sortingOder", sortingOder)("scale", scale)("flip", flip)("freeDecorRoom", freeDecorRoom);
  f("hasPlaced", hasPlaced)("dateBought", dateBought);
}
