#include "board/blockers/StoneChip.h"

#include "engine/Classes.h"

static const Registered<StoneChip> registered;

bool StoneChip::IsDamagedBy(ISlotContent& matched) const { return matched.As<IChip>() && !matched.As<StoneChip>(); }
