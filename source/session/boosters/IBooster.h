#pragma once

#include "foundation/kit/ILiveContent.h"

// Base of the boosters that players use within a level. None exist yet.
class IBooster : public ILiveContent {
 public:
  virtual Routine<> Logic() = 0;
};
