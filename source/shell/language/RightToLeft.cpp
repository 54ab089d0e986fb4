/*
 * Prepares Arabic for a renderer that draws from left to right. Shape does the central work with
 * FriBidi on one decoded line: it finds the levels, joins letters and puts the characters in
 * drawing order. Names, typed text and translations reach it by different ways and have their
 * digits exchanged afterwards. CheckArabicMultiline comes last, once such a text is set: if it
 * wraps, ToReadingOrder undoes the turning for a layout from the right. Shaping a text twice would
 * turn it again.
 */
#include "shell/language/RightToLeft.h"

#include <fribidi.h>

#include <algorithm>
#include <numeric>
#include <optional>

#include "engine/Preferences.h"
#include "engine/RichText.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "foundation/DataTexts.h"
#include "shell/Constants.h"

namespace {

std::u32string Decode(std::string_view text) {
  std::u32string characters;
  for (const RichText::Character& character : RichText::Parse(text, true)) characters += character.code;
  return characters;
}

std::string Encode(const std::u32string& characters) {
  // UTF-8 takes at most 4 bytes a character, and FriBidi ends its output with a zero byte, hence
  // the 1. The resize then cuts the text to the length written.
  std::string text(characters.size() * 4 + 1, '\0');
  text.resize(static_cast<std::size_t>(
      fribidi_unicode_to_charset(FRIBIDI_CHAR_SET_UTF8, reinterpret_cast<const FriBidiChar*>(characters.data()),
                                 static_cast<FriBidiStrIndex>(characters.size()), text.data())));
  return text;
}

struct Shaped {
  std::u32string line;                // in the order in which it is drawn
  std::vector<FriBidiStrIndex> from;  // where each character stood before
  std::vector<FriBidiLevel> levels;   // of the characters before; odd ones run to the left
};

// Within a word these two letters are written as one. Alone they keep their own forms, as the game's
// font has no other.
void JoinLamAlef(Shaped& shaped) {
  // In drawing order the alef stands left of the lam, so the pair is sought as alef, then lam.
  constexpr char32_t lam = 0xFEE0;
  constexpr std::pair<char32_t, char32_t> forms[] = {
      {0xFE82, 0xFEF6}, {0xFE84, 0xFEF8}, {0xFE88, 0xFEFA}, {0xFE8E, 0xFEFC}};
  for (const auto& [alef, both] : forms)
    for (std::size_t at; (at = shaped.line.find({alef, lam})) != std::u32string::npos;) {
      shaped.line.replace(at, 2, 1, both);
      // The alef's entry goes and the lam's stays: positions 3, 2 become 2. So from still fits
      // line, while levels keeps the length of the input.
      shaped.from.erase(shaped.from.begin() + static_cast<std::ptrdiff_t>(at));
    }
}

// One line, joined. Brackets are mirrored.
Shaped Shape(std::u32string line, bool beginsRight) {
  const auto length = static_cast<FriBidiStrIndex>(line.size());
  Shaped shaped{std::move(line), std::vector<FriBidiStrIndex>(length), std::vector<FriBidiLevel>(length)};
  std::iota(shaped.from.begin(), shaped.from.end(), 0);
  auto* characters = reinterpret_cast<FriBidiChar*>(shaped.line.data());
  std::vector<FriBidiCharType> types(length);
  std::vector<FriBidiBracketType> brackets(length);
  std::vector<FriBidiJoiningType> joining(length);
  fribidi_get_bidi_types(characters, length, types.data());
  fribidi_get_bracket_types(characters, length, types.data(), brackets.data());
  FriBidiParType direction = beginsRight ? FRIBIDI_PAR_RTL : FRIBIDI_PAR_LTR;
  FriBidiLevel* levels = shaped.levels.data();
  // On failure the line goes back in the order it came in, with from still counting 0, 1, 2.
  if (!fribidi_get_par_embedding_levels_ex(types.data(), brackets.data(), length, &direction, levels)) return shaped;
  // Joining and shaping look at neighbours in reading order, and at levels by the same index, so
  // both must come before the line is reordered.
  fribidi_get_joining_types(characters, length, joining.data());
  fribidi_join_arabic(types.data(), length, levels, joining.data());
  fribidi_shape(FRIBIDI_FLAG_SHAPE_MIRRORING | FRIBIDI_FLAG_SHAPE_ARAB_PRES, levels, length, joining.data(),
                characters);
  if (fribidi_reorder_line(FRIBIDI_FLAGS_DEFAULT, types.data(), length, 0, direction, levels, characters,
                           shaped.from.data()))
    JoinLamAlef(shaped);
  return shaped;
}

std::string JoinLines(const std::vector<std::string>& lines) {
  std::string text;
  for (const std::string& line : lines) text += (&line == &lines.front() ? "" : "\n") + line;
  return text;
}

std::string ShapeLines(std::string_view text, bool beginsRight) {
  std::vector<std::string> lines = Utilities::Split(text, "\n");
  for (std::string& line : lines)
    if (!line.empty()) line = Encode(Shape(Decode(line), beginsRight).line);
  // Digits change only now: FriBidi classes Arabic and European digits differently, so an earlier
  // exchange could alter the order.
  return Utilities::ParseArabicToNumber(JoinLines(lines));
}

// Turns a text around once more, so that it can be laid out from the right. Tags keep their spelling,
// and each opening tag comes before its closing one again. None when the tags don't pair up.
std::optional<std::string> ToReadingOrder(const std::string& text) {
  // Each tag is reversed beforehand, so that reversing the whole text makes it readable again.
  // Opening and closing tags have then changed places.
  std::vector<std::string> reversedTags;
  for (const std::string& tag : Utilities::GetHtmlTags(text)) reversedTags.push_back(Utilities::Reverse(tag));
  const std::string turned = Utilities::Reverse(Utilities::ReplaceHtmlTags(text, reversedTags));

  struct Entry {
    std::string tag;
    bool canPair;
  };
  std::vector<Entry> entries;
  std::vector<std::string> tags = Utilities::GetHtmlTags(turned);
  std::reverse(tags.begin(), tags.end());
  // The tags run here in the order of the given text, say b, /b. Pairing makes the entries /b, b,
  // and reading them backwards gives b, /b for the turned text.
  for (const std::string& tag : tags) {
    if (tag[1] != '/') {
      entries.push_back({tag, tag[1] != 's'});
      continue;
    }
    // The closing bracket is left out, so that an opening tag with a value, as color=red, matches
    // too. The search from the back takes the innermost one still free.
    const std::string opening = "<" + tag.substr(2, tag.size() - 3);
    const auto found = std::find_if(entries.rbegin(), entries.rend(), [&](const Entry& entry) {
      return entry.canPair && entry.tag.starts_with(opening);
    });
    if (found == entries.rend()) return std::nullopt;
    // The two tags trade places and can't be claimed again. found is written before push_back,
    // which may move the entries and leave it dangling.
    Entry pair{found->tag, false};
    *found = {tag, false};
    entries.push_back(std::move(pair));
  }
  std::vector<std::string> paired;
  for (auto entry = entries.rbegin(); entry != entries.rend(); ++entry) paired.push_back(entry->tag);
  return Utilities::ReplaceHtmlTags(turned, paired);
}

// In a game of another language an Arabic name doesn't turn the words around it.
bool RunsFromRight(std::string_view text) {
  if (!Utilities::IsArabicString(text)) return false;
  return Utilities::IsCurrentLanguageArabic() ||
         std::ranges::none_of(RichText::Parse(text, false), [](const RichText::Character& character) {
           // Digits aren't of this class, so an Arabic name with 27 behind it still runs from the
           // right.
           return fribidi_get_bidi_type(character.code) == FRIBIDI_TYPE_LTR;
         });
}

void ChangeAlignment(Text& text, bool isRight) {
  using enum Text::Align;
  // Only these change sides; any other alignment stays. With isRight, TopLeft becomes TopRight,
  // and TopRight is left alone.
  constexpr std::pair<Text::Align, Text::Align> twins[] = {
      {TopLeft, TopRight}, {Left, Right}, {BottomLeft, BottomRight}};
  for (const auto& [left, right] : twins)
    if (text.align == (isRight ? left : right)) {
      text.align = isRight ? right : left;
      return;
    }
}

}  // namespace

namespace Utilities {

bool IsCharAnArabic(char32_t c) {
  // The last two ranges hold the joined forms that Shape writes, so a shaped text still counts as
  // Arabic. CheckArabicMultiline depends on that.
  return (c >= 0x0600 && c <= 0x06FF) || (c >= 0xFB50 && c <= 0xFDFF) || (c >= 0xFE70 && c <= 0xFEFF);
}

bool IsArabicString(std::string_view text) {
  // Most texts have plain letters only.
  if (std::ranges::all_of(text, [](char letter) { return static_cast<signed char>(letter) >= 0; })) return false;
  const std::u32string characters = Decode(text);
  return std::any_of(characters.begin(), characters.end(), IsCharAnArabic);
}

bool IsCurrentLanguageArabic() { return Preferences::GetText(Constants::PP_LANGUAGE, "EN") == "AR"; }

// One character replaces one, as 0x0663 becomes 3, so the positions that ShapeTyped hands out
// still fit the text.
std::string ParseArabicToNumber(std::string_view text) {
  std::u32string characters = Decode(text);
  for (char32_t& c : characters)
    if (c >= 0x0660 && c <= 0x0669) c = U'0' + (c - 0x0660);
  return Encode(characters);
}

std::string TryFixArabicText(std::string_view text) {
  return IsArabicString(text) ? ShapeLines(text, IsCurrentLanguageArabic()) : std::string(text);
}

ShapedLine ShapeTyped(std::string_view text) {
  const Shaped shaped = Shape(Decode(text), IsCurrentLanguageArabic() && IsArabicString(text));
  ShapedLine line{ParseArabicToNumber(Encode(shaped.line)), {shaped.from.begin(), shaped.from.end()}, {}};
  // Counted by typed characters, not drawn ones, so runsLeft is longer than from when a lam and an
  // alef were joined.
  for (const FriBidiLevel level : shaped.levels) line.runsLeft.push_back(level % 2 == 1);
  return line;
}

std::string InReadingOrder(std::vector<std::string> pieces) {
  if (IsCurrentLanguageArabic()) {
    std::reverse(pieces.begin(), pieces.end());
    // Prepared pieces are already in drawing order, so only pieces made of marks are turned:
    // "Total", ": ", "3/4" becomes "3/4", " :", "Total".
    for (std::string& piece : pieces)
      if (piece.find_first_not_of(" :+-.,") == piece.npos) std::reverse(piece.begin(), piece.end());
  }
  std::string text;
  for (const std::string& piece : pieces) text += piece;
  return text;
}

std::string WithValue(const std::string& label, const std::string& value) {
  return InReadingOrder({label, ": ", value});
}

// A tag that stands beside a number would be torn apart: one character without a direction takes its place meanwhile.
std::string GetTranslationTextAfterArabicCheck(std::string_view text) {
  if (!IsArabicString(text)) return std::string(text);
  const std::string stand = "\uFFFC";
  const std::vector<std::string> tags = GetHtmlTags(text);
  std::string shaped = ShapeLines(ReplaceHtmlTags(text, std::vector(tags.size(), stand)), true);
  std::size_t from = 0;
  // Tags return in their first order, leftmost place first, so an opening tag still comes before
  // its closing one although the words have changed sides.
  for (const std::string& tag : tags) {
    const std::size_t place = shaped.find(stand, from);
    shaped.replace(place, stand.size(), tag);
    from = place + tag.size();
  }
  return shaped;
}

// --- Tags

std::vector<std::string> GetHtmlTags(std::string_view text) {
  std::vector<std::string> tags;
  for (std::size_t begin = text.find('<'); begin != std::string_view::npos;) {
    const std::size_t end = text.find('>', begin);
    if (end == std::string_view::npos) break;
    if (end - begin > 1) tags.emplace_back(text.substr(begin, end - begin + 1));
    begin = text.find('<', end);
  }
  return tags;
}

bool IsContainHtmlTag(std::string_view text) { return !GetHtmlTags(text).empty(); }

// Tags are exchanged by position. With fewer new tags than old the rest stays as it is, and
// surplus new ones are ignored.
std::string ReplaceHtmlTags(std::string_view text, const std::vector<std::string>& tags) {
  std::string replaced;
  std::size_t from = 0;
  std::vector<std::string> old = GetHtmlTags(text);
  for (std::size_t i = 0; i < old.size() && i < tags.size(); ++i) {
    const std::size_t place = text.find(old[i], from);
    replaced += std::string(text.substr(from, place - from)) + tags[i];
    from = place + old[i].size();
  }
  return replaced + std::string(text.substr(from));
}

// Goes by characters, as reversing bytes would break those that UTF-8 spreads over several.
std::string Reverse(std::string_view text) {
  std::u32string characters = Decode(text);
  std::reverse(characters.begin(), characters.end());
  return Encode(characters);
}

// --- Texts on the screen

void CheckArabicMultiline(Text* text, bool isRightAlignment) {
  if (!text || text->text.empty()) return;
  text->rightToLeft = false;
  const bool isArabic = RunsFromRight(text->text);
  if (isArabic) {
    std::vector<std::string> lines = Split(text->text, "\n");
    // ToReadingOrder reverses the whole text, so the lines are reversed beforehand: A, B becomes
    // B, A here and A, B there.
    std::reverse(lines.begin(), lines.end());
    text->SetText(JoinLines(lines));
    // Asked after SetText, as wrapping depends on what is set. A text on one line stays in drawing
    // order.
    if (text->LineCount() > 1)
      if (const auto readable = ToReadingOrder(text->text)) {
        text->rightToLeft = true;
        text->SetText(*readable);
      }
  }
  ChangeAlignment(*text, isArabic || isRightAlignment);
}

}  // namespace Utilities
