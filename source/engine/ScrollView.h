#pragma once

#include "engine/Box.h"
#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/Pointer.h"
#include "engine/Tween.h"

// Lets players drag a content that is larger than its rectangle.
class ScrollView final : public Component, public IPointerHandler, public IDragHandler {
 public:
  void Describe(Fields& f) override;
  void OnLateFrame() override;
  void OnPointerDown(const PointerEvent&) override;
  void OnDragBegin(const PointerEvent&) override;
  void OnDrag(const PointerEvent&) override;
  void OnDragEnd(const PointerEvent&) override;

  Ref<SceneObject> content;
  bool horizontal = false;
  bool vertical = true;
  // Share of its speed that it keeps each second after a drag.
  float deceleration = 0.135f;
  Vector2 velocity;
  Event<> dragBegan, dragEnded;

  // 0 0 shows the lower left end of the content, 1 1 the upper right one.
  // A content that fits lies at the upper left.
  Vector2 NormalizedPosition() const;
  void SetNormalizedPosition(Vector2 position);
  void Stop();
  // How far down a column is scrolled.
  float ScrolledDown() const;
  // Moves a column until that distance from its top is the first in view, or as near as its end allows. The player's
  // finger ends it.
  void ScrollTo(float fromTop, float seconds = 0.3f);
  // The same to one of the content's rows.
  void ScrollTo(const SceneObject& row, float seconds = 0.3f);
  // Moves the content no further than it takes to see that one of its children whole.
  void Reveal(const SceneObject& child);

 private:
  Box ContentBox() const;
  Box ViewBox() const;
  // The way back into its range, when the content lies outside of it.
  Vector2 WayBack() const;
  void Move(Vector2 way);

  bool dragging = false;
  bool hasMoved = false;  // in this frame, by the finger
  Tween scrolling;
};
