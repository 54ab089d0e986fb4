/*
 * Scrolls by shifting the content's anchored position, whether a finger, the wheel, a tween or
 * leftover speed asks for it. Drag events move the content at once and keep a smoothed velocity;
 * OnLateFrame lets that run out after the drag and draws the content back into range. WayBack is
 * the shared measure of how far out of range it lies.
 */
#include "engine/ScrollView.h"

#include <algorithm>
#include <cmath>

#include "engine/Classes.h"
#include "engine/Clock.h"
#include "engine/Fields.h"
#include "engine/Input.h"
#include "engine/LayoutGroup.h"
#include "engine/Rectangle.h"
#include "engine/SceneObject.h"

template struct Registered<ScrollView>;

namespace {
constexpr float wheelStep = 120;
constexpr float returnSpeed = 12;             // shares of the way back a second
constexpr float keptByRestingFinger = 1e-9f;  // of the speed, each second: a tenth of one is a rest already
}  // namespace

void ScrollView::Describe(Fields& f) {
  f("content", content)("horizontal", horizontal)("vertical", vertical)("deceleration", deceleration);
}

Box ScrollView::ViewBox() const { return object->Rect()->LocalBox(); }

// In the space of the content's parent. It compares with ViewBox only while the content is a
// direct child of this object.
Box ScrollView::ContentBox() const {
  const Box box = content->Rect()->LocalBox();
  const Vector2 at = content->LocalPosition(), scale = content->LocalScale();
  return {at + box.min * scale, at + box.max * scale};
}

void ScrollView::Move(Vector2 way) {
  content->Rect()->anchoredPosition += Vector2{horizontal ? way.x : 0, vertical ? way.y : 0};
}

Vector2 ScrollView::NormalizedPosition() const {
  const Box view = ViewBox(), box = ContentBox();
  const Vector2 hidden = box.Size() - view.Size(), before = view.min - box.min;
  return {hidden.x > 0 ? before.x / hidden.x : 0, hidden.y > 0 ? before.y / hidden.y : 1};
}

void ScrollView::SetNormalizedPosition(Vector2 position) {
  const Vector2 hidden = ContentBox().Size() - ViewBox().Size();
  // The content moves against the position: with 600 units hidden, going from 1 to 0 in height
  // lifts it by 600.
  Move((NormalizedPosition() - position) * Vector2{std::max(hidden.x, 0.f), std::max(hidden.y, 0.f)});
  Move(WayBack());
}

Vector2 ScrollView::WayBack() const {
  const Box view = ViewBox(), box = ContentBox();
  const Vector2 toMin = view.min - box.min, toMax = view.max - box.max;
  const bool fitsX = box.Size().x <= view.Size().x, fitsY = box.Size().y <= view.Size().y;
  // For content larger than the view, toMax is below toMin, as clamp needs. A view from 0 to 400
  // and content from 50 to 1050 give -650 and -50, so the way back is -50. Content that fits is
  // held at the left and the top instead.
  return {fitsX ? toMin.x : std::clamp(0.f, toMax.x, toMin.x), fitsY ? toMax.y : std::clamp(0.f, toMax.y, toMin.y)};
}

void ScrollView::Stop() {
  velocity = {};
  scrolling.Kill();
}

float ScrollView::ScrolledDown() const { return ContentBox().max.y - ViewBox().max.y; }

void ScrollView::ScrollTo(float fromTop, float seconds) {
  Stop();
  const float hidden = std::max(0.f, ContentBox().Size().y - ViewBox().Size().y);
  // With 600 hidden and 100 scrolled, a wish for 800 is cut to 600 and the content rises by 500.
  const float way = std::clamp(fromTop, 0.f, hidden) - ScrolledDown();
  const float to = content->Rect()->anchoredPosition.y + way;
  if (seconds <= 0)
    content->Rect()->anchoredPosition.y = to;
  else
    scrolling = TweenAnchoredY(content, to, seconds).Ease(Ease::InOutSine).RealTime();
}

void ScrollView::ScrollTo(const SceneObject& row, float seconds) {
  // The row's position is read next, so the column must be laid out first.
  if (auto* column = content->Get<LayoutGroup>()) column->LayOutNow();
  const float top = row.LocalPosition().y + row.Rect()->LocalBox().max.y * row.LocalScale().y;
  ScrollTo(content->Rect()->LocalBox().max.y - top, seconds);
}

void ScrollView::Reveal(const SceneObject& child) {
  Stop();
  const Vector2 at = content->LocalPosition(), scale = content->LocalScale();
  const Box own = child.Rect()->LocalBox(), view = ViewBox();
  const Vector2 low = at + (child.LocalPosition() + own.min * child.LocalScale()) * scale,
                high = at + (child.LocalPosition() + own.max * child.LocalScale()) * scale;
  // An edge already in view adds nothing: a child that sticks out 30 on the left moves the content
  // 30 to the right.
  Move({std::max(0.f, view.min.x - low.x) - std::max(0.f, high.x - view.max.x),
        std::max(0.f, view.min.y - low.y) - std::max(0.f, high.y - view.max.y)});
}

void ScrollView::OnPointerDown(const PointerEvent&) { Stop(); }

void ScrollView::OnDragBegin(const PointerEvent&) {
  if (!content) return;
  dragging = true;
  dragBegan();
}

void ScrollView::OnDrag(const PointerEvent& event) {
  if (!dragging || !content) return;
  // Outside its range the content follows half as far.
  const Vector2 back = WayBack();
  // Opposite signs mean that the finger pulls further out: with a way back of -50, a drag of 20
  // moves 10, while one of -20 counts whole.
  const Vector2 way{back.x * event.delta.x < 0 ? event.delta.x / 2 : event.delta.x,
                    back.y * event.delta.y < 0 ? event.delta.y / 2 : event.delta.y};
  Move(way);
  hasMoved = true;
  if (Clock::RealFrameTime() > 0) velocity = Lerp(velocity, way / Clock::RealFrameTime(), 0.5f);
}

void ScrollView::OnDragEnd(const PointerEvent&) {
  // A drag that began without content was never taken up, so it raises no end either.
  if (!std::exchange(dragging, false)) return;
  dragEnded();
}

void ScrollView::OnLateFrame() {
  if (!content) return;
  if (dragging) {
    // Without a move in this frame the speed fades, so a finger that rests before it lifts doesn't
    // fling the content. After a tenth of a second about an eighth is left, at any frame rate.
    if (!std::exchange(hasMoved, false)) velocity *= std::pow(keptByRestingFinger, Clock::RealFrameTime());
    return;
  }
  if (Input::Wheel() != 0 && Input::IsOver(*object)) {
    Move(Vector2{1, -1} * Input::Wheel() * wheelStep);
    Move(WayBack());
  }
  const float seconds = Clock::RealFrameTime();
  Move(velocity * seconds);
  velocity *= std::pow(deceleration, seconds);
  if (velocity.Length() < 10) velocity = {};
  const Vector2 back = WayBack();
  if (back == Vector2()) return;
  velocity *= std::max(0.f, 1 - 2 * returnSpeed * seconds);
  // At 60 frames a second this covers a fifth of the way each frame. The cap keeps a long frame
  // from overshooting, and the last half unit is taken whole so that the return ends.
  Move(back.Length() < 0.5f ? back : back * std::min(1.f, returnSpeed * seconds));
}
