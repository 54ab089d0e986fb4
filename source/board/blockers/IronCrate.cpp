#include "board/blockers/IronCrate.h"

#include "engine/Classes.h"

static const Registered<IronCrate> registered;
