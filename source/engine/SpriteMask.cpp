/*
 * Names the mask's fields: its sprite or box size, and the layer and orders that bound what it
 * cuts.
 */
#include "engine/SpriteMask.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Sprite.h"

template struct Registered<SpriteMask>;

void SpriteMask::Describe(Fields& f) {
  f("sprite", sprite)("size", size)("sortingLayer", sortingLayer)("lowestOrder", lowestOrder)("highestOrder",
                                                                                              highestOrder);
}
