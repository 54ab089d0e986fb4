#include "engine/SpritePages.h"

#include <algorithm>
#include <cmath>
#include <string>
#include <string_view>
#include <utility>

#include "engine/Clock.h"
#include "engine/GraphicsCard.h"
#include "engine/PackedSheet.h"
#include "engine/Sprite.h"
#include "engine/SpriteCopy.h"
#include "engine/Texture.h"

// A sprite in the size in which the screen shows it, or fine lines would break up.
struct SpritePages::Copy {
  std::string sheet;
  Box area;  // there
  float scale;
  Spot spot;
  Page* page;
  int width, height;  // with its border
  int shownIn = 0;    // the last frame that did
  // On its way:
  bool isNeeded = false;  // in this frame
  std::vector<std::uint8_t> pixels = {};
};

namespace {

constexpr int pageWidth = 2048;
constexpr int pageHeight = 1216;  // as the largest backgrounds; more for a picture that needs it
constexpr std::size_t manyPages = 3;

// Of pictures that nobody misses yet: more would make a frame long.
constexpr int pixelsAFrame = 1 << 19;
constexpr int pixelsAnErrand = 1 << 18;

constexpr float nearly = 1.2f;  // sizes that differ less pass for the same

using SpriteCopy::border;

// All lie on one sheet.
void Unpack(const std::vector<SpritePages::Copy*>& copies) {
  PackedSheet sheet = Sprite::ReadSheet(copies[0]->sheet);
  // A damaged list may name a place beside the sheet.
  const Box whole{{}, {static_cast<float>(sheet.Width()), static_cast<float>(sheet.Height())}};
  for (SpritePages::Copy* copy : copies)
    if (whole.Contains(copy->area.min) && whole.Contains(copy->area.max))
      copy->pixels = SpriteCopy::Make(sheet, copy->area, copy->scale, copy->width, copy->height);
}

}  // namespace

SpritePages::SpritePages() = default;
SpritePages::~SpritePages() = default;

void SpritePages::Begin(float newPixel) {
  pixel = newPixel;
  ++frame;
  KeepRoom();
  for (Page& page : pages) page.shown = 0;
}

// Beyond so many pages one is kept empty for what comes next: that of which the least part is shown, once all that is
// shown of it lies elsewhere. One that holds little else stays: it would only move, and again with each frame.
void SpritePages::KeepRoom() {
  if (pages.size() <= manyPages) return;
  if (const auto empty = std::ranges::find(pages, 0, &Page::taken); empty != pages.end()) {
    if (pages.size() > manyPages + 1) pages.erase(empty);
    return;
  }
  Page& least = *std::ranges::min_element(
      pages, {}, [](const Page& page) { return page.isLeaving ? -1 : page.shown / page.taken; });
  if (least.shown > least.taken / 3) return;
  least.isLeaving = true;
  const auto isHere = [&least](const Copy& copy) { return copy.page == &least; };
  const auto isComing = [&](const Delivery& delivery) {
    return std::ranges::any_of(delivery.copies, [&](const Copy* copy) { return isHere(*copy); });
  };
  if (least.shown > 0 || std::ranges::any_of(deliveries, isComing)) return;
  for (auto& [sprite, all] : copies) std::erase_if(all, isHere);
  least.packing = Packing(least.texture->Width(), least.texture->Height());
  least.taken = 0;
  least.isLeaving = false;
}

SpritePages::Spot SpritePages::Find(const Sprite& sprite, float scale) {
  if (sprite.texture) return {sprite.texture, sprite.area};
  const float wanted = CopyScale(sprite, scale);
  std::list<Copy>& all = copies[&sprite];
  const auto found = std::ranges::find_if(all, [wanted](const Copy& copy) {
    return !copy.page->isLeaving && copy.scale * nearly >= wanted && copy.scale <= wanted * nearly;
  });
  Copy* copy = found == all.end() ? &Order(sprite, wanted) : &*found;
  NoteShown(*copy);  // also on its way: its page would be emptied under it
  // Until it is there, one in another size does.
  if (copy->spot.coming && !Clock::IsSimulated())
    for (Copy& other : all)
      if (!other.spot.coming && (copy->spot.coming || std::abs(other.scale - wanted) < std::abs(copy->scale - wanted)))
        copy = &other;
  NoteShown(*copy);
  if (Clock::IsSimulated()) return {copy->spot.texture, copy->spot.area};  // it will be there
  return copy->spot;
}

void SpritePages::NoteShown(Copy& copy) const {
  if (std::exchange(copy.shownIn, frame) != frame)
    copy.page->shown += static_cast<float>(copy.width) * static_cast<float>(copy.height);
}

// Most are shown in the size that they were drawn for, and things that grow or shrink for a moment
// keep its copy. Few need all the pixels of their sheet.
float SpritePages::CopyScale(const Sprite& sprite, float scale) const {
  const float usual = std::min(1.f, sprite.size.y / sprite.area.Size().y / pixel);
  if (scale > usual * nearly) return 1;
  return scale > usual / 2 * nearly ? usual : usual / 2;
}

SpritePages::Copy& SpritePages::Order(const Sprite& sprite, float scale) {
  const Vector2 size = sprite.area.Size() * scale;
  const int width = static_cast<int>(std::ceil(size.x)) + 2 * border,
            height = static_cast<int>(std::ceil(size.y)) + 2 * border;
  int x = 0, y = 0;
  Page& page = MakeRoom(width, height, x, y);
  const Vector2 at{static_cast<float>(x + border), static_cast<float>(y + border)};
  Copy& copy = copies[&sprite].emplace_back(
      Copy{sprite.sheet, sprite.area, scale, {page.texture.get(), {at, at + size}}, &page, width, height});
  copy.spot.coming = &copy;
  newcomers.push_back(&copy);
  return copy;
}

SpritePages::Page& SpritePages::MakeRoom(int width, int height, int& x, int& y) {
  auto page =
      std::ranges::find_if(pages, [&](Page& one) { return !one.isLeaving && one.packing.Put(width, height, x, y); });
  if (page == pages.end()) {
    const int newWidth = std::max(width, pageWidth), newHeight = std::max(height, pageHeight);
    pages.push_back({std::make_unique<Texture>(newWidth, newHeight, nullptr), Packing(newWidth, newHeight)});
    page = std::prev(pages.end());
    page->packing.Put(width, height, x, y);
  }
  page->taken += static_cast<float>(width) * static_cast<float>(height);
  return *page;
}

void SpritePages::Need(const Spot& spot) {
  if (spot.coming) spot.coming->isNeeded = true;
}

void SpritePages::NeedNothing() {
  for (Copy* copy : newcomers) copy->isNeeded = false;
  for (const Delivery& delivery : deliveries)
    for (Copy* copy : delivery.copies) copy->isNeeded = false;
}

// What is needed at once comes apart from the rest.
void SpritePages::SendForNewcomers() {
  const auto group = [](const Copy* copy) { return std::pair(!copy->isNeeded, std::string_view(copy->sheet)); };
  std::ranges::sort(newcomers, {}, group);
  for (auto first = newcomers.begin(), next = first; first != newcomers.end(); first = next) {
    int size = 0;
    for (; next != newcomers.end() && size < pixelsAnErrand && group(*next) == group(*first); ++next)
      size += (*next)->width * (*next)->height;
    const std::vector<Copy*> together(first, next);
    deliveries.push_back({together, Errand([together] { Unpack(together); })});
  }
  newcomers.clear();
}

bool SpritePages::Load() {
  SendForNewcomers();
  int left = pixelsAFrame;
  const auto arrive = [&left](Delivery& delivery) {
    if (Clock::IsSimulated() || std::ranges::any_of(delivery.copies, &Copy::isNeeded))
      delivery.errand.Finish();
    else if (left <= 0 || !delivery.errand.IsDone())
      return false;
    for (Copy* copy : delivery.copies) {
      if (!copy->pixels.empty())
        GraphicsCard::Paint(*copy->spot.texture, copy->spot.area.min - Vector2{border, border}, copy->width,
                            copy->height, std::exchange(copy->pixels, {}));
      copy->spot.coming = nullptr;
      copy->isNeeded = false;
      left -= copy->width * copy->height;
    }
    return true;
  };
  return std::erase_if(deliveries, arrive) > 0;
}
