#pragma once

#include <string_view>

#include "engine/Component.h"

// Opens samples at a tap, for "Samples/Windows" and its journey.
class SampleWindows final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnCreate() override;

  void Open(std::string_view name);
};
