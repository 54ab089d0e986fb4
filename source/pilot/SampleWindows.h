#pragma once

#include <string_view>

#include "engine/Component.h"

// Opens the common windows and tooltips with sample texts, for "Samples/Windows" and its journey.
class SampleWindows final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnCreate() override;

  void Open(std::string_view what);
};
