#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "engine/Color.h"

struct Sprite;

// A text taken apart into its characters, each with the look that tags gave it: <color=red>,
// <color=#f00>, <size=200%>, <b> and their closing tags, and <sprite name=x> for a picture in the
// line. What is no such tag stays as it stands.
namespace RichText {

struct Character {
  char32_t code = 0;
  const Sprite* sprite = nullptr;  // in place of the character
  float scale = 1;
  bool bold = false;
  std::optional<Color> color;
};

// From UTF-8; wrong bytes become U+FFFD. A raw text keeps its tags as characters.
std::vector<Character> Parse(std::string_view text, bool raw);

}  // namespace RichText
