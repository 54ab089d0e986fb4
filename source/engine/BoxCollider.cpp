#include "engine/BoxCollider.h"

#include <algorithm>

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/World.h"

static const Registered<BoxCollider> registered;

void BoxCollider::Describe(Fields& f) { f("center", center)("size", size); }

bool BoxCollider::Contains(Vector2 worldPoint) const {
  return Box::Around(center, size).Contains(object->WorldMatrix().Inverse() * worldPoint);
}

std::vector<BoxCollider*> BoxCollider::At(Vector2 worldPoint, std::string_view layer) {
  std::vector<BoxCollider*> hits = World::FindAll<BoxCollider>();
  std::erase_if(hits, [&](const BoxCollider* collider) {
    return !collider->IsActiveAndEnabled() || collider->object->IsDoomed() ||
           (!layer.empty() && collider->object->layer != layer) || !collider->Contains(worldPoint);
  });
  std::reverse(hits.begin(), hits.end());
  return hits;
}
