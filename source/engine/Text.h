#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/EnumNames.h"
#include "engine/Graphic.h"

class TextLayout;

// A text on a canvas or, with a Rectangle of world size, in the world. Understands <color=>, <size=>,
// <b>, <sprite name=> unless it is raw.
class Text final : public Graphic {
 public:
  Text();
  ~Text() override;
  void Describe(Fields& f) override;
  void Draw(Painter& painter) override;

  // The numbers are those of stored data: horizontal part plus vertical part.
  enum class Align {
    TopLeft = 257,
    Top = 258,
    TopRight = 260,
    Left = 513,
    Center = 514,
    Right = 516,
    BottomLeft = 1025,
    Bottom = 1026,
    BottomRight = 1028,
  };

  std::string text;
  std::string font = "LilitaOne";
  float fontSize = 44;
  // Shrinks down to this share of the size to fit the rectangle; 1 never shrinks.
  float smallest = 1;
  Align align = Align::Center;
  bool wrap = true;
  float lineSpacing = 1;
  // Outline outwards as a share of the size, and a second one lower for depth.
  float outline = 0;
  Color outlineColor{0.18f, 0.09f, 0.28f, 1};
  float depth = 0;
  // Shows tags as they stand: for texts that players typed.
  bool raw = false;
  // Lays characters out from the right, as given.
  bool rightToLeft = false;

  void SetText(std::string_view newText) { text = newText; }
  // Lays out now, if something changed, and answers from that.
  Vector2 PreferredSize();
  int LineCount();
  // Where the characters of a text of one line begin, from the left, and behind them where the last one ends.
  std::vector<float> Edges();

 private:
  const TextLayout& Layout();
  std::unique_ptr<TextLayout> layout;
};

// The numbers lie outside the range in which names are found by themselves.
template <>
const std::vector<std::pair<int, std::string_view>>& EnumMembers<Text::Align>();
