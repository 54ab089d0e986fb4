/*
 * Turns a pair of bounds into text and back. Parse goes from one opening bracket to the next and
 * lets Take bite off the number before the comma, then the one before the closing bracket. The
 * first bracket where both succeed wins; if none does, it throws.
 */
#include "foundation/kit/FloatRange.h"

#include <charconv>
#include <stdexcept>

#include "engine/Fields.h"

namespace {

// Takes an unsigned decimal and the letter behind it off the start of a text.
bool Take(std::string_view& text, float& number, char behind) {
  const std::string_view digits = text.substr(0, text.find_first_not_of("0123456789."));
  // A trailing dot is refused here, since from_chars would accept "1." as 1.
  if (digits.empty() || digits.back() == '.' || digits.size() == text.size() || text[digits.size()] != behind)
    return false;
  const char* const end = digits.data() + digits.size();
  text.remove_prefix(digits.size() + 1);
  // The filter above lets "1.2.3" through, but reading stops at the second dot, short of the end,
  // so it is refused.
  const auto read = std::from_chars(digits.data(), end, number);
  return read.ec == std::errc() && read.ptr == end;
}

}  // namespace

FloatRange FloatRange::Parse(std::string_view text) {
  FloatRange range;
  for (std::size_t open = text.find('('); open != std::string_view::npos; open = text.find('(', open + 1)) {
    std::string_view rest = text.substr(open + 1);
    if (Take(rest, range.min, ',') && Take(rest, range.max, ')')) return range;
  }
  throw std::invalid_argument("Can't to parse \"" + std::string(text) +
                              "\" to FloatRange format. It must have next format: (float,float)");
}

std::string FloatRange::ToString() const { return "(" + types::WriteNumber(min) + "," + types::WriteNumber(max) + ")"; }

void FloatRange::Describe(Fields& f) { f("min", min)("max", max); }
