#include "session/levelend/WLevelFailed.h"

#include "engine/Classes.h"

static const Registered<WLevelFailed> registered;
