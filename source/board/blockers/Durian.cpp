/*
 * Lets matches beside it count only once a single layer is left.
 */
#include "board/blockers/Durian.h"

#include "engine/Classes.h"

template struct Registered<Durian>;

bool Durian::IsDamagedBy(ISlotContent& matched) const { return layer <= 1 && DamagedBeside::IsDamagedBy(matched); }
