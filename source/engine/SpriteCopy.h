#pragma once

#include <cstdint>
#include <vector>

class PackedSheet;
struct Box;

// Copies of single sprites from their sheet, in its size or smaller. A new screen brings millions of pixels at
// once, so this counts with whole numbers.
namespace SpriteCopy {

// Pixels around the sprite as they are on the sheet, so that no other one shines in.
constexpr int border = 2;

// The pixels, four bytes each; width and height are those of the copy with its border.
std::vector<std::uint8_t> Make(PackedSheet& sheet, const Box& area, float scale, int width, int height);

}  // namespace SpriteCopy
