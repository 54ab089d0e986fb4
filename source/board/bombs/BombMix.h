#pragma once

#include "engine/Ref.h"

class Fields;
class IChip;
class IChipMix;

// A row of a rule's table: which mix two bombs make, in either order. All are templates.
struct BombMix {
  Ref<IChip> firstBomb;
  Ref<IChip> secondBomb;
  Ref<IChipMix> mix;

  void Describe(Fields& f);
};
