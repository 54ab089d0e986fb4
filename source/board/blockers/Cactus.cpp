#include "board/blockers/Cactus.h"

#include "engine/Classes.h"

static const Registered<Cactus> registered;
