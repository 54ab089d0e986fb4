#include "engine/Photo.h"

#include <cstddef>

namespace Photo {
namespace {

// Between the first two bytes and the last two lie parts, each with a letter for what it is. The picture follows the
// last one.
constexpr std::string_view beginning = "\xff\xd8", end = "\xff\xd9";
constexpr char frameLetter = '\xc0', pictureLetter = '\xda';
// Notes of the program that wrote the file, and two kinds of tables.
constexpr std::string_view besides = "\xe0\xdb\xc4";

constexpr int colors = 3;

int Byte(std::string_view text, std::size_t at) { return static_cast<unsigned char>(text[at]); }
int Number(std::string_view text, std::size_t at) { return Byte(text, at) << 8 | Byte(text, at + 1); }

struct Part {
  char letter = 0;  // none if it isn't whole
  std::string_view content;
};

Part TakePart(std::string_view& file) {
  constexpr std::size_t head = 4;
  if (file.size() < head || file[0] != '\xff') return {};
  const std::size_t length = 2 + static_cast<std::size_t>(Number(file, 2));
  if (length < head || length > file.size()) return {};
  const Part part{file[1], file.substr(head, length - head)};
  file.remove_prefix(length);
  return part;
}

Part TakeMainPart(std::string_view& file) {
  Part part = TakePart(file);
  while (besides.find(part.letter) != besides.npos) part = TakePart(file);
  return part;
}

// A frame has the bits of a colour, height, width, the number of colours, and three bytes for each.
bool IsOfPhoto(std::string_view frame) {
  if (frame.size() != 6 + 3 * colors || Byte(frame, 0) != 8 || Byte(frame, 5) != colors) return false;
  const int rows = Number(frame, 1), columns = Number(frame, 3);
  return rows > 0 && columns > 0 && rows <= height && columns <= width;
}

// Within a picture, an empty byte follows each that has all bits.
std::string_view AfterPicture(std::string_view file) {
  for (std::size_t at = 0; at + 1 < file.size(); ++at)
    if (file[at] == '\xff' && file[at + 1] != '\0') return file.substr(at);
  return {};
}

}  // namespace

std::string_view FaultOf(std::string_view file) {
  if (!file.starts_with(beginning)) return "it is no JPEG";
  file.remove_prefix(beginning.size());
  const Part frame = TakeMainPart(file);
  if (frame.letter != frameLetter) return "it is no plain JPEG";
  if (!IsOfPhoto(frame.content)) return "it is too large, or has other colours";
  // All colours at once: where they come one by one, each may come again and again.
  const Part picture = TakeMainPart(file);
  if (picture.letter != pictureLetter || picture.content.empty() || Byte(picture.content, 0) != colors)
    return "its picture isn't in one piece";
  return AfterPicture(file) == end ? "" : "it doesn't end with its picture";
}

}  // namespace Photo
