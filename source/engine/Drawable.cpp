/*
 * Gives a Fields visitor the colour and sorting fields that drawables share.
 */
#include "engine/Drawable.h"

#include "engine/Fields.h"

void Drawable::Describe(Fields& f) {
  f("color", color)("sortingLayer", sortingLayer)("sortingOrder", sortingOrder)("grey", grey);
}
