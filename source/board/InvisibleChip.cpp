/*
 * Registers the chip's class; all its behaviour comes from IChip.
 */
#include "board/InvisibleChip.h"

#include "engine/Classes.h"

template struct Registered<InvisibleChip>;
