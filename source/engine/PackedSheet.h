#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// The pixels of a sheet of sprites, as the build packs them. A screen shows few sprites of many sheets, so the
// rows are packed in bands, and only those that are asked for are unpacked.
//
// A file is "LVSB", then width, height and the rows of a band as 32-bit numbers, lowest byte first; then each
// band from the top: its packed size, and an LZ4 block of premultiplied RGBA pixels. In older files, which
// downloaded packages may have, "LVSH", width and height are followed by a single band of all rows.
class PackedSheet {
 public:
  explicit PackedSheet(std::string file);
  // 0 when the file is no sheet.
  int Width() const { return head.width; }
  int Height() const { return head.height; }
  // Four bytes for each pixel. What is broken is transparent.
  const std::uint8_t* Row(int y);
  std::size_t UnpackedBytes() const { return unpackedBytes; }

 private:
  struct Head {
    int width = 0, height = 0;
    int bandHeight = 0;
    std::size_t size = 0;  // of the head itself
  };
  static Head ReadHead(std::string_view file);
  std::size_t BandStart(std::size_t band) const;  // in the pixels
  void Unpack(std::size_t band, std::uint8_t* all) const;

  std::string file;
  Head head;
  struct Band {
    std::size_t place, size;  // in the file
    bool isUnpacked = false;
  };
  std::vector<Band> bands;
  // The system gives large memory only as it is written: bands that nobody needs take none.
  std::unique_ptr<std::uint8_t[]> pixels;
  std::size_t unpackedBytes = 0;
};
