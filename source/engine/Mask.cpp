/*
 * Registers the mask and lists its one field, byShape.
 */
#include "engine/Mask.h"

#include "engine/Classes.h"
#include "engine/Fields.h"

template struct Registered<Mask>;

void Mask::Describe(Fields& f) { f("byShape", byShape); }
