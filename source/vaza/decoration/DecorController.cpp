#include "vaza/decoration/DecorController.h"

#include "engine/Classes.h"

static const Registered<DecorController> registered;
