#pragma once

#include "foundation/kit/ILiveContent.h"

// Base of what the moves left turn into when a level is won, wave by wave.
class CompleteBonus : public ILiveContent {
 public:
  // One wave. The board settles after it.
  virtual Routine<> Logic() = 0;
  virtual bool IsComplete() = 0;
};
