#pragma once

#include <map>
#include <string>

#include "engine/Component.h"

// Hears from the attribution service where the player came from. None is connected: everybody found
// the game alone, on the day of the first start.
class AttributionObjectScript final : public Component {
 public:
  void OnFirstFrame() override;

  // What the service tells, by its own keys.
  void OnConversionData(const std::map<std::string, std::string>& data);
};
