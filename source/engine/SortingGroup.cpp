#include "engine/SortingGroup.h"

#include "engine/Classes.h"
#include "engine/Fields.h"

static const Registered<SortingGroup> registered;

void SortingGroup::Describe(Fields& f) { f("sortingLayer", sortingLayer)("sortingOrder", sortingOrder); }
