#include "board/blockers/ColorCrate.h"

#include "engine/Classes.h"

static const Registered<ColorCrate> registered;
