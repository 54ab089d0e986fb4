#pragma once

#include "board/ISlotContent.h"

// Base of what changes a slot itself: generators, teleports, exits.
class ISlotModifier : public ISlotContent {};
