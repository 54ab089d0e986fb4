/*
 * Edits a line of UTF-8 text whose places count characters while its storage counts bytes. ByteOf
 * turns a place into a byte offset before the text is cut, so that no character is split. Select
 * keeps cursor and anchor within the text, and Put leaves the cursor behind what it inserted.
 */
#include "engine/EditedLine.h"

#include <algorithm>

namespace {

// In UTF-8 the bytes that continue a character have 10 as their top bits.
bool StartsCharacter(char byte) { return (byte & 0xC0) != 0x80; }

std::size_t CountCharacters(std::string_view text) {
  return static_cast<std::size_t>(std::ranges::count_if(text, StartsCharacter));
}

// Where a character begins, in bytes; the end when there are fewer.
std::size_t ByteOf(std::string_view text, std::size_t character) {
  // Each character takes its continuing bytes along: in "éa", place 1 is byte 2.
  std::size_t byte = 0;
  while (byte < text.size() && (!StartsCharacter(text[byte]) || character-- > 0)) ++byte;
  return byte;
}

// The break behind a copied line, as a password may be, isn't part of it.
std::string InOneLine(std::string_view text) {
  // Where there are only breaks, or nothing, npos + 1 wraps to 0 and the line is empty.
  std::string line(text.substr(0, text.find_last_not_of("\r\n") + 1));
  const auto steers = [](char byte) { return (byte >= 0 && byte < ' ') || byte == 0x7F; };
  // Has to come before the erasing, which would take inner breaks and tabs away and join the
  // words.
  std::ranges::replace_if(
      line, [](char byte) { return byte == '\n' || byte == '\t'; }, ' ');
  std::erase_if(line, steers);
  return line;
}

}  // namespace

std::size_t EditedLine::Length() const { return CountCharacters(text); }
std::size_t EditedLine::Begin() const { return std::min(cursor, anchor); }
std::size_t EditedLine::End() const { return std::max(cursor, anchor); }

std::string EditedLine::Selected() const {
  const std::size_t from = ByteOf(text, Begin());
  return text.substr(from, ByteOf(text, End()) - from);
}

std::size_t EditedLine::Skip(std::size_t place, int by, bool blanks) const {
  const auto goesOn = [&] {
    if (place == (by < 0 ? 0 : Length())) return false;
    return (text[ByteOf(text, by < 0 ? place - 1 : place)] == ' ') == blanks;
  };
  while (goesOn()) place = by < 0 ? place - 1 : place + 1;
  return place;
}

void EditedLine::Select(std::size_t from, std::size_t to) {
  anchor = std::min(from, Length());
  cursor = std::min(to, Length());
}

void EditedLine::MoveTo(std::size_t place, bool selects) { Select(selects ? anchor : place, place); }

void EditedLine::Put(std::string_view typed, int limit) {
  const std::size_t from = ByteOf(text, Begin()), to = ByteOf(text, End()), place = Begin();
  text.erase(from, to - from);
  std::string line = InOneLine(typed);
  if (limit > 0) {
    // Measured after the selection is gone: with a limit of 5, replacing "ell" in "hello" leaves
    // room for 3.
    const std::size_t most = static_cast<std::size_t>(limit), length = Length();
    line.resize(ByteOf(line, most > length ? most - length : 0));
  }
  text.insert(from, line);
  MoveTo(place + CountCharacters(line), false);
}
