#include "board/InvisibleChip.h"

#include "engine/Classes.h"

static const Registered<InvisibleChip> registered;
