#pragma once

#include <string>

#include "engine/Component.h"
#include "engine/Vector2.h"

// Copies of one template, kept below its object and handed out again and again. A copy is free while
// it is hidden: hide it to give it back.
class ObjectPool final : public Component {
 public:
  void Describe(Fields& f) override;

  // An object with a pool of hidden copies, all made at once.
  static ObjectPool* Make(std::string name, SceneObject* copied, int count, SceneObject* parent = nullptr);

  // Shows a free copy at a place of the world, or a new one when all are out.
  SceneObject* Take(Vector2 position, float rotation = 0);
  void HideAll();

 private:
  SceneObject* AddCopy();
  Ref<SceneObject> copied;
};
