/*
 * Spreads painted sprites over sheets and writes each sheet as a file of separately compressed
 * tiles. Each round of Write lets Place take what fits and keep the rest in the list, then
 * WriteSheet copies the pixels and saves them. The sprites are shared with the caller, who finds
 * the sheet name and position in them afterwards.
 */
#include "SheetWriter.h"

#include <lz4hc.h>

#include <algorithm>
#include <fstream>
#include <span>
#include <stdexcept>

#include "engine/Packing.h"

namespace {

constexpr int tile = 128;  // pixels on each side

// Lowest byte first on any machine: 2048 becomes 0, 8, 0, 0.
void WriteNumber(std::ostream& stream, uint32_t number) {
  for (int shift = 0; shift < 32; shift += 8) {
    stream.put(static_cast<char>(number >> shift & 255));
  }
}

void WriteTile(std::ostream& stream, std::span<const uint32_t> pixels) {
  const int size = static_cast<int>(pixels.size_bytes());
  std::vector<char> packed(LZ4_compressBound(size));
  const int packedSize = LZ4_compress_HC(reinterpret_cast<const char*>(pixels.data()), packed.data(), size,
                                         static_cast<int>(packed.size()), LZ4HC_CLEVEL_MIN);
  // The packed length differs between tiles, so it goes first to tell where the tile ends.
  WriteNumber(stream, packedSize);
  stream.write(packed.data(), packedSize);
}

// Cairo's pixel as the bytes R, G, B, A.
uint32_t ToBytes(uint32_t pixel) { return (pixel & 0xFF00FF00) | (pixel >> 16 & 255) | (pixel & 255) << 16; }

}  // namespace

void SheetWriter::Write(std::vector<PaintedSprite*> sprites) {
  // Ends because each round places at least one sprite, which needs sprites no larger than
  // largestSprite.
  for (int number = 1; !sprites.empty(); ++number) {
    const std::string name = number == 1 ? group : group + "_" + std::to_string(number);
    WriteSheet(Place(sprites), name);
  }
}

// Takes as many of the sprites as one sheet holds, highest first, and gives them their places.
std::vector<PaintedSprite*> SheetWriter::Place(std::vector<PaintedSprite*>& sprites) const {
  std::ranges::sort(sprites, [](const PaintedSprite* a, const PaintedSprite* b) {
    const int difference = a->surface->Height() - b->surface->Height();
    // Equal heights fall back to the address, as the sort alone would not keep their order.
    return difference != 0 ? difference > 0 : a < b;
  });
  std::vector<PaintedSprite*> placed, left;
  Packing packing(largestSheet, largestSheet);
  for (PaintedSprite* sprite : sprites) {
    const int width = sprite->surface->Width() + 2 * border;
    const int height = sprite->surface->Height() + 2 * border;
    if (!packing.Put(width, height, sprite->x, sprite->y)) {
      // Not the end of the sheet: smaller sprites further on may still fit.
      left.push_back(sprite);
      continue;
    }
    sprite->x += border;
    sprite->y += border;
    placed.push_back(sprite);
  }
  sprites = left;
  return placed;
}

void SheetWriter::WriteSheet(const std::vector<PaintedSprite*>& sprites, const std::string& name) const {
  int width = 0, height = 0;
  for (PaintedSprite* sprite : sprites) {
    sprite->sheet = name;
    // Cuts the sheet to what is used: a lone sprite of 100 by 50 at 2, 2 gives 104 by 54.
    width = std::max(width, sprite->x + sprite->surface->Width() + border);
    height = std::max(height, sprite->y + sprite->surface->Height() + border);
  }
  std::vector<uint32_t> pixels(size_t(width) * height);
  for (const PaintedSprite* sprite : sprites) {
    const int columns = sprite->surface->Width(), rows = sprite->surface->Height();
    // A solid sprite repeats its edge pixels in the border; around others it stays transparent.
    const int around = sprite->solid ? border : 0;
    for (int y = -around; y < rows + around; ++y) {
      const uint32_t* row = sprite->surface->Row(std::clamp(y, 0, rows - 1));
      // Offsets down to -border stay inside the sheet because Place kept that much free.
      uint32_t* target = &pixels[size_t(sprite->y + y) * width + sprite->x];
      for (int x = -around; x < columns + around; ++x) {
        target[x] = ToBytes(row[std::clamp(x, 0, columns - 1)]);
      }
    }
  }

  std::ofstream stream(folder / (name + ".sheet"), std::ios::binary);
  stream << "LVST";
  WriteNumber(stream, width);
  WriteNumber(stream, height);
  WriteNumber(stream, tile);
  // Tiles at the right and bottom may be smaller: a width of 300 gives 128, 128 and 44.
  for (int top = 0; top < height; top += tile) {
    for (int left = 0; left < width; left += tile) {
      std::vector<uint32_t> part;
      for (int y = top; y < std::min(top + tile, height); ++y) {
        const auto row = pixels.begin() + ptrdiff_t(y) * width;
        part.insert(part.end(), row + left, row + std::min(left + tile, width));
      }
      WriteTile(stream, part);
    }
  }
  // A stream stays failed after any error, even in opening, so one check at the end is enough.
  if (!stream.flush()) {
    throw std::runtime_error("Cannot write the sheet " + name);
  }
}
