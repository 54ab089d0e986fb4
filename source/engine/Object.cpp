/*
 * Counts the references to the Life that an object shares with its Refs and Keeps, and deletes it
 * with the last one. The object holds one of them itself until its destructor.
 */
#include "engine/Object.h"

#include <utility>

void Life::Release() {
  if (--refs == 0) delete this;
}

DeadReference::DeadReference(const Life* life)
    : std::runtime_error(life ? "used after its removal: " + life->name : "used while none is set") {}

Object::Object() : life(new Life{this, 1, 0, {}}) {}

Object::~Object() {
  life->object = nullptr;
  life->Release();
}

void Object::EndLife() {
  // With no reference but the object's own, no one could ask for the name later, so the path isn't
  // built.
  if (life->refs > 1) life->name = Path();
  life->object = nullptr;
}

Keep::Keep(const Object* object) : life(object ? object->GetLife() : nullptr) {
  if (!life) return;
  ++life->refs;
  ++life->keeps;
}

// The old life goes to the other Keep, whose destructor releases it.
Keep& Keep::operator=(Keep&& other) noexcept {
  std::swap(life, other.life);
  return *this;
}

Keep::~Keep() {
  if (!life) return;
  --life->keeps;
  life->Release();
}
