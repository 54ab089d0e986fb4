/*
 * Makes a smaller copy of a sprite by averaging the sheet's pixels that fall into each pixel of
 * the copy. Shares works out the weights for one side at a time, as parts of 256. Make reads the
 * sprite with its border, adds up weighted rows into one buffer, then adds up that buffer's
 * columns and divides by 256 * 256.
 */
#include "engine/SpriteCopy.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <span>

#include "engine/Box.h"
#include "engine/PackedSheet.h"

namespace {

using SpriteCopy::border;

// Which pixels of the sheet go into each pixel of a smaller copy, along one side, and how much of it they fill.
class Shares {
 public:
  static constexpr int whole = 256;
  struct Share {
    int pixel;  // from the sprite's edge
    int part;
  };

  // Of a copy of that length, with its border. What lies before `first` or behind `last` counts as clear.
  Shares(int length, float scale, int first, int last) {
    // The length includes both borders: with 14 the index runs from -2 to 11, and 0 is the
    // sprite's own edge.
    for (int index = -border; index < length - border; ++index) {
      const float from = static_cast<float>(index) / scale, to = static_cast<float>(index + 1) / scale;
      // Rounds positions rather than widths, so that the parts add up to exactly 256. At scale
      // 0.4, index 0 covers 0 to 2.5: the positions 0, 102, 205 and 256 give the parts 102, 103
      // and 51.
      const auto upTo = [&](int pixel) {
        return static_cast<int>(std::lround((std::clamp(static_cast<float>(pixel), from, to) - from) * scale * whole));
      };
      const int end = std::min(last, static_cast<int>(std::ceil(to)));
      for (int pixel = std::max(first, static_cast<int>(std::floor(from))); pixel < end; ++pixel)
        shares.push_back({pixel, upTo(pixel + 1) - upTo(pixel)});
      // Noted even when no pixel was added; the empty span then leaves that pixel of the copy
      // clear.
      ends.push_back(shares.size());
    }
  }
  std::span<const Share> Of(int index) const {
    const std::size_t start = index == 0 ? 0 : ends[index - 1];
    return std::span(shares).subspan(start, ends[index] - start);
  }

 private:
  std::vector<Share> shares;
  std::vector<std::size_t> ends;
};

}  // namespace

std::vector<std::uint8_t> SpriteCopy::Make(PackedSheet& sheet, const Box& area, float scale, int width, int height) {
  const auto left = static_cast<int>(area.min.x), top = static_cast<int>(area.min.y);
  const auto right = static_cast<int>(area.max.x), bottom = static_cast<int>(area.max.y);
  // Counted from the sprite's edge and cut off at the sheet's. A sprite at left 1 has `first` at
  // -1, since only one column lies before it.
  const int first = std::max(-border, -left), last = std::min(right + border, sheet.Width()) - left;
  const int highest = std::max(-border, -top), lowest = std::min(bottom + border, sheet.Height()) - top;
  const Shares columns(width, scale, first, last);
  const Shares rows(height, scale, highest, lowest);
  const std::vector<std::uint8_t> pixels = sheet.Read(left + first, top + highest, left + last, top + lowest);
  // Sixteen bits are enough: the parts of a row add up to 256 at most, and 255 * 256 is 65280.
  std::vector<std::uint16_t> row(static_cast<std::size_t>(last - first) * 4);
  std::vector<std::uint8_t> copy(static_cast<std::size_t>(width) * height * 4);
  std::uint8_t* target = copy.data();
  for (int y = 0; y < height; ++y) {
    std::fill(row.begin(), row.end(), 0);
    for (const auto [pixel, part] : rows.Of(y)) {
      // The pixels read begin at `highest`, which may be negative, so it is taken off to get the
      // row in the buffer.
      const std::uint8_t* source = &pixels[static_cast<std::size_t>(pixel - highest) * row.size()];
      for (std::size_t i = 0; i < row.size(); ++i) row[i] += static_cast<std::uint16_t>(part * source[i]);
    }
    for (int x = 0; x < width; ++x) {
      std::array<std::uint32_t, 4> color;
      // Half the divisor, so that the division below rounds to the nearest value instead of down.
      color.fill(Shares::whole * Shares::whole / 2);
      for (const auto [pixel, part] : columns.Of(x)) {
        const std::uint16_t* source = &row[static_cast<std::size_t>(pixel - first) * 4];
        for (std::size_t i = 0; i < 4; ++i) color[i] += part * source[i];
      }
      for (const std::uint32_t value : color) *target++ = value / (Shares::whole * Shares::whole);
    }
  }
  return copy;
}
