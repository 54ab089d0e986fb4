/*
 * Hands out copies of a template, which are children of the pool's object. Whether a copy is free
 * is told by its active flag alone, so Take can reuse what anyone has hidden, and it adds a copy
 * when none is free.
 */
#include "engine/ObjectPool.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/SceneObject.h"

template struct Registered<ObjectPool>;

void ObjectPool::Describe(Fields& f) { f("copied", copied); }

ObjectPool* ObjectPool::Make(std::string name, SceneObject* copied, int count, SceneObject* parent) {
  auto* pool = SceneObject::Make(std::move(name), parent)->Add<ObjectPool>();
  pool->copied = copied;
  for (int i = 0; i < count; ++i) pool->AddCopy()->SetActive(false);
  return pool;
}

SceneObject* ObjectPool::AddCopy() { return copied->Copy(object); }

SceneObject* ObjectPool::Take(Vector2 position, float rotation) {
  SceneObject* free = nullptr;
  // A doomed child is also hidden at times, but it is about to go and must not be handed out.
  for (SceneObject* child : object->Children())
    if (!free && !child->IsActive() && !child->IsDoomed()) free = child;
  if (!free) free = AddCopy();
  // Placed while still hidden, so that it doesn't become active at its old place.
  free->SetPosition(position);
  free->SetRotation(rotation);
  free->SetActive(true);
  return free;
}

void ObjectPool::HideAll() {
  for (SceneObject* child : object->Children()) child->SetActive(false);
}
