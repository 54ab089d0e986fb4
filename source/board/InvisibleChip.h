#pragma once

#include "board/IChip.h"

// Keeps a place on the board: it falls like any chip and can do nothing else.
class InvisibleChip final : public IChip {};
