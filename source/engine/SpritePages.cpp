#include "engine/SpritePages.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "engine/GraphicsCard.h"
#include "engine/Sprite.h"
#include "engine/Texture.h"

namespace {

constexpr int pageWidth = 2048;
constexpr int pageHeight = 1024;  // more for a picture that needs it
constexpr int border = 2;         // clear pixels around each sprite
constexpr std::size_t manyPages = 6;

// Of unpacked sheets.
constexpr int framesKept = 10;
constexpr std::size_t mostKept = 44 << 20;  // bytes

constexpr float nearly = 1.2f;  // sizes that differ less pass for the same

float Pixels(const Box& area) { return area.Size().x * area.Size().y; }

std::pair<int, int> WithBorder(Vector2 size) {
  return {static_cast<int>(std::ceil(size.x)) + 2 * border, static_cast<int>(std::ceil(size.y)) + 2 * border};
}

// Calls `use` for each pixel between `first` and `last` that one of a smaller copy covers, with its share.
template <class Use>
void ForCovered(int index, float scale, int first, int last, const Use& use) {
  const float from = static_cast<float>(index - border) / scale, to = static_cast<float>(index - border + 1) / scale;
  const int end = std::min(last, static_cast<int>(std::ceil(to)));
  for (int at = std::max(first, static_cast<int>(std::floor(from))); at < end; ++at)
    use(at, (std::min(static_cast<float>(at + 1), to) - std::max(static_cast<float>(at), from)) * scale);
}

// A sprite with its border from the pixels of its sheet, in its own size or smaller.
Texture::Pixels CopyFrom(const Texture::Pixels& sheet, Vector2 sheetSize, const Box& area, float scale, int width,
                         int height) {
  const Vector2 room{border, border};
  const Box part = Box{{}, sheetSize}.Cut({area.min - room, area.max + room});
  const auto left = static_cast<int>(area.min.x), top = static_cast<int>(area.min.y);
  const auto firstColumn = static_cast<int>(part.min.x), lastColumn = static_cast<int>(part.max.x);
  const auto firstRow = static_cast<int>(part.min.y), lastRow = static_cast<int>(part.max.y);
  std::vector<float> row(static_cast<std::size_t>(lastColumn - firstColumn) * 4);
  Texture::Pixels copy;
  copy.reserve(static_cast<std::size_t>(width) * height * 4);
  for (int y = 0; y < height; ++y) {
    std::fill(row.begin(), row.end(), 0.f);
    ForCovered(y, scale, firstRow - top, lastRow - top, [&](int from, float share) {
      const std::size_t start = (top + from) * static_cast<std::size_t>(sheetSize.x) + firstColumn;
      const std::uint8_t* pixels = sheet.data() + start * 4;
      for (std::size_t i = 0; i < row.size(); ++i) row[i] += share * static_cast<float>(pixels[i]);
    });
    for (int x = 0; x < width; ++x) {
      std::array<float, 4> color{0.5f, 0.5f, 0.5f, 0.5f};
      ForCovered(x, scale, firstColumn - left, lastColumn - left, [&](int from, float share) {
        const float* pixel = &row[static_cast<std::size_t>(left + from - firstColumn) * 4];
        for (std::size_t i = 0; i < 4; ++i) color[i] += share * pixel[i];
      });
      for (const float value : color) copy.push_back(static_cast<std::uint8_t>(value));
    }
  }
  return copy;
}

}  // namespace

void SpritePages::Begin(float newPixel) {
  pixel = newPixel;
  // They are large, so none stays for longer than it is needed.
  ++frame;
  std::erase_if(sheets, [this](const auto& sheet) { return frame - sheet.second.neededIn > framesKept; });
  // Mostly things of former screens: what is still needed comes back with this frame.
  if (pages.size() > manyPages && shownPixels < keptPixels / 2) {
    copies.clear();
    pages.clear();
    keptPixels = 0;
  }
  for (auto& [sprite, all] : copies)
    for (Copy& copy : all) copy.isShown = false;
  shownPixels = 0;
}

SpritePages::Spot SpritePages::Find(const Sprite& sprite, float scale) {
  if (sprite.texture) return {sprite.texture, sprite.area};
  const float wanted = CopyScale(sprite, scale);
  std::vector<Copy>& all = copies[&sprite];
  auto copy = std::find_if(all.begin(), all.end(), [&](const Copy& one) {
    return one.scale * nearly >= wanted && one.scale <= wanted * nearly;
  });
  if (copy == all.end()) {
    copy = all.insert(copy, {wanted, MakeRoom(sprite.area.Size() * wanted)});
    keptPixels += Pixels(copy->spot.area);
    newcomers.push_back({&sprite, wanted, copy->spot});
  }
  if (!copy->isShown) shownPixels += Pixels(copy->spot.area);
  copy->isShown = true;
  return copy->spot;
}

// Most are shown in the size that they were drawn for, and things that grow or shrink for a moment
// keep its copy. Few need all the pixels of their sheet.
float SpritePages::CopyScale(const Sprite& sprite, float scale) const {
  const float usual = std::min(1.f, sprite.size.y / sprite.area.Size().y / pixel);
  if (scale > usual * nearly) return 1;
  return scale > usual / 2 * nearly ? usual : usual / 2;
}

SpritePages::Spot SpritePages::MakeRoom(Vector2 size) {
  const auto [width, height] = WithBorder(size);
  int x = 0, y = 0;
  auto page = std::find_if(pages.begin(), pages.end(), [&](Page& one) { return one.packing.Put(width, height, x, y); });
  if (page == pages.end()) {
    const int newWidth = std::max(width, pageWidth), newHeight = std::max(height, pageHeight);
    pages.push_back({std::make_unique<Texture>(newWidth, newHeight, nullptr), Packing(newWidth, newHeight)});
    page = std::prev(pages.end());
    page->packing.Put(width, height, x, y);
  }
  const Vector2 at{static_cast<float>(x + border), static_cast<float>(y + border)};
  return {page->texture.get(), {at, at + size}};
}

const SpritePages::Sheet& SpritePages::Unpack(const std::string& name) {
  std::size_t kept = 0;
  for (const auto& [other, sheet] : sheets) kept += sheet.pixels.size();
  if (kept > mostKept && !sheets.contains(name)) sheets.clear();
  const auto [found, isNew] = sheets.try_emplace(name);
  Sheet& sheet = found->second;
  if (const std::unique_ptr<Texture> texture = isNew ? Sprite::OpenSheet(name) : nullptr)
    sheet = {texture->AsSprite().size, texture->Read()};
  sheet.neededIn = frame;
  return sheet;
}

bool SpritePages::Load() {
  if (newcomers.empty()) return false;
  std::sort(newcomers.begin(), newcomers.end(),
            [](const Newcomer& a, const Newcomer& b) { return a.sprite->sheet < b.sprite->sheet; });
  for (const auto& [sprite, scale, spot] : newcomers) {
    const Sheet& sheet = Unpack(sprite->sheet);
    // A damaged list may name a place beside the sheet.
    const Box whole{{}, sheet.size};
    if (!whole.Contains(sprite->area.min) || !whole.Contains(sprite->area.max)) continue;
    const auto [width, height] = WithBorder(spot.area.Size());
    GraphicsCard::Paint(*spot.texture, spot.area.min - Vector2{border, border}, width, height,
                        CopyFrom(sheet.pixels, sheet.size, sprite->area, scale, width, height));
  }
  newcomers.clear();
  return true;
}
