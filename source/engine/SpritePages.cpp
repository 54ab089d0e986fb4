#include "engine/SpritePages.h"

#include <algorithm>

#include "engine/GraphicsCard.h"
#include "engine/Sprite.h"
#include "engine/Texture.h"

namespace {

constexpr int pageSize = 2048;
constexpr int border = 2;  // clear pixels around each sprite, which come along from its sheet
constexpr std::size_t manyPages = 3;

float Pixels(const Box& area) { return area.Size().x * area.Size().y; }

}  // namespace

void SpritePages::Begin() {
  // Mostly things of former screens: what is still needed comes back with this frame.
  if (pages.size() > manyPages && shownPixels < 0.5f * static_cast<float>(pages.size()) * pageSize * pageSize) {
    entries.clear();
    pages.clear();
  }
  for (auto& [sprite, entry] : entries) entry.isShown = false;
  shownPixels = 0;
}

SpritePages::Spot SpritePages::Find(const Sprite& sprite) {
  if (sprite.texture) return {sprite.texture, sprite.area};
  const auto [found, isNew] = entries.try_emplace(&sprite);
  Entry& entry = found->second;
  if (isNew) entry.spot = MakeRoom(sprite);
  if (!entry.isShown) shownPixels += Pixels(entry.spot.area);
  entry.isShown = true;
  return entry.spot;
}

SpritePages::Spot SpritePages::MakeRoom(const Sprite& sprite) {
  const Vector2 size = sprite.area.Size();
  const int width = static_cast<int>(size.x) + 2 * border, height = static_cast<int>(size.y) + 2 * border;
  int x = 0, y = 0;
  auto page = std::find_if(pages.begin(), pages.end(), [&](Page& one) { return one.shelves.Put(width, height, x, y); });
  if (page == pages.end()) {
    pages.push_back({std::make_unique<Texture>(pageSize, pageSize, nullptr), Shelves(pageSize, pageSize)});
    page = std::prev(pages.end());
    if (!page->shelves.Put(width, height, x, y)) return {};
  }
  newcomers.push_back(&sprite);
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
    const Spot& spot = entries[&sprite].spot;
    const Vector2 room{border, border};
    const Box whole{{}, sheet->AsSprite().size};
    const Box from = whole.Cut({sprite.area.min - room, sprite.area.max + room});
    GraphicsCard::Paint(*spot.texture, spot.area.min + from.min - sprite.area.min, pixels, sheet->Width(), from);
  }
  newcomers.clear();
}
