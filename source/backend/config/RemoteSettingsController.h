#pragma once

#include <string>
#include <string_view>

#include "engine/Component.h"

// Settings from afar. None come yet.
class RemoteSettingsController final : public Component {
 public:
  bool settingsFetched = false;
  std::string GetStringValue(std::string_view /*key*/, std::string_view otherwise) const {
    return std::string(otherwise);
  }
};
