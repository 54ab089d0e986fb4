#pragma once

#include <string_view>

#include "foundation/kit/ComponentAssistant.h"

// The board's sounds by name. The same effect sounds once when many play it at the same moment.
class AudioAssistant final : public ComponentAssistant<AudioAssistant> {
 public:
  static void Shot(std::string_view name);
  static void PlayMusic(std::string_view track);
};
