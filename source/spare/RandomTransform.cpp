/*
 * Draws a random rotation and scale within the given ranges, once, when the object is created.
 */
#include "spare/RandomTransform.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Random.h"
#include "engine/SceneObject.h"

template struct Registered<RandomTransform>;

void RandomTransform::Describe(Fields& f) {
  f("rotationZ", rotationZ)("scaleX", scaleX)("scaleY", scaleY)("scale", scale);
}

void RandomTransform::OnCreate() {
  const auto draw = [](const FloatRange& range) { return Random::Range(range.min, range.max); };
  // A range without width leaves its property as it is. The drawn angle is added to the rotation
  // that the object already has.
  if (rotationZ.interval() > 0) object->SetLocalRotation(object->LocalRotation() + draw(rotationZ));
  if (scaleX.interval() > 0) object->SetLocalScale({draw(scaleX), object->LocalScale().y});
  if (scaleY.interval() > 0) object->SetLocalScale({object->LocalScale().x, draw(scaleY)});
  // Comes last because it multiplies what the lines above have set: a drawn scaleX of 1.2 and a
  // scale of 0.5 give 0.6.
  if (scale.interval() > 0) object->SetLocalScale(object->LocalScale() * draw(scale));
}
