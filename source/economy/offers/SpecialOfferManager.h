#pragma once

#include <string_view>

#include "engine/Component.h"

// Offers for a limited time. There are none yet.
class SpecialOfferManager final : public Component {
 public:
  bool IsAnyOfferActiveForButtonID(std::string_view) const { return false; }
};
