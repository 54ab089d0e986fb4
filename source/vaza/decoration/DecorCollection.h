#pragma once

#include "engine/Component.h"

// All kinds of pieces in a row, to change their looks once the room is finished.
class DecorCollection final : public Component {
 public:
  void Init() {}
  bool CanShow() const { return false; }
};
