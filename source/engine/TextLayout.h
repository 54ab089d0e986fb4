#pragma once

#include <string>
#include <tuple>
#include <vector>

#include "engine/Box.h"
#include "engine/RichText.h"
#include "engine/Text.h"

class Font;
struct Glyph;

// Where each character of a text stands, in the units of the text's object.
class TextLayout {
 public:
  struct Letter {
    const Glyph* glyph;    // or
    const Sprite* sprite;  // a picture in the line
    Box box;
    bool bold;
    std::optional<Color> color;
  };

  TextLayout(const Text& text, const Box& box);
  // False once something changed that moves characters.
  bool IsFor(const Text& text, const Box& box) const;

  const std::vector<Letter>& Letters() const { return letters; }
  int LineCount() const { return static_cast<int>(lines.size()); }
  Vector2 Size() const { return size; }
  std::vector<float> Edges() const;  // of the first line's characters, also of blanks at its end
  // A word was longer than its line.
  bool IsTorn() const;

 private:
  struct Line {
    std::size_t begin, end;
    float width;  // without the blanks at its end; lengths of lines are shares of the font's size
    float scale;  // of its largest character
    bool splitsWord;
  };

  const Font& FontOfDigits() const;
  void Measure();
  void Shrink();
  bool Fits(float atSize);
  void Break(float widest);
  std::size_t BreakParagraph(std::size_t begin, float widest);
  void KeepPhrases();
  void Balance();
  void AddLine(std::size_t begin, std::size_t end, bool splitsWord);
  void Place();
  void PlaceLine(const Line& line, Vector2 pen);
  float LineHeight() const;

  // All that the layout depends on.
  using Key = std::tuple<std::string, std::string, float, float, Text::Align, bool, float, bool, bool, Box, int>;
  Key key;
  const Text& text;
  Box box;
  const Font* font;
  std::vector<RichText::Character> characters;
  std::vector<const Glyph*> glyphs;
  std::vector<float> advances;
  std::vector<Line> lines;
  bool (*endsPhrase)(char32_t left, char32_t right) = nullptr;  // where lines may end; none: anywhere
  bool splitsPhrases = false;
  std::vector<Letter> letters;
  Vector2 size;
  float firstLeft = 0;  // where the first line begins
  float fontSize;
};
