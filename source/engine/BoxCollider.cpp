/*
 * Finds the colliders under a point, front-most first. At and AtScreen both go through
 * FrontMostFirst, which drops what is off, doomed or doesn't fit and sorts the rest by draw order.
 * Contains decides the fit: it takes the point into the object's own units and, where a shape is
 * set, asks whether the picture is painted there. For a sprite without a texture the answer comes
 * from its sheet, read in stripes that are kept from then on.
 */
#include "engine/BoxCollider.h"

#include <algorithm>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "engine/Camera.h"
#include "engine/Classes.h"
#include "engine/DrawOrder.h"
#include "engine/Drawable.h"
#include "engine/Fields.h"
#include "engine/PackedSheet.h"
#include "engine/Texture.h"
#include "engine/World.h"

template struct Registered<BoxCollider>;

void BoxCollider::Describe(Fields& f) { f("center", center)("size", size)("shape", shape); }

namespace {

// The sheet is read only where fingers come.
std::vector<bool> PaintedSquares(const std::string& name, int stripe) {
  std::vector<bool> squares;
  PackedSheet sheet = Sprite::ReadSheet(name);
  // Both are held to the sheet's height, so the last stripe may be lower than a square.
  const int top = std::min(stripe * Texture::square, sheet.Height()),
            bottom = std::min(top + Texture::square, sheet.Height());
  const std::vector<std::uint8_t> rows = sheet.Read(0, top, sheet.Width(), bottom);
  for (std::size_t row = 0; row < rows.size(); row += std::size_t{4} * sheet.Width())
    Texture::NotePainted(&rows[row], sheet.Width(), squares);
  return squares;
}

bool IsPainted(const Sprite& sprite, Vector2 pixel) {
  if (sprite.texture) return sprite.texture->IsPaintedAt(pixel);
  static std::map<std::pair<std::string, int>, std::vector<bool>> known;
  const int stripe = static_cast<int>(pixel.y) / Texture::square;
  const auto [found, isNew] = known.try_emplace({sprite.sheet, stripe});
  if (isNew) found->second = PaintedSquares(sprite.sheet, stripe);
  const auto square = static_cast<std::size_t>(pixel.x) / Texture::square;
  return square < found->second.size() && found->second[square];
}

}  // namespace

bool BoxCollider::Contains(Vector2 worldPoint) const {
  const Vector2 point = object->WorldMatrix().Inverse() * worldPoint;
  const Box area = Box::Around(center, size);
  if (!area.Contains(point) || !shape) return area.Contains(point);
  // The part runs from 0 to 1 upwards, pixel rows run downwards, hence the 1 - y below. In an area
  // from (-1, -1) to (1, 1) the point (0.5, 0.5) is part (0.75, 0.75); on a shape of 40 by 40
  // pixels that is (30, 10) from the corner of its area.
  const Vector2 part = (point - area.min) / size;
  const Vector2 pixels = shape->area.Size();
  return IsPainted(*shape, shape->area.min + Vector2{part.x * pixels.x, (1 - part.y) * pixels.y});
}

namespace {

template <class Fits>
std::vector<BoxCollider*> FrontMostFirst(const Fits& fits) {
  std::vector<BoxCollider*> hits = World::FindAll<BoxCollider>();
  std::erase_if(hits, [&](const BoxCollider* collider) {
    return !collider->IsActiveAndEnabled() || collider->object->IsDoomed() || !fits(*collider);
  });
  // The stable sort below keeps this reversed order among equals: of two colliders with the same
  // place, the one found later comes first.
  std::reverse(hits.begin(), hits.end());
  if (hits.size() < 2) return hits;

  // A collider lies as far in front as the front-most thing that is drawn on its object or below.
  const DrawOrder order;
  std::map<const SceneObject*, int> places;
  // Later items overwrite the places of earlier ones, so an object ends with the highest place at
  // or below it: with an icon at 1 and a label at 3, their parent gets 3. Colliders with nothing
  // drawn get 0 and go last.
  for (int place = 1; const DrawOrder::Item& item : order.Items()) {
    for (const SceneObject* above = item.drawable->object; above; above = above->Parent()) places[above] = place;
    ++place;
  }
  std::stable_sort(hits.begin(), hits.end(),
                   [&](const BoxCollider* a, const BoxCollider* b) { return places[a->object] > places[b->object]; });
  return hits;
}

}  // namespace

std::vector<BoxCollider*> BoxCollider::At(Vector2 worldPoint, std::string_view layer) {
  return FrontMostFirst([&](const BoxCollider& collider) {
    return (layer.empty() || collider.object->layer == layer) && collider.Contains(worldPoint);
  });
}

std::vector<BoxCollider*> BoxCollider::AtScreen(Vector2 point) {
  std::map<std::string_view, Vector2> places;  // by layer: to find a camera takes a walk through the world
  return FrontMostFirst([&](const BoxCollider& collider) {
    const auto [place, isNew] = places.try_emplace(collider.object->layer);
    if (isNew) {
      const Camera* camera = Camera::For(*collider.object);
      place->second = camera ? camera->ToWorld(point) : point / Camera::canvasUnits;
    }
    return collider.Contains(place->second);
  });
}
