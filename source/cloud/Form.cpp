/*
 * Checks and trims what players write, before other games read it. Fit finds the kind of a field
 * in the lists of names and gives back the value, a trimmed one, or none for a wrong kind. Texts
 * go through Cut, and those of one line through Line as well, which cuts first and then works
 * letter by letter.
 */
#include "cloud/Form.h"

#include <algorithm>
#include <array>
#include <nlohmann/json.hpp>
#include <span>
#include <string_view>
#include <utility>

#include "cloud/Limits.h"

namespace {

// The blanks around both keep "a" from being found in "ab". A field with a blank in it is turned
// away first, since "a b" would match two neighbours in the list.
bool IsListed(const std::string& names, const std::string& field) {
  return field.find(' ') == field.npos && (" " + names + " ").find(" " + field + " ") != std::string::npos;
}

// Unsigned values are compared as such, or one above INT64_MAX would turn negative and pass. They
// aren't held against `least`, so that must not be above 0.
bool IsNumber(const nlohmann::json& value, std::int64_t least, std::int64_t most) {
  if (value.is_number_unsigned()) return value.get<std::uint64_t>() <= static_cast<std::uint64_t>(most);
  return value.is_number_integer() && value >= least && value <= most;
}

// As JSON has it: some take more than themselves.
std::size_t BytesOf(char letter) {
  // Where char is signed, the bytes of letters beyond ASCII are negative; without the first test
  // they would count as control signs.
  if (letter >= 0 && letter < ' ') return 6;
  return letter == '"' || letter == '\\' ? 2 : 1;
}

// Letters from one to the other: as UTF-8 they are in the same order.
using Letters = std::pair<std::string_view, std::string_view>;
constexpr std::array breaks{Letters{"", "\x1F"}, Letters{"\x7F", "\u009F"}, Letters{"\u2028", "\u2029"}};
// Joiners are none of them: Persian needs them, and emoji.
constexpr std::array turns{Letters{"\u061C", "\u061C"}, Letters{"\u200E", "\u200F"}, Letters{"\u202A", "\u202E"},
                           Letters{"\u2066", "\u2069"}};

bool IsAmong(std::string_view letter, std::span<const Letters> all) {
  return std::ranges::any_of(all, [&](const Letters& some) { return some.first <= letter && letter <= some.second; });
}

std::optional<nlohmann::json> FitList(const nlohmann::json& list) {
  nlohmann::json texts = nlohmann::json::array();
  if (!list.is_array()) return {};
  for (const nlohmann::json& text : list) {
    if (!text.is_string()) return {};
    // Texts beyond the limit are dropped but still looked at: a single entry of another kind
    // refuses the whole list.
    if (texts.size() < Limits::list) texts.push_back(Form::Cut(text));
  }
  return texts;
}

}  // namespace

std::string Form::All() const {
  std::string all;
  for (const char* names : {numbers, large, times, names, texts, lists, flags})
    if (*names) all += (all.empty() ? "" : " ") + std::string(names);
  return all;
}

std::optional<nlohmann::json> Form::Fit(const std::string& field, const nlohmann::json& value, std::int64_t now) const {
  // Null removes a field, so it fits every kind, but only for names that are listed.
  if (value.is_null()) return IsListed(All(), field) ? std::optional(value) : std::nullopt;
  const auto ifRight = [&value](bool isRight) { return isRight ? std::optional(value) : std::nullopt; };
  if (IsListed(numbers, field)) return ifRight(IsNumber(value, INT32_MIN, INT32_MAX));
  if (IsListed(large, field)) return ifRight(IsNumber(value, INT64_MIN, INT64_MAX));
  if (IsListed(flags, field)) return ifRight(value.is_boolean());
  if (IsListed(lists, field)) return FitList(value);
  // With now at 1000, a time of 5000 becomes 1000. A negative one falls through to none.
  if (IsListed(times, field) && IsNumber(value, 0, INT64_MAX)) return std::min(value.get<std::int64_t>(), now);
  if (IsListed(names, field) && value.is_string()) return Name(value);
  if (IsListed(texts, field) && value.is_string()) return Line(value);
  return {};
}

std::string Form::Cut(const std::string& text, std::size_t most) {
  std::size_t end = 0;
  for (std::size_t bytes = 0; end < text.size(); ++end)
    if ((bytes += BytesOf(text[end])) > most) break;
  // `end` is the first byte that no longer fits. If it's inside a letter, the loop below goes back
  // to that letter's start: with 5 bytes for a"bé the quote counts two, the second byte of é is
  // too much, and a"b remains.
  if (end == text.size()) return text;
  while (end > 0 && (text[end] & 0xC0) == 0x80) --end;
  return text.substr(0, end);
}

std::string Form::Line(const std::string& text, std::size_t most) {
  std::string line;
  const std::string letters = Cut(text, most);
  for (std::size_t at = 0, end = 0; at < letters.size(); at = end) {
    for (end = at + 1; end < letters.size() && (letters[end] & 0xC0) == 0x80; ++end) continue;
    const std::string_view letter(&letters[at], end - at);
    // Signs that turn the text vanish, while breaks leave a blank, so that the words around them
    // stay apart.
    if (!IsAmong(letter, turns)) line += IsAmong(letter, breaks) ? " " : letter;
  }
  return line;
}

std::string Form::Text(const nlohmann::json& node, const char* key, std::size_t most) {
  const auto found = node.is_object() ? node.find(key) : node.end();
  if (found == node.end() || found->is_structured() || found->is_null()) return {};
  return found->is_string() ? Cut(*found, most) : found->dump();
}

std::int64_t Form::Number(const nlohmann::json& node, const char* key) {
  const auto found = node.is_object() ? node.find(key) : node.end();
  return found != node.end() && IsNumber(*found, INT64_MIN, INT64_MAX) ? found->get<std::int64_t>() : 0;
}
