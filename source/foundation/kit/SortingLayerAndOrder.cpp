/*
 * Hands layer and order to Fields under their names.
 */
#include "foundation/kit/SortingLayerAndOrder.h"

#include "engine/Fields.h"

void SortingLayerAndOrder::Describe(Fields& f) { f("layerID", layerID)("order", order); }
