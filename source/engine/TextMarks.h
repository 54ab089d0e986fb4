#pragma once

#include <vector>

#include "engine/Graphic.h"

// What lies behind the letters of a TextInput: its cursor, and what is selected, in this component's colour.
class TextMarks final : public Graphic {
 public:
  void Draw(Painter& painter) override;

  struct Mark {
    Box box;
    Color color;
  };
  std::vector<Mark> marks;
};
