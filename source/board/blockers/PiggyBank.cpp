#include "board/blockers/PiggyBank.h"

#include "engine/Classes.h"

static const Registered<PiggyBank> registered;
