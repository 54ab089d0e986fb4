/*
 * Registers IronCrate, which adds no code to what its bases do.
 */
#include "board/blockers/IronCrate.h"

#include "engine/Classes.h"

template struct Registered<IronCrate>;
