#include "engine/SpriteMask.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Sprite.h"

static const Registered<SpriteMask> registered;

void SpriteMask::Describe(Fields& f) {
  f("sprite", sprite)("size", size)("sortingLayer", sortingLayer)("lowestOrder", lowestOrder)("highestOrder",
                                                                                              highestOrder);
}
