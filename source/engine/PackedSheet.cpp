#include "engine/PackedSheet.h"

#include <lz4.h>

#include <algorithm>
#include <cstring>
#include <utility>

#include "engine/Log.h"

namespace {

constexpr std::uint32_t largest = 8192;

// None behind the end of the file.
std::uint32_t ReadNumber(std::string_view file, std::size_t place) {
  std::uint32_t number = 0;
  if (place + sizeof number <= file.size()) std::memcpy(&number, file.data() + place, sizeof number);
  return number;
}

}  // namespace

PackedSheet::Head PackedSheet::ReadHead(std::string_view file) {
  const bool hasBands = file.starts_with("LVSB");
  if (!hasBands && !file.starts_with("LVSH")) return {};
  const std::uint32_t width = ReadNumber(file, 4), height = ReadNumber(file, 8);
  const std::uint32_t bandHeight = hasBands ? ReadNumber(file, 12) : height;
  const auto isSound = [](std::uint32_t length) { return length > 0 && length <= largest; };
  if (!isSound(width) || !isSound(height) || !isSound(bandHeight)) return {};
  return {static_cast<int>(width), static_cast<int>(height), static_cast<int>(bandHeight), hasBands ? 16u : 12u};
}

PackedSheet::PackedSheet(std::string content) : file(std::move(content)), head(ReadHead(file)) {
  std::size_t place = head.size;
  for (int row = 0; row < head.height; row += head.bandHeight) {
    const std::size_t size = ReadNumber(file, place), start = std::min(place + 4, file.size());
    bands.push_back({start, std::min(size, file.size() - start)});
    place = start + bands.back().size;
  }
}

std::size_t PackedSheet::BandStart(std::size_t band) const {
  return std::min(band * head.bandHeight, static_cast<std::size_t>(head.height)) * head.width * 4;
}

void PackedSheet::Unpack(std::size_t band, std::uint8_t* all) const {
  const std::size_t start = BandStart(band), size = BandStart(band + 1) - start;
  const int unpacked = LZ4_decompress_safe(file.data() + bands[band].place, reinterpret_cast<char*>(all + start),
                                           static_cast<int>(bands[band].size), static_cast<int>(size));
  if (unpacked == static_cast<int>(size)) return;
  Log::Error("[PackedSheet] A sheet is broken");
  std::fill_n(all + start, size, 0);
}

const std::uint8_t* PackedSheet::Row(int y) {
  const std::size_t band = y / head.bandHeight;
  if (!pixels) pixels = std::make_unique_for_overwrite<std::uint8_t[]>(BandStart(bands.size()));
  if (!std::exchange(bands[band].isUnpacked, true)) {
    Unpack(band, pixels.get());
    unpackedBytes += BandStart(band + 1) - BandStart(band);
  }
  return &pixels[static_cast<std::size_t>(y) * head.width * 4];
}
