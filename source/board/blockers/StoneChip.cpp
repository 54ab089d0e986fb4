/*
 * Only a matched content that is an IChip can damage the stone.
 */
#include "board/blockers/StoneChip.h"

#include "engine/Classes.h"

template struct Registered<StoneChip>;

bool StoneChip::IsDamagedBy(ISlotContent& matched) const { return matched.As<IChip>() && !matched.As<StoneChip>(); }
