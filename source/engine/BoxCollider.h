#pragma once

#include <string_view>
#include <vector>

#include "engine/Box.h"
#include "engine/Component.h"

struct Sprite;

// The area in which an object of the world can be tapped.
class BoxCollider final : public Component {
 public:
  void Describe(Fields& f) override;

  Vector2 center;  // in the object's own units
  Vector2 size{1, 1};
  const Sprite* shape = nullptr;  // fills the area; where it is transparent, what lies behind is tapped

  bool Contains(Vector2 worldPoint) const;
  // Those that can be tapped there, front-most first; an empty layer means all.
  static std::vector<BoxCollider*> At(Vector2 worldPoint, std::string_view layer = {});
  // The same for a point of the screen, as each one's camera sees it.
  static std::vector<BoxCollider*> AtScreen(Vector2 point);
};
