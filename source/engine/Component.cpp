/*
 * Sets a component's flags first and then tells World.
 */
#include "engine/Component.h"

#include "engine/World.h"

bool Component::IsActiveAndEnabled() const { return enabled && object && object->IsActiveInTree(); }

void Component::SetEnabled(bool on) {
  enabled = on;
  // Before Created, only the flag changes.
  if (object && stage == Stage::Created) World::UpdateOn(this);
}

void Component::Destroy() {
  // World hears of each component once, however often this is called.
  if (isDoomed) return;
  isDoomed = true;
  World::Doomed(this);
}

std::string Component::Path() const { return object ? object->Path() : "component"; }
