#include "engine/SpritePages.h"

#include <algorithm>
#include <cmath>

#include "engine/GraphicsCard.h"
#include "engine/Sprite.h"
#include "engine/Texture.h"

namespace {

constexpr int pageWidth = 2048;
constexpr int pageHeight = 1024;  // more for a picture that needs it
constexpr int border = 2;         // clear pixels around each sprite, which come along from its sheet
constexpr std::size_t manyPages = 6;

float Pixels(const Box& area) { return area.Size().x * area.Size().y; }

// A part of a picture in half its size: each pixel is the mean of four.
Texture::Pixels Halve(const Texture::Pixels& picture, int width, const Box& part) {
  const int left = static_cast<int>(part.min.x), top = static_cast<int>(part.min.y);
  const int right = static_cast<int>(part.max.x) - 1, bottom = static_cast<int>(part.max.y) - 1;
  Texture::Pixels half;
  for (int y = top; y <= bottom; y += 2)
    for (int x = left; x <= right; x += 2)
      for (int color = 0; color < 4; ++color) {
        int sum = 2;
        for (const int row : {y, std::min(y + 1, bottom)})
          for (const int column : {x, std::min(x + 1, right)})
            sum += picture[(static_cast<std::size_t>(row) * width + column) * 4 + color];
        half.push_back(static_cast<std::uint8_t>(sum / 4));
      }
  return half;
}

}  // namespace

void SpritePages::Begin() {
  // Mostly things of former screens: what is still needed comes back with this frame.
  if (pages.size() > manyPages && shownPixels < 0.5f * static_cast<float>(pages.size() * pageWidth * pageHeight)) {
    entries.clear();
    pages.clear();
  }
  for (auto& [sprite, entry] : entries) entry.isShown = false;
  shownPixels = 0;
}

SpritePages::Spot SpritePages::Find(const Sprite& sprite, float scale) {
  if (sprite.texture) return {sprite.texture, sprite.area};
  const auto [found, isNew] = entries.try_emplace(&sprite);
  Entry& entry = found->second;
  if (isNew) {
    entry.full = MakeRoom(sprite.area.Size());
    entry.half = MakeRoom(sprite.area.Size() / 2);
    newcomers.push_back(&sprite);
  }
  if (!entry.isShown) shownPixels += Pixels(entry.full.area);
  entry.isShown = true;
  return scale > 0.5f ? entry.full : entry.half;
}

SpritePages::Spot SpritePages::MakeRoom(Vector2 size) {
  const int width = static_cast<int>(std::ceil(size.x)) + 2 * border,
            height = static_cast<int>(std::ceil(size.y)) + 2 * border;
  int x = 0, y = 0;
  auto page = std::find_if(pages.begin(), pages.end(), [&](Page& one) { return one.shelves.Put(width, height, x, y); });
  if (page == pages.end()) {
    const int newWidth = std::max(width, pageWidth), newHeight = std::max(height, pageHeight);
    pages.push_back({std::make_unique<Texture>(newWidth, newHeight, nullptr), Shelves(newWidth, newHeight)});
    page = std::prev(pages.end());
    page->shelves.Put(width, height, x, y);
  }
  const Vector2 at{static_cast<float>(x + border), static_cast<float>(y + border)};
  return {page->texture.get(), {at, at + size}};
}

void SpritePages::Load() {
  // A sheet is large, so each is unpacked once and only for as long as it is needed.
  std::sort(newcomers.begin(), newcomers.end(), [](const Sprite* a, const Sprite* b) { return a->sheet < b->sheet; });
  std::unique_ptr<Texture> sheet;
  Texture::Pixels pixels;
  for (std::size_t i = 0; i < newcomers.size(); ++i) {
    const Sprite& sprite = *newcomers[i];
    if (i == 0 || newcomers[i - 1]->sheet != sprite.sheet) {
      sheet = Sprite::OpenSheet(sprite.sheet);
      if (sheet) pixels = sheet->Read();
    }
    if (!sheet) continue;
    const Vector2 room{border, border};
    const Box part = Box{{}, sheet->AsSprite().size}.Cut({sprite.area.min - room, sprite.area.max + room});
    const Vector2 before = part.min - sprite.area.min;
    const Entry& entry = entries[&sprite];
    GraphicsCard::Paint(*entry.full.texture, entry.full.area.min + before, pixels, sheet->Width(), part);
    const Vector2 halfSize{std::ceil(part.Size().x / 2), std::ceil(part.Size().y / 2)};
    GraphicsCard::Paint(*entry.half.texture, entry.half.area.min + before / 2, Halve(pixels, sheet->Width(), part),
                        static_cast<int>(halfSize.x), {{}, halfSize});
  }
  newcomers.clear();
}
