#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/ShapedLine.h"

class Text;

// Arabic in a game that writes from left to right. A text is first joined and turned around so that it
// reads right when drawn from the left; where it then wraps, it is laid out anew from the right.
namespace Utilities {

bool IsCharAnArabic(char32_t character);
bool IsArabicString(std::string_view text);
bool IsCurrentLanguageArabic();

// A name, joined and in the order of drawing, with western digits. Other texts stay as they are.
std::string TryFixArabicText(std::string_view text);
// The same while it is typed.
ShapedLine ShapeTyped(std::string_view text);
// The same for translations, which may hold tags: they keep their order.
std::string GetTranslationTextAfterArabicCheck(std::string_view text);
// Puts prepared texts, names, numbers and marks, as ": ", into one line: from the right in an Arabic game.
//   InReadingOrder({translate("level", "Level"), " ", "27"})
std::string InReadingOrder(std::vector<std::string> pieces);
// "Total: 3/4"
std::string WithValue(const std::string& label, const std::string& value);
std::string ParseArabicToNumber(std::string_view text);

// --- Tags, "<" to ">"
bool IsContainHtmlTag(std::string_view text);
std::vector<std::string> GetHtmlTags(std::string_view text);
std::string ReplaceHtmlTags(std::string_view text, const std::vector<std::string>& tags);
std::string Reverse(std::string_view text);

// To be called when a text was set that may be Arabic and may wrap. Other texts are aligned to the
// side that is asked for.
void CheckArabicMultiline(Text* text, bool isRightAlignment = false);

}  // namespace Utilities
