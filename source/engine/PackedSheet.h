#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// The pixels of a sheet of sprites, as the build packs them. A screen shows few sprites of many sheets, so a sheet is
// packed in square tiles, and only those that are asked for are unpacked.
//
// A file is "LVST", then width, height and the side of a tile as 32-bit numbers, lowest byte first; then the tiles, row
// by row: the packed size of each, and an LZ4 block of premultiplied RGBA pixels. Older files, which downloaded
// packages may have, hold bands as wide as the sheet: "LVSB" with their height in place of the side, "LVSH" a single
// one, whose height isn't told.
class PackedSheet {
 public:
  explicit PackedSheet(std::string file);
  // 0 when the file is no sheet.
  int Width() const { return head.width; }
  int Height() const { return head.height; }
  // A part of it, row by row, four bytes for each pixel. What is broken is transparent. The last tile stays unpacked:
  // an older sheet may be a single one.
  std::vector<std::uint8_t> Read(int left, int top, int right, int bottom);

 private:
  struct Head {
    int width = 0, height = 0;
    int tileWidth = 0, tileHeight = 0;
    std::size_t size = 0;  // of the head itself
  };
  static Head ReadHead(std::string_view file);
  void Unpack(std::size_t number, std::size_t size);

  std::string file;
  Head head;
  int columns = 0;
  struct Tile {
    std::size_t place, size;  // in the file
  };
  std::vector<Tile> tiles;
  std::vector<std::uint8_t> tile;
  std::size_t unpacked = -1;  // the number of the one that lies in `tile`
};
