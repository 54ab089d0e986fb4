#include "board/blockers/BigCactus.h"

#include "engine/Classes.h"

static const Registered<BigCactus> registered;
