#pragma once

#include <vector>

#include "board/MeshRenderer.h"
#include "engine/Box.h"
#include "foundation/kit/ILiveContent.h"
#include "foundation/kit/Side.h"
#include "foundation/kit/SortingLayerAndOrder.h"

// Makes the board's floor: one mesh of a tile for each cell, with a frame around the outline and
// pieces for its corners. Blockers that look like a floor have one of their own.
class SlotRenderer final : public ILiveContent {
 public:
  void Describe(Fields& f) override;

  // Each cell at most once.
  void Rebuild(std::vector<int2> cells);
  void Rebuild();
  void Clear();

  std::vector<int2> slots;
  SortingLayerAndOrder sorting;

  // In cells: how far the outline is pulled inwards, and how wide the frame is; 0 is no frame.
  float offsetLeft = 0, offsetRight = 0, offsetTop = 0, offsetBottom = 0;
  float sizeLeft = 0, sizeRight = 0, sizeTop = 0, sizeBottom = 0;
  // Places on the frame's picture: outer and inner corners, straight strips.
  Box oTL, oTR, oBL, oBR;
  Box iTL, iTR, iBL, iBR;
  Box BL, BR, BB, BT;

  float BorderSize(Side side) const;
  const Box& BorderRect(Side side) const;
  const Box& InnerCornerRect(Side side) const;
  const Box& OuterCornerRect(Side side) const;
};
