#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Component.h"

// Lets the phone vibrate by what happens to a board object. Its clips call it: "Shot(Destroying)".
class ContentVibration final : public Component {
 public:
  struct VibroClip {
    std::string name;
    std::int64_t duration = 0;  // milliseconds

    void Describe(Fields& f);
  };

  void Describe(Fields& f) override;
  void Shot(std::string_view name);

  std::vector<VibroClip> clips;
};
