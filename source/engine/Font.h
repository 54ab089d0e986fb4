#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Box.h"

class Texture;

// A character as it is drawn: its area on the atlas holds the distance of each point from the edge,
// so that one picture serves all sizes and outlines. Lengths are shares of the font's size.
struct Glyph {
  Box box;   // around the pen, with room for an outline
  Box area;  // on the atlas, in pixels
  float advance;
};

// A font of the game, read from its file when a text first uses it.
class Font {
 public:
  ~Font();

  // None when there is no font of that name.
  static const Font* Find(std::string_view name);
  // Asked in this order for characters that a text's own font lacks.
  static void SetFallbacks(const std::vector<std::string>& names);
  static const std::vector<std::string>& Fallbacks();
  static int FallbackChanges();
  // Whether some text of this run had a character that no font has.
  static bool WasLacking();
  // The character in this font or the first of the others that has it. When no font does, a sign says that something
  // stands there: what players write may be in any language. None for what is empty.
  const Glyph* Find(char32_t character) const;
  // Blanks, and what only steers or joins other characters, such as the colour of an emoji.
  static bool IsEmpty(char32_t character);
  // Which font Find takes it from; none when no font has it.
  const Font* Of(char32_t character) const;
  bool IsDownloaded() const { return isDownloaded; }
  // What two neighbours move together (below zero) or apart.
  float Kerning(char32_t left, char32_t right) const;

  // Above and below the line on which characters stand, as shares of the size.
  float Ascent() const { return ascent; }
  float Descent() const { return descent; }

  static const Texture& Atlas();
  // How much of the atlas's range of distances one unit of the font's size takes.
  static float DistanceRange();

 private:
  struct Face;
  explicit Font(const std::string& path);
  const Glyph* FindOwn(char32_t character) const;
  unsigned IndexOf(char32_t character) const;
  unsigned IndexOfJoined(char32_t character) const;

  std::unique_ptr<Face> face;
  bool isDownloaded = false;
  float ascent = 0;
  float descent = 0;
  mutable std::map<char32_t, std::unique_ptr<Glyph>> glyphs;
  mutable std::map<std::pair<char32_t, char32_t>, float> kernings;
};
