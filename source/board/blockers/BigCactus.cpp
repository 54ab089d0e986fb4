/*
 * Registers BigCactus, whose behaviour comes from its class definition and its bases.
 */
#include "board/blockers/BigCactus.h"

#include "engine/Classes.h"

template struct Registered<BigCactus>;
