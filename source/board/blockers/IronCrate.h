#pragma once

#include "board/blockers/OneHitBlocker.h"

// A wall of steel, which only power-ups and boosters break.
class IronCrate final : public OneHitBlocker, public IAntiGravity {};
