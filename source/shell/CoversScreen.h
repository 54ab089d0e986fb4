#pragma once

#include "engine/Component.h"

// Enlarges a background on screens that are wider or higher than it was painted for.
class CoversScreen final : public Component {
 public:
  void OnEnable() override;
  void OnDisable() override;

 private:
  void Fit();
};
