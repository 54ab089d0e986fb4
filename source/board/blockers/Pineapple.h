#pragma once

#include "board/blockers/DamagedBeside.h"
#include "board/blockers/LayeredBlocker.h"

// Breaks slice by slice while it sinks away.
class Pineapple final : public LayeredBlocker, public DamagedBeside {};
