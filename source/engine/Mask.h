#pragma once

#include "engine/Component.h"

// Shows its children only inside its rectangle or, with `byShape`, inside its image's shape.
class Mask final : public Component {
 public:
  void Describe(Fields& f) override;

  bool byShape = false;
};
