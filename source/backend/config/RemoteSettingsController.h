#pragma once

#include <string>
#include <string_view>

#include "engine/Component.h"

// Settings that every installed version of the game obeys, such as the least one that still works.
class RemoteSettingsController final : public Component {
 public:
  std::string GetStringValue(std::string_view key, std::string_view otherwise) const;
};
