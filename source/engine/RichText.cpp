/*
 * Splits UTF-8 text into characters that each carry a look. The parser walks the text once: at a
 * '<' it tries the part up to the next '>' as a tag, and what isn't taken that way goes out as one
 * character with the current look. Open tags stay in a list, from which the look is worked out
 * anew after each change.
 */
#include "engine/RichText.h"

#include <algorithm>
#include <charconv>

#include "engine/Sprite.h"

namespace {

// Takes one character off the front.
char32_t TakeCharacter(std::string_view& text) {
  constexpr char32_t wrong = 0xFFFD;
  const auto byte = [&](std::size_t i) { return static_cast<unsigned char>(text[i]); };
  const unsigned first = byte(0);
  // The first byte tells the length: 0xC3 >> 5 is 6, so two bytes. A continuation byte such as
  // 0xA9 matches nothing and gives 0.
  const std::size_t length = first < 0x80 ? 1 : first >> 5 == 6 ? 2 : first >> 4 == 14 ? 3 : first >> 3 == 30 ? 4 : 0;
  if (length == 0 || length > text.size()) {
    text.remove_prefix(1);
    return wrong;
  }
  // Drops the length bits: 0xC3 & 0x1F is 3, and with 0xA9 next the loop makes 3 << 6 | 0x29 =
  // 0xE9.
  char32_t code = length == 1 ? first : first & (0x7F >> length);
  for (std::size_t i = 1; i < length; ++i) {
    if (byte(i) >> 6 != 2) {
      // Only the first byte goes, so that a good character behind a broken sequence isn't
      // swallowed.
      text.remove_prefix(1);
      return wrong;
    }
    code = code << 6 | (byte(i) & 0x3F);
  }
  text.remove_prefix(length);
  return code;
}

std::string_view WithoutQuotes(std::string_view text) {
  while (!text.empty() && (text.front() == '"' || text.front() == ' ')) text.remove_prefix(1);
  while (!text.empty() && (text.back() == '"' || text.back() == ' ')) text.remove_suffix(1);
  return text;
}

class Parser {
 public:
  std::vector<RichText::Character> Parse(std::string_view text, bool raw) {
    while (!text.empty()) {
      const std::size_t end = text[0] == '<' && !raw ? text.find('>') : std::string_view::npos;
      if (end != std::string_view::npos && Take(text.substr(1, end - 1))) {
        text.remove_prefix(end + 1);
        continue;
      }
      characters.push_back(look);
      characters.back().code = TakeCharacter(text);
    }
    return std::move(characters);
  }

 private:
  struct Tag {
    std::string_view name, value;
  };

  // False when it is no tag that we know.
  bool Take(std::string_view text) {
    const bool closes = text.starts_with('/');
    if (closes) text.remove_prefix(1);
    const std::size_t equals = text.find('=');
    const Tag tag{text.substr(0, equals), equals == text.npos ? "" : WithoutQuotes(text.substr(equals + 1))};
    if (!closes && (tag.name == "sprite" || tag.name == "sprite name")) {
      characters.push_back(look);
      characters.back().sprite = Sprite::Find(tag.value);
      if (!characters.back().sprite) characters.pop_back();
      return true;
    }
    if (tag.name != "b" && tag.name != "color" && tag.name != "size") return false;
    if (!closes) {
      open.push_back(tag);
    } else {
      const auto last =
          std::find_if(open.rbegin(), open.rend(), [&](const Tag& other) { return other.name == tag.name; });
      // Takes out the innermost tag of that name; base() points one behind its element, hence the
      // std::next. Without an open one nothing changes.
      if (last != open.rend()) open.erase(std::next(last).base());
    }
    look = {};
    for (const Tag& one : open) Apply(one);
    return true;
  }

  void Apply(const Tag& tag) {
    if (tag.name == "b") look.bold = true;
    if (tag.name == "color") look.color = Color::Parse(tag.value, look.color.value_or(Color{}));
    float percent = 100;
    if (tag.name == "size" && tag.value.ends_with('%'))
      std::from_chars(tag.value.data(), tag.value.data() + tag.value.size(), percent);
    // Nested sizes multiply: 200% inside 50% gives 1. Without a percent sign or a readable number
    // the factor stays 1.
    look.scale *= percent / 100;
  }

  std::vector<RichText::Character> characters;
  std::vector<Tag> open;
  RichText::Character look;
};

}  // namespace

std::vector<RichText::Character> RichText::Parse(std::string_view text, bool raw) { return Parser().Parse(text, raw); }
