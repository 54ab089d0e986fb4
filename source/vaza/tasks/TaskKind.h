#pragma once

#include <array>
#include <string>
#include <vector>

#include "board/Status.h"

// One kind of daily task: what is counted, and how much of it makes an easy, a medium and a hard task.
struct TaskKind {
  Status status;
  std::array<int, 3> goals;
  const char* icon;  // a sprite
  const char* textKey;
  const char* text;

  // The order counts: draws go by it.
  static const std::vector<TaskKind>& All();
  // The colours are icons in the text: "Crush 800 (red) and (blue) tiles".
  std::string Describe(int goal, const std::vector<int>& colors) const;
};
