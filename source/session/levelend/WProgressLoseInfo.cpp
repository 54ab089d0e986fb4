#include "session/levelend/WProgressLoseInfo.h"

#include "engine/Classes.h"

static const Registered<WProgressLoseInfo> registered;
