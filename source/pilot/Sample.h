#pragma once

#include <string_view>

// Something that is shown with data, such as a window: opened by its name with sample data. The
// journeys' act "open" and the buttons of "Samples/Windows" use it. Each feature lists its own in one
// file below pilot/samples/:
//   static const Sample info("info", [] { Windows().ShowInfo({.title = "Storm"}); });
class Sample {
 public:
  Sample(std::string_view name, void (*open)());

  // A name that no sample has is that of a window which needs no data, "AllScene/WSettings".
  static void Open(std::string_view name);
};
