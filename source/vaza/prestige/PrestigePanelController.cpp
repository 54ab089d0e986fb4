#include "vaza/prestige/PrestigePanelController.h"

#include "engine/Classes.h"

static const Registered<PrestigePanelController> registered;
