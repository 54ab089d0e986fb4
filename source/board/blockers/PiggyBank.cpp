/*
 * Registers PiggyBank, whose single hit is handled by OneHitBlocker.
 */
#include "board/blockers/PiggyBank.h"

#include "engine/Classes.h"

template struct Registered<PiggyBank>;
