#include "board/blockers/Durian.h"

#include "engine/Classes.h"

static const Registered<Durian> registered;

bool Durian::IsDamagedBy(ISlotContent& matched) const { return layer <= 1 && DamagedBeside::IsDamagedBy(matched); }
