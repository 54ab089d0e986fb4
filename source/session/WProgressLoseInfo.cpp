/*
 * Registers the WProgressLoseInfo component and adds no behavior here.
 */
#include "session/WProgressLoseInfo.h"

#include "engine/Classes.h"

static const Registered<WProgressLoseInfo> registered;
