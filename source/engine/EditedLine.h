#pragma once

#include <cstddef>
#include <string>
#include <string_view>

// A line while somebody writes it: its letters, the cursor between them, and what is selected. Places are counted in
// characters.
struct EditedLine {
  std::string text;
  std::size_t cursor = 0;
  std::size_t anchor = 0;  // from here to the cursor it is selected

  std::size_t Length() const;
  std::size_t Begin() const;  // of what is selected
  std::size_t End() const;
  bool HasSelection() const { return cursor != anchor; }
  std::string Selected() const;

  // From there over blanks, or over letters, as far as they go: by -1 to the line's begin, by 1 to its end.
  std::size_t Skip(std::size_t place, int by, bool blanks) const;

  void Select(std::size_t from, std::size_t to);
  void MoveTo(std::size_t place, bool selects);
  // Puts it in place of what is selected, as much of it as there is room for; a limit of 0 is none. Line breaks become
  // blanks.
  void Put(std::string_view typed, int limit = 0);
};
