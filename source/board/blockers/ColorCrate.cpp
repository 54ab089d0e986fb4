/*
 * Registers ColorCrate, which takes its colour rules from ColoredBlocker.
 */
#include "board/blockers/ColorCrate.h"

#include "engine/Classes.h"

template struct Registered<ColorCrate>;
