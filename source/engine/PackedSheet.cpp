/*
 * Cuts rectangles of pixels out of a sheet that stays packed in memory. The constructor only notes
 * where each packed tile lies. Read goes through the tiles that touch the rectangle, has Unpack
 * put one after the other into the single buffer, and copies the overlapping rows.
 */
#include "engine/PackedSheet.h"

#include <lz4.h>

#include <algorithm>
#include <cstring>
#include <utility>

#include "engine/Log.h"

namespace {

// Also keeps sizes in bytes within an int: 8192 x 8192 x 4 is 268435456.
constexpr std::uint32_t largest = 8192;

// None behind the end of the file.
std::uint32_t ReadNumber(std::string_view file, std::size_t place) {
  std::uint32_t number = 0;
  if (place + sizeof number <= file.size()) std::memcpy(&number, file.data() + place, sizeof number);
  return number;
}

}  // namespace

PackedSheet::Head PackedSheet::ReadHead(std::string_view file) {
  const bool hasTiles = file.starts_with("LVST"), hasBands = file.starts_with("LVSB");
  if (!hasTiles && !hasBands && !file.starts_with("LVSH")) return {};
  const std::uint32_t width = ReadNumber(file, 4), height = ReadNumber(file, 8);
  // A single band is as high as the sheet, and its data starts at 12, where the other kinds have
  // one more number.
  const std::uint32_t tileHeight = hasTiles || hasBands ? ReadNumber(file, 12) : height;
  const auto isSound = [](std::uint32_t length) { return length > 0 && length <= largest; };
  if (!isSound(width) || !isSound(height) || !isSound(tileHeight)) return {};
  return {static_cast<int>(width), static_cast<int>(height), static_cast<int>(hasTiles ? tileHeight : width),
          static_cast<int>(tileHeight), hasTiles || hasBands ? 16u : 12u};
}

// The head is read from the member, which is declared and so filled first; the content has been
// moved away by then.
PackedSheet::PackedSheet(std::string content) : file(std::move(content)), head(ReadHead(file)) {
  if (!head.width) return;
  // Rounded up: a width of 1000 with tiles of 256 gives 4 columns, the last 232 wide.
  columns = (head.width + head.tileWidth - 1) / head.tileWidth;
  const int count = columns * ((head.height + head.tileHeight - 1) / head.tileHeight);
  // What a damaged file lacks at its end is empty.
  for (std::size_t place = head.size; place < file.size() && std::ssize(tiles) < count;) {
    // Both are cut to the file's end, so a size that is too large takes what is left and ends the
    // loop.
    const std::size_t size = ReadNumber(file, place), start = std::min(place + 4, file.size());
    tiles.push_back({start, std::min(size, file.size() - start)});
    place = start + tiles.back().size;
  }
}

void PackedSheet::Unpack(std::size_t number, std::size_t size) {
  // The number is stored before unpacking, so a broken tile is reported once and not again while
  // it stays in the buffer.
  if (std::exchange(unpacked, number) == number) return;
  tile.resize(size);
  // A missing tile has size 0, which LZ4 refuses, so it ends as zeros like a broken one.
  const Tile packed = number < tiles.size() ? tiles[number] : Tile{};
  const int length = LZ4_decompress_safe(file.data() + packed.place, reinterpret_cast<char*>(tile.data()),
                                         static_cast<int>(packed.size), static_cast<int>(size));
  if (length == static_cast<int>(size)) return;
  Log::Error("[PackedSheet] A sheet is broken");
  std::fill(tile.begin(), tile.end(), 0);
}

// Expects a rectangle within the sheet, as it isn't clipped here.
std::vector<std::uint8_t> PackedSheet::Read(int left, int top, int right, int bottom) {
  constexpr std::size_t pixel = 4;
  const std::size_t row = (right - left) * pixel;
  std::vector<std::uint8_t> part(row * (bottom - top));
  if (part.empty()) return part;
  // Starts at the edge of the tile that holds the corner: a left of 300 with tiles of 256 starts
  // at 256.
  for (int y = top / head.tileHeight * head.tileHeight; y < bottom; y += head.tileHeight)
    for (int x = left / head.tileWidth * head.tileWidth; x < right; x += head.tileWidth) {
      // Tiles at the right and lower edges are packed at their smaller size, so a row in the
      // buffer is this width long, not tileWidth.
      const int width = std::min(head.tileWidth, head.width - x), height = std::min(head.tileHeight, head.height - y);
      Unpack(static_cast<std::size_t>(y / head.tileHeight) * columns + x / head.tileWidth, pixel * width * height);
      // For 300 to 600 with tiles of 256, the first tile gives 300 to 512 and the next 512 to 600.
      const int from = std::max(left, x), to = std::min(right, x + width);
      for (int line = std::max(top, y); line < std::min(bottom, y + height); ++line)
        std::copy_n(&tile[pixel * ((line - y) * width + from - x)], pixel * (to - from),
                    &part[row * (line - top) + pixel * (from - left)]);
    }
  return part;
}
