#pragma once

#include "board/bombs/ColoredNodeBomb.h"

// The battery of the tap rule: it strikes plain chips of its own colour only.
class NodeGrayBomb final : public ColoredNodeBomb {
 public:
  std::vector<Slot*> GetTargets(IChip* secondChip) override;
};
