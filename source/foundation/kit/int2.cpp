/*
 * Reads a cell from text and writes one. Parse tries each opening bracket until ReadCell accepts
 * what follows, so "f(x) (3,-1)" gives column 3 and row -1. What ToString writes can be read back.
 */
#include "foundation/kit/int2.h"

#include <charconv>
#include <stdexcept>

#include "engine/Fields.h"

namespace {

// Reads "3,-1)" at the start of a text.
bool ReadCell(std::string_view text, int2& cell) {
  const char* const end = text.data() + text.size();
  const auto x = std::from_chars(text.data(), end, cell.x);
  if (x.ec != std::errc() || x.ptr == end || *x.ptr != ',') return false;
  // from_chars doesn't skip blanks by itself, so those before the row are passed over here.
  const char* start = x.ptr + 1;
  while (start != end && std::string_view(" \t\r\n\f\v").find(*start) != std::string_view::npos) ++start;
  const auto y = std::from_chars(start, end, cell.y);
  return y.ec == std::errc() && y.ptr != end && *y.ptr == ')';
}

}  // namespace

int2 int2::Parse(std::string_view text) {
  // A failed try may leave a column behind; a successful one overwrites both numbers.
  int2 cell;
  for (std::size_t open = text.find('('); open != std::string_view::npos; open = text.find('(', open + 1))
    if (ReadCell(text.substr(open + 1), cell)) return cell;
  throw std::invalid_argument("Can't to parse \"" + std::string(text) +
                              "\" to int2 format. It must have next format: (int,int)");
}

std::string int2::ToString() const { return "(" + std::to_string(x) + ", " + std::to_string(y) + ")"; }

void int2::Describe(Fields& f) { f("x", x)("y", y); }
