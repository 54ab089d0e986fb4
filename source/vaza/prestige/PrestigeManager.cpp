#include "vaza/prestige/PrestigeManager.h"

#include "engine/Classes.h"

static const Registered<PrestigeManager> registered;
