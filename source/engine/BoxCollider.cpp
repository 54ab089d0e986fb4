#include "engine/BoxCollider.h"

#include <algorithm>
#include <map>

#include "engine/Camera.h"
#include "engine/Classes.h"
#include "engine/DrawOrder.h"
#include "engine/Drawable.h"
#include "engine/Fields.h"
#include "engine/World.h"

static const Registered<BoxCollider> registered;

void BoxCollider::Describe(Fields& f) { f("center", center)("size", size); }

bool BoxCollider::Contains(Vector2 worldPoint) const {
  return Box::Around(center, size).Contains(object->WorldMatrix().Inverse() * worldPoint);
}

namespace {

template <class Fits>
std::vector<BoxCollider*> FrontMostFirst(const Fits& fits) {
  std::vector<BoxCollider*> hits = World::FindAll<BoxCollider>();
  std::erase_if(hits, [&](const BoxCollider* collider) {
    return !collider->IsActiveAndEnabled() || collider->object->IsDoomed() || !fits(*collider);
  });
  std::reverse(hits.begin(), hits.end());
  if (hits.size() < 2) return hits;

  // A collider lies as far in front as the front-most thing that is drawn on its object or below.
  const DrawOrder order;
  std::map<const SceneObject*, int> places;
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
      place->second = camera ? camera->ToWorld(point) : point / 100;
    }
    return collider.Contains(place->second);
  });
}
