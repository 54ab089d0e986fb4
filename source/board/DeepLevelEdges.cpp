#include "board/DeepLevelEdges.h"

#include "engine/Classes.h"
#include "engine/Fields.h"

static const Registered<DeepLevelEdges> registered;

void DeepLevelEdges::Describe(Fields& f) { f("top", top)("bottom", bottom); }
void DeepLevelEdges::Initialize() {}
