#pragma once

#include <vector>

#include "engine/Box.h"
#include "foundation/kit/ILiveContent.h"
#include "foundation/kit/Side.h"

class MeshRenderer;

// Makes the board's floor: one mesh of a tile for each cell, with a frame around the outline and
// pieces for its corners. Blockers that look like a floor have one of their own.
class SlotRenderer final : public ILiveContent {
 public:
  void Describe(Fields& f) override;

  // Each cell at most once.
  void Rebuild(std::vector<int2> cells);
  void Rebuild();
  void Clear() { Rebuild({}); }

  std::vector<int2> slots;

  // In cells: how far the outline is pulled inwards, and how wide the frame is; 0 is no frame.
  float offsetLeft = 0, offsetRight = 0, offsetTop = 0, offsetBottom = 0;
  float sizeLeft = 0, sizeRight = 0, sizeTop = 0, sizeBottom = 0;
  // Places on the frame's picture, 0 to 1. A tile's upper right corner shows oBR, its upper left one
  // oBL; a hole's lower left corner shows iTL, its lower right one iTR. Straight strips are named by
  // their side on which the floor lies.
  Box oTL, oTR, oBL, oBR;
  Box iTL, iTR, iBL, iBR;
  Box BL, BR, BB, BT;

 private:
  class Builder;
  float Size(Side side) const;
  float Offset(Side side) const;
  const Box& StripPlace(Side side) const;
  const Box& CornerPlace(Side side, bool isOuter) const;
};
