#pragma once

#include "board/IChip.h"

// Nothing harms it. It leaves through the exit below its column.
class Cactus final : public IChip, public IDropItem {};
