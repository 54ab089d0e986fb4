#include "engine/TextLayout.h"

#include <algorithm>
#include <limits>
#include <string_view>
#include <utility>

#include "engine/Font.h"
#include "engine/Sprite.h"

namespace {

constexpr float pictureHeight = 1.25f;  // of pictures in a line, as a share of the font's size
constexpr float pictureMiddle = 0.35f;  // half as high as capital letters

bool IsBlank(const RichText::Character& character) { return character.code == ' ' || character.code == '\n'; }

bool IsDigit(const RichText::Character& character) { return character.code >= '0' && character.code <= '9'; }

// Japanese and Chinese are written without blanks: a line may end between any two characters, but none
// begins with a mark or a small letter, and none ends with an opening bracket or a polite beginning, as in "お茶".
bool MayBreakBetween(char32_t left, char32_t right) {
  constexpr std::u32string_view neverFirst =
      U"、。，．・：；？！ー々…‥」』）〕】〉》”’ぁぃぅぇぉっゃゅょゎァィゥェォッャュョヮ,.!?:;)%";
  constexpr std::u32string_view neverLast = U"「『（〔【〈《“‘(";
  const auto isWide = [](char32_t c) { return (c >= 0x3000 && c < 0xA000) || (c >= 0xFF00 && c < 0xFFF0); };
  const bool isPolite = (left == U'お' || left == U'ご') && right >= 0x4E00;
  return (isWide(left) || isWide(right)) && !isPolite && neverFirst.find(right) == neverFirst.npos &&
         neverLast.find(left) == neverLast.npos;
}

bool IsHiragana(char32_t c) { return c >= 0x3041 && c <= 0x309F; }

// A Japanese word with its endings, as "部屋に", runs on to where the next one begins: with a sign that isn't hiragana.
// Polite beginnings, as in "お茶", those of counted months and small letters belong to what follows.
bool EndsPhrase(char32_t left, char32_t right) {
  constexpr std::u32string_view marks = U"、。，．：；？！…!?", closing = U"」』）", leadsOn = U"おごかっ";
  if (marks.find(left) != marks.npos || left == U'を') return true;
  if (IsHiragana(right)) return false;
  return closing.find(left) != closing.npos || (IsHiragana(left) && leadsOn.find(left) == leadsOn.npos);
}

// Within words, as "受け取る", hiragana stand between other signs, too. With these phrases seldom end.
bool EndsPhraseSurely(char32_t left, char32_t right) {
  constexpr std::u32string_view seldomEnds = U"いえきくけしじせつびみむめりるれ";
  return EndsPhrase(left, right) && seldomEnds.find(left) == seldomEnds.npos;
}

auto Inputs(const Text& text, const Box& box, const int& fallbacks) {
  return std::tie(text.text, text.font, text.fontSize, text.smallest, text.align, text.wrap, text.lineSpacing, text.raw,
                  text.rightToLeft, box, fallbacks);
}

// 0 left or bottom, 0.5 middle, 1 right or top.
Vector2 AlignShare(Text::Align align) {
  const int number = static_cast<int>(align);
  return {number & 1 ? 0.f : number & 4 ? 1.f : 0.5f, number & 256 ? 1.f : number & 1024 ? 0.f : 0.5f};
}

}  // namespace

TextLayout::TextLayout(const Text& text, const Box& box)
    : key(Inputs(text, box, Font::FallbackChanges())),
      text(text),
      box(box),
      font(Font::Find(text.font)),
      characters(RichText::Parse(text.text, text.raw)),
      fontSize(text.fontSize) {
  if (!font) return;
  Measure();
  Shrink();
  KeepPhrases();
  Balance();
  Place();
}

bool TextLayout::IsFor(const Text& other, const Box& otherBox) const {
  return key == Inputs(other, otherBox, Font::FallbackChanges());
}

// Numbers are as heavy as the letters beside them: where these come from a language's own font, so do its digits.
const Font& TextLayout::FontOfDigits() const {
  for (const RichText::Character& character : characters)
    if (const Font* other = character.sprite ? nullptr : font->Of(character.code); other && other->IsDownloaded())
      return *other;
  return *font;
}

void TextLayout::Measure() {
  const Font& digits = FontOfDigits();
  for (std::size_t i = 0; i < characters.size(); ++i) {
    const RichText::Character& character = characters[i];
    glyphs.push_back(character.sprite || character.code == '\n' ? nullptr
                     : IsDigit(character)                       ? digits.Find(character.code)
                                                                : font->Find(character.code));
    float advance = glyphs[i] ? glyphs[i]->advance : 0;
    if (character.sprite)
      advance = pictureHeight * character.sprite->size.x / character.sprite->size.y;
    else if (i + 1 < characters.size() && !text.rightToLeft)
      advance += font->Kerning(character.code, characters[i + 1].code);
    advances.push_back(advance * character.scale);
  }
}

// The largest size at which all fits, down to the smallest allowed. Without a size there is nothing to fit.
void TextLayout::Shrink() {
  if (Fits(fontSize) || text.smallest >= 1 || box.Size() == Vector2()) return;
  float low = text.fontSize * text.smallest, high = text.fontSize;
  for (int i = 0; i < 6; ++i) {
    const float middle = (low + high) / 2;
    (Fits(middle) ? low : high) = middle;
  }
  fontSize = low;
  Fits(fontSize);
}

bool TextLayout::Fits(float atSize) {
  // What was given just the width that it wants doesn't break anew.
  constexpr float rounding = 0.001f;
  const Vector2 room = box.Size() / atSize + Vector2{rounding, rounding};
  Break(text.wrap && room.x > 0 ? room.x : std::numeric_limits<float>::infinity());
  float height = 0;
  for (const Line& line : lines) {
    height += line.scale * LineHeight();
    if (line.splitsWord || line.width > room.x) return false;
  }
  return height <= room.y;
}

void TextLayout::Break(float widest) {
  lines.clear();
  for (std::size_t begin = 0; begin <= characters.size();) begin = BreakParagraph(begin, widest) + 1;
}

// Returns where the paragraph ends.
std::size_t TextLayout::BreakParagraph(std::size_t begin, float widest) {
  std::size_t wordBegin = begin, phraseBegin = begin, i = begin;
  float width = 0;
  for (; i < characters.size() && characters[i].code != '\n'; ++i) {
    width += advances[i];
    if (IsBlank(characters[i])) {
      wordBegin = phraseBegin = i + 1;
      continue;
    }
    if (i > begin && MayBreakBetween(characters[i - 1].code, characters[i].code)) {
      wordBegin = i;
      if (!endsPhrase || endsPhrase(characters[i - 1].code, characters[i].code)) phraseBegin = i;
    }
    if (width <= widest || i == begin) continue;
    const std::size_t next = phraseBegin > begin ? phraseBegin : wordBegin > begin ? wordBegin : i;
    AddLine(begin, next, splitsPhrases ? wordBegin == begin : phraseBegin == begin);
    begin = phraseBegin = next;
    wordBegin = std::max(wordBegin, next);
    width = 0;
    for (std::size_t moved = next; moved <= i; ++moved) width += advances[moved];
  }
  AddLine(begin, i, false);
  return i;
}

bool TextLayout::IsTorn() const { return std::ranges::any_of(lines, &Line::splitsWord); }

// Japanese lines end with a phrase instead of anywhere in a word, if a slightly smaller size makes room for that. At
// worst only phrases that are longer than a line are split.
void TextLayout::KeepPhrases() {
  if (!text.wrap || lines.size() < 2) return;
  const std::vector<Line> before = lines;
  const float least = std::max(text.fontSize * text.smallest, fontSize * 0.85f);
  for (const int care : {3, 2, 1}) {
    endsPhrase = care == 3 ? &EndsPhraseSurely : &EndsPhrase;
    splitsPhrases = care == 1;
    for (float size = fontSize; size >= least; size *= 0.97f)
      if (Fits(size)) {
        fontSize = size;
        return;
      }
    Fits(fontSize);
    const bool grows = box.Size().y == 0;  // with its text
    if (!IsTorn() && (grows || lines.size() <= before.size())) return;
  }
  endsPhrase = nullptr;
  lines = before;
}

// The centred lines of a paragraph are about equally long: no last word stands alone.
void TextLayout::Balance() {
  const bool isCentred = AlignShare(text.align).x == 0.5f;
  if (!isCentred || !text.wrap || lines.size() < 2 || IsTorn()) return;
  const float widest = std::ranges::max(lines, {}, &Line::width).width + 0.001f;
  std::vector<Line> balanced;
  for (std::size_t begin = 0, end = 0; begin <= characters.size(); begin = end + 1) {
    const auto breakAt = [&](float width) {
      lines.clear();
      end = BreakParagraph(begin, width);
      return lines.size();
    };
    const std::size_t count = breakAt(widest);
    float high = widest, low = high / 2;
    for (int i = 0; i < 6 && count > 1; ++i) {
      const float middle = (low + high) / 2;
      (breakAt(middle) > count || IsTorn() ? low : high) = middle;
    }
    breakAt(high);
    balanced.insert(balanced.end(), lines.begin(), lines.end());
  }
  lines = std::move(balanced);
}

void TextLayout::AddLine(std::size_t begin, std::size_t end, bool splitsWord) {
  while (end > begin && IsBlank(characters[end - 1])) --end;
  Line line{begin, end, 0, 0, splitsWord};
  for (std::size_t i = begin; i < end; ++i) {
    line.width += advances[i];
    line.scale = std::max(line.scale, characters[i].scale);
  }
  if (begin == end) line.scale = 1;
  lines.push_back(line);
}

float TextLayout::LineHeight() const { return (font->Ascent() + font->Descent()) * text.lineSpacing; }

void TextLayout::Place() {
  for (const Line& line : lines)
    size = {std::max(size.x, line.width * fontSize), size.y + line.scale * LineHeight() * fontSize};
  const Vector2 align = AlignShare(text.align), room = box.Size();
  float top = box.min.y + size.y + (room.y - size.y) * align.y;
  for (const Line& line : lines) {
    const float height = line.scale * LineHeight() * fontSize;
    // The space between lines goes half above and half below the characters.
    const float extra = height - line.scale * (font->Ascent() + font->Descent()) * fontSize;
    const float left = box.min.x + (room.x - line.width * fontSize) * align.x;
    if (&line == &lines.front()) firstLeft = left;
    PlaceLine(line, {left, top - extra / 2 - font->Ascent() * line.scale * fontSize});
    top -= height;
  }
}

std::vector<float> TextLayout::Edges() const {
  std::vector<float> edges{firstLeft};
  for (const float advance : advances) edges.push_back(edges.back() + advance * fontSize);
  return edges;
}

void TextLayout::PlaceLine(const Line& line, Vector2 pen) {
  if (text.rightToLeft) pen.x += line.width * fontSize;
  for (std::size_t i = line.begin; i < line.end; ++i) {
    const RichText::Character& character = characters[i];
    const float scale = character.scale * fontSize, advance = advances[i] * fontSize;
    if (text.rightToLeft) pen.x -= advance;
    if (character.sprite) {
      const Vector2 middle = pen + Vector2{advance / 2, pictureMiddle * scale};
      letters.push_back({nullptr, character.sprite, Box::Around(middle, {advance, pictureHeight * scale}), false, {}});
    } else if (glyphs[i] && glyphs[i]->box != Box()) {
      const Box& shape = glyphs[i]->box;
      Vector2 at = pen;
      // Accents of their own take no room: they stand over the middle of their letter.
      const std::size_t letter = text.rightToLeft ? i + 1 : i - 1;
      if (glyphs[i]->advance == 0 && letter >= line.begin && letter < line.end)
        at.x -= advances[letter] * fontSize / 2 + shape.Center().x * scale;
      letters.push_back(
          {glyphs[i], nullptr, {at + shape.min * scale, at + shape.max * scale}, character.bold, character.color});
    }
    if (!text.rightToLeft) pen.x += advance;
  }
}
