#pragma once

#include <string>
#include <vector>

#include "engine/Component.h"

// Removes its object from builds that lack one of the symbols it needs; the registry of templates
// lists those of this build.
class SDSMask final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnCreate() override;

  std::vector<std::string> requirements;
};
