#pragma once

#include "board/blockers/OneHitBlocker.h"

// Falls like a chip, but only power-ups and boosters break it.
class PiggyBank final : public OneHitBlocker {};
