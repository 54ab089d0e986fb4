#include "engine/SpritePages.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <future>
#include <span>
#include <utility>

#include "engine/GraphicsCard.h"
#include "engine/Sprite.h"
#include "engine/SpriteCopy.h"
#include "engine/Texture.h"

namespace {

constexpr int pageWidth = 2048;
constexpr int pageHeight = 1024;  // more for a picture that needs it
constexpr std::size_t manyPages = 6;

// Of unpacked sheets.
constexpr int framesKept = 10;
constexpr std::size_t mostKept = 44 << 20;  // bytes

constexpr float nearly = 1.2f;  // sizes that differ less pass for the same

float Pixels(const Box& area) { return area.Size().x * area.Size().y; }

using SpriteCopy::border;

std::pair<int, int> WithBorder(Vector2 size) {
  return {static_cast<int>(std::ceil(size.x)) + 2 * border, static_cast<int>(std::ceil(size.y)) + 2 * border};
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
    newcomers.push_back({&sprite, wanted, copy->spot, {}});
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

PackedSheet& SpritePages::SheetOf(const std::string& name) {
  auto found = sheets.find(name);
  if (found == sheets.end()) found = sheets.emplace(name, Sheet{Sprite::ReadSheet(name)}).first;
  found->second.neededIn = frame;
  return found->second.pixels;
}

void SpritePages::CopyAll(PackedSheet& sheet, std::span<Newcomer> sprites) {
  // A damaged list may name a place beside the sheet.
  const Box whole{{}, {static_cast<float>(sheet.Width()), static_cast<float>(sheet.Height())}};
  for (Newcomer& one : sprites)
    if (whole.Contains(one.sprite->area.min) && whole.Contains(one.sprite->area.max)) {
      const auto [width, height] = WithBorder(one.spot.area.Size());
      one.pixels = SpriteCopy::Make(sheet, one.sprite->area, one.scale, width, height);
    }
}

bool SpritePages::Load() {
  if (newcomers.empty()) return false;
  std::size_t kept = 0;
  for (const auto& [name, sheet] : sheets) kept += sheet.pixels.UnpackedBytes();
  if (kept > mostKept) sheets.clear();
  std::sort(newcomers.begin(), newcomers.end(),
            [](const Newcomer& a, const Newcomer& b) { return a.sprite->sheet < b.sprite->sheet; });
  // A new screen brings sprites of many sheets: these are unpacked side by side.
  std::vector<std::future<void>> others;
  for (auto first = newcomers.begin(), next = first; first != newcomers.end(); first = next) {
    next = std::find_if(first, newcomers.end(),
                        [first](const Newcomer& one) { return one.sprite->sheet != first->sprite->sheet; });
    PackedSheet& sheet = SheetOf(first->sprite->sheet);
    if (next == newcomers.end())
      CopyAll(sheet, {first, next});
    else
      others.push_back(std::async(CopyAll, std::ref(sheet), std::span(first, next)));
  }
  for (std::future<void>& other : others) other.get();
  for (const auto& [sprite, scale, spot, pixels] : newcomers) {
    if (pixels.empty()) continue;
    const auto [width, height] = WithBorder(spot.area.Size());
    GraphicsCard::Paint(*spot.texture, spot.area.min - Vector2{border, border}, width, height, pixels);
  }
  newcomers.clear();
  return true;
}
