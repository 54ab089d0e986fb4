#pragma once

#include <string_view>

#include "engine/Ref.h"

class Fields;
class SlotRenderer;

// Blockers that cover an area: all of a kind lie on one piece of floor, and some below another one
// that is drawn over the chips. A kind derives from it besides IChip or IBlock and calls Rebuild when
// one came or begins to go.
class SharedFloor {
 public:
  void Describe(Fields& f);

  // Templates; none draws none.
  Ref<SlotRenderer> slotRenderer;
  Ref<SlotRenderer> slotRendererFront;

 protected:
  virtual ~SharedFloor() = default;
  // Draws them below all of the kind that are on the board and not on their way out.
  void Rebuild() const;
};
