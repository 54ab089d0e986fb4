#include "engine/Text.h"

#include <algorithm>

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/TextLayout.h"

static const Registered<Text> registered;

template <>
const std::vector<std::pair<int, std::string_view>>& EnumMembers<Text::Align>() {
  using enum Text::Align;
  static const std::vector<std::pair<int, std::string_view>> members = {
      {257, "TopLeft"}, {258, "Top"}, {260, "TopRight"}, {513, "Left"}, {514, "Center"}, {516, "Right"},
      {1025, "BottomLeft"}, {1026, "Bottom"}, {1028, "BottomRight"}};
  return members;
}

Text::Text() = default;
Text::~Text() = default;

void Text::Describe(Fields& f) {
  Graphic::Describe(f);
  f("text", text)("font", font)("fontSize", fontSize)("smallest", smallest)("align", align)("wrap", wrap);
  f("lineSpacing", lineSpacing)("outline", outline)("outlineColor", outlineColor)("depth", depth);
  f("raw", raw)("rightToLeft", rightToLeft);
}

void Text::Draw(Painter&) {}

Vector2 Text::PreferredSize() {
  return {static_cast<float>(text.size()) * fontSize * 0.5f, fontSize * 1.2f * static_cast<float>(LineCount())};
}

int Text::LineCount() { return 1 + static_cast<int>(std::count(text.begin(), text.end(), '\n')); }

void Text::SetFallbackFonts(const std::vector<std::string>&) {}
