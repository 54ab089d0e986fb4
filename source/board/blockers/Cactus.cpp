/*
 * Registers Cactus, which adds nothing to its bases IChip and IDropItem.
 */
#include "board/blockers/Cactus.h"

#include "engine/Classes.h"

template struct Registered<Cactus>;
