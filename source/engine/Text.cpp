#include "engine/Text.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Painter.h"
#include "engine/TextLayout.h"

template struct Registered<Text>;

static constexpr float boldness = 0.02f;  // how much <b> thickens, as a share of the size

template <>
const std::vector<std::pair<int, std::string_view>>& EnumMembers<Text::Align>() {
  static const std::vector<std::pair<int, std::string_view>> members = {
      {257, "TopLeft"}, {258, "Top"},         {260, "TopRight"}, {513, "Left"},        {514, "Center"},
      {516, "Right"},   {1025, "BottomLeft"}, {1026, "Bottom"},  {1028, "BottomRight"}};
  return members;
}

// A tap on a word is meant for what lies below.
Text::Text() { takesTouches = false; }
Text::~Text() = default;

void Text::Describe(Fields& f) {
  Graphic::Describe(f);
  f("text", text)("font", font)("fontSize", fontSize)("smallest", smallest)("align", align)("wrap", wrap);
  f("lineSpacing", lineSpacing)("outline", outline)("outlineColor", outlineColor)("depth", depth);
  f("raw", raw)("rightToLeft", rightToLeft);
}

const TextLayout& Text::Layout() {
  const Box box = Bounds();
  if (!layout || !layout->IsFor(*this, box)) layout = std::make_unique<TextLayout>(*this, box);
  return *layout;
}

void Text::Draw(Painter& painter) {
  const TextLayout& shown = Layout();
  // Faded letters would let their outline through: it fades faster.
  const Color below = outlineColor.WithAlpha(outlineColor.a * color.a * color.a);
  // All outlines lie below all characters, else each would cover a piece of its neighbour.
  const auto drawAll = [&](float lower, float grow, bool isOutline) {
    for (const TextLayout::Letter& letter : shown.Letters()) {
      const Box box{letter.box.min - Vector2{0, lower}, letter.box.max - Vector2{0, lower}};
      if (letter.glyph) {
        const Color own = letter.color ? letter.color->WithAlpha(letter.color->a * color.a) : color;
        painter.Draw(*letter.glyph, box, isOutline ? below : own, grow + (letter.bold ? boldness : 0));
      } else if (!isOutline) {
        painter.Draw(*letter.sprite, box, Color{1, 1, 1, color.a});
      }
    }
  };
  if (depth != 0) drawAll(depth, outline, true);
  if (outline > 0) drawAll(0, outline, true);
  drawAll(0, 0, false);
}

Vector2 Text::PreferredSize() { return Layout().Size(); }
int Text::LineCount() { return Layout().LineCount(); }
std::vector<float> Text::Edges() { return Layout().Edges(); }
