/*
 * Registers Pineapple, which joins the layers of LayeredBlocker with the hits of DamagedBeside.
 */
#include "board/blockers/Pineapple.h"

#include "engine/Classes.h"

template struct Registered<Pineapple>;
