#include "engine/Mask.h"

#include "engine/Classes.h"
#include "engine/Fields.h"

static const Registered<Mask> registered;

void Mask::Describe(Fields& f) { f("byShape", byShape); }
