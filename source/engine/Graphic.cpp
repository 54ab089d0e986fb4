/*
 * Describes its touch switch after Drawable's fields; without an object or rectangle, its bounds
 * are a default box.
 */
#include "engine/Graphic.h"

#include "engine/Fields.h"
#include "engine/Rectangle.h"
#include "engine/SceneObject.h"

void Graphic::Describe(Fields& f) {
  Drawable::Describe(f);
  f("takesTouches", takesTouches);
}

Box Graphic::Bounds() const { return object && object->Rect() ? object->Rect()->LocalBox() : Box{}; }
