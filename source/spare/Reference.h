#pragma once

#include <string_view>
#include <vector>

// Numbers about lives and time that labels and conditions of the board read by name.
class Reference {
 public:
  // 0 for an unknown name, and for lives while there is no profile.
  static int Get(std::string_view name);
  static std::vector<std::string_view> Keys();
};
