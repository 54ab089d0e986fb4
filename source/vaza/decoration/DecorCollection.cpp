#include "vaza/decoration/DecorCollection.h"

#include "engine/Classes.h"

static const Registered<DecorCollection> registered;
