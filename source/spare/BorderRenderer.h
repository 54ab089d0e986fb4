#pragma once

#include <vector>

#include "board/MeshRenderer.h"
#include "engine/Box.h"
#include "foundation/kit/int2.h"

// Draws bars along lines between cells, with pieces at their ends.
class BorderRenderer final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;

  void Rebuild(std::vector<int2> vertical, std::vector<int2> horizontal);
  void Rebuild();
  void Clear();

  std::vector<int2> verticalBorders;    // from (x, y) up
  std::vector<int2> horizontalBorders;  // from (x, y) to the right

  // In cells.
  Vector2 vBorderOffset;
  Vector2 vBorderScale{0.2f, 1};
  Vector2 hBorderOffset;
  Vector2 hBorderScale{1, 0.2f};
  bool corners = true;
  Vector2 cornerOffset;
  Vector2 cornerScale{0.2f, 0.2f};
  Box vB, hB, cR;  // places on the picture
};
