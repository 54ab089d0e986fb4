#pragma once

#include <string>

// A joined form of Arabic letters, as texts carry it: U+FE80 to U+FEFC.
struct ArabicForm {
  std::u32string letters;  // one, or two that are written as one
  bool joinsBefore = false;
  bool joinsAfter = false;

  // Without letters for any other character.
  static ArabicForm Of(char32_t character);
};
