#include "board/blockers/Pineapple.h"

#include "engine/Classes.h"

static const Registered<Pineapple> registered;
