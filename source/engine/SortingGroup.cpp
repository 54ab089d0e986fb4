/*
 * Registers the component and describes its layer and order as fields.
 */
#include "engine/SortingGroup.h"

#include "engine/Classes.h"
#include "engine/Fields.h"

template struct Registered<SortingGroup>;

void SortingGroup::Describe(Fields& f) { f("sortingLayer", sortingLayer)("sortingOrder", sortingOrder); }
