#pragma once

#include "engine/Box.h"
#include "engine/Component.h"

// The place of an interface object: anchored to its parent's rectangle, so that it follows when the
// screen or the parent changes its size. Sizes are canvas units.
class Rectangle final : public Component {
 public:
  void Describe(Fields& f) override;

  // Where the corners hang on the parent: 0 0 is its lower left corner, 1 1 its upper right one.
  Vector2 anchorMin{0.5f, 0.5f};
  Vector2 anchorMax{0.5f, 0.5f};
  // The point that position, rotation and scale refer to.
  Vector2 pivot{0.5f, 0.5f};
  // From the anchors' point to the pivot.
  Vector2 anchoredPosition;
  // The size, less what the anchors span.
  Vector2 sizeDelta;

  Vector2 Size() const;
  void SetSize(Vector2 size);
  // Corners around the pivot, in the object's own units.
  Box LocalBox() const;

  // For the object: its place relative to the parent's pivot.
  Vector2 LocalPosition() const { return AnchorPoint() + anchoredPosition; }
  void SetLocalPosition(Vector2 position) { anchoredPosition = position - AnchorPoint(); }

 private:
  Box ParentBox() const;
  Vector2 AnchorPoint() const;
};
