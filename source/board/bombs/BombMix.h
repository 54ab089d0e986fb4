#pragma once

#include "engine/Ref.h"
#include "foundation/kit/Pair.h"

class Fields;
class IChip;
class IChipMix;

// A row of a rule's table: which mix two bombs make, in either order. All are templates.
struct BombMix {
  Ref<IChip> firstBomb;
  Ref<IChip> secondBomb;
  Ref<IChipMix> mix;

  void Describe(Fields& f);
  // The two by name and by template.
  Pair<IChip*> RefPair() const { return {firstBomb, secondBomb}; }
};
