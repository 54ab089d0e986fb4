/*
 * Turns what was handed over into one state per step and tells the scene's handlers about it. The
 * Feed functions store pointer samples, strokes and wheel turns; Sample then takes them, finds the
 * object under the pointer and runs hover, press, drag and release in that order. Queries such as
 * WentDown and Path read what the last Sample left, while ClaimEscape and TakeStrokes also empty
 * it for later callers in the same frame.
 */
#include "engine/Input.h"

#include <algorithm>
#include <deque>
#include <set>

#include "engine/Ambience.h"
#include "engine/BoxCollider.h"
#include "engine/Callback.h"
#include "engine/Camera.h"
#include "engine/Canvas.h"
#include "engine/DrawOrder.h"
#include "engine/Drawable.h"
#include "engine/Pointer.h"
#include "engine/RunState.h"
#include "engine/World.h"

namespace Input {
namespace {

constexpr float dragStartsAfter = 20;  // canvas units

struct PointerSample {
  Vector2 position;
  bool down;
};

struct State {
  std::deque<PointerSample> fedPointer;
  Vector2 position;
  Vector2 delta;
  std::vector<Vector2> path;
  bool isDown = false;
  bool wentDown = false;
  bool wentUp = false;

  std::set<Key> heldKeys;
  bool escapeWentDown = false;
  std::deque<Stroke> fedStrokes;
  std::vector<Stroke> strokes;
  Unfinished unfinished;
  std::optional<Box> typingPlace;
  bool typingRests = false;  // until the window has ended what an input method had begun
  float wheel = 0, fedWheel = 0;

  Ref<SceneObject> hovered;
  Ref<SceneObject> entered;  // has the pointer over it and knows it
  Ref<SceneObject> pressed;  // gets the click, if the pointer is released over it
  Ref<SceneObject> touched;  // lay under the pointer when it went down
  Ref<SceneObject> dragged;
  Vector2 downAt;
  // Set by a press and cleared once the pointer gets far enough, so each press looks for a drag
  // handler at most once.
  bool mayDrag = false;

  bool blocked = false;
  std::vector<Ref<Canvas>> blockedCanvases;
};
RunState<State> state;

// --- Who gets an event

bool Wants(const IPointerHandler& handler) { return handler.WantsPointer(); }
bool Wants(const IDragHandler& handler) { return handler.WantsDrag(); }

template <class Handler>
std::vector<Handler*> HandlersOn(const SceneObject& object) {
  std::vector<Handler*> handlers = object.GetAll<Handler>();
  std::erase_if(handlers, [](Handler* handler) {
    return !dynamic_cast<Component*>(handler)->IsActiveAndEnabled() || !Wants(*handler);
  });
  return handlers;
}

// The object itself or the first one above it that has a handler.
template <class Handler>
SceneObject* TakerFrom(SceneObject* object) {
  while (object && HandlersOn<Handler>(*object).empty()) object = object->Parent();
  return object;
}

// Gives the place twice: in canvas units and as the object's world sees it, through its camera.
// Without a camera, as for objects on a screen canvas, the canvas units are just divided.
PointerEvent EventFor(const SceneObject& object) {
  const Camera* camera = Canvas::IsOnScreen(object) ? nullptr : Camera::For(object);
  const Vector2 at = state->position;
  return {at, camera ? camera->ToWorld(at) : at / Camera::canvasUnits, state->delta};
}

template <class Handler>
void Tell(const Ref<SceneObject>& object, void (Handler::*what)(const PointerEvent&)) {
  if (!object) return;
  const PointerEvent event = EventFor(*object);
  for (Handler* handler : HandlersOn<Handler>(*object))
    Guard(dynamic_cast<Component*>(handler), "pointer handler", [&] { (handler->*what)(event); });
}

// --- The pointer's part of a frame

// One press or release a step: a quick tap between two frames is not lost. The steps share what the finger did.
void TakePointer(int steps) {
  const Vector2 before = state->position;
  state->wentDown = state->wentUp = false;
  state->path.clear();
  // What is left for the later steps: six samples in three steps leave 4, then 2, then 0. A press
  // or release ends the loop sooner, and the rest waits. There must be at least 1 step, since the
  // number divides.
  const std::size_t later = state->fedPointer.size() * (steps - 1) / steps;
  while (state->fedPointer.size() > later && !state->wentDown && !state->wentUp) {
    const PointerSample sample = state->fedPointer.front();
    state->fedPointer.pop_front();
    state->position = sample.position;
    state->wentDown = sample.down && !state->isDown;
    state->wentUp = !sample.down && state->isDown;
    state->isDown = sample.down;
    if (state->isDown || state->wentUp) state->path.push_back(state->position);
  }
  // A resting finger sends nothing new; its place is added so that the path is never empty while
  // the pointer is down.
  if (state->isDown && state->path.empty()) state->path.push_back(state->position);
  // A new touch may land anywhere, so the way from the last one doesn't count as movement.
  state->delta = state->wentDown ? Vector2{} : state->position - before;
}

void TakeFedStrokes() {
  state->strokes.clear();
  state->escapeWentDown = false;
  // Of the letter a, Tab and the letter b, this step takes the first two, and b stays queued for
  // the next.
  for (bool mayLeadOn = false; !state->fedStrokes.empty() && !mayLeadOn;) {
    Stroke stroke = std::move(state->fedStrokes.front());
    state->fedStrokes.pop_front();
    mayLeadOn = stroke.text.empty() && (stroke.key == Key::Tab || stroke.key == Key::Return);
    // A stroke of text has Escape as its key by default, so only one without text is a real
    // Escape. It goes to ClaimEscape and not among the strokes.
    if (stroke.text.empty() && stroke.key == Key::Escape)
      state->escapeWentDown = true;
    else
      state->strokes.push_back(std::move(stroke));
  }
}

void TellHover() {
  SceneObject* now = TakerFrom<IPointerHandler>(state->hovered);
  // Going from one plain child of a taker to another ends here, without an exit and enter in
  // between.
  if (now == state->entered) return;
  Tell(state->entered, &IPointerHandler::OnPointerExit);
  state->entered = now;
  Tell(state->entered, &IPointerHandler::OnPointerEnter);
}

void Press() {
  // Kept beside pressed because the drag may go to another object than the click: in a scroll view
  // a button gets the press, the view the drag.
  state->touched = state->hovered;
  state->pressed = TakerFrom<IPointerHandler>(state->hovered);
  state->dragged = nullptr;
  state->downAt = state->position;
  state->mayDrag = true;
  Tell(state->pressed, &IPointerHandler::OnPointerDown);
}

void Drag() {
  // Measured from where the pointer went down, so slow movement adds up over frames.
  if (state->mayDrag && Distance(state->position, state->downAt) > dragStartsAfter) {
    state->mayDrag = false;
    state->dragged = TakerFrom<IDragHandler>(state->touched);
    // What lies in a scroll view is no longer pressed once the view moves.
    if (state->dragged && state->dragged != state->pressed)
      Tell(std::exchange(state->pressed, nullptr), &IPointerHandler::OnPointerUp);
    Tell(state->dragged, &IDragHandler::OnDragBegin);
  }
  if (state->delta != Vector2()) Tell(state->dragged, &IDragHandler::OnDrag);
}

void Release() {
  const Ref<SceneObject> pressed = std::exchange(state->pressed, nullptr);
  Tell(pressed, &IPointerHandler::OnPointerUp);
  // A drag taken by another object has already emptied pressed, so it ends without a click.
  if (pressed && TakerFrom<IPointerHandler>(state->hovered) == pressed) Tell(pressed, &IPointerHandler::OnClick);
  Tell(std::exchange(state->dragged, nullptr), &IDragHandler::OnDragEnd);
}

// --- Hits

bool IsUnblockable(const SceneObject* object) {
  while (object && object->layer != "Unblockable") object = object->Parent();
  return object;
}

SceneObject* InterfaceObjectAt(Vector2 point) {
  const DrawOrder order;
  // From the last drawn to the first, so the front-most wins. Blocked objects are passed over and
  // let the tap through to what lies behind them.
  for (auto item = order.Items().rbegin(); item != order.Items().rend(); ++item)
    if (item->takesTouches && !IsBlocked(*item->drawable->object) && DrawOrder::Covers(*item, point))
      return item->drawable->object;
  return nullptr;
}

SceneObject* WorldObjectAt(Vector2 point) {
  for (BoxCollider* collider : BoxCollider::AtScreen(point))
    if (!IsBlocked(*collider->object)) return collider->object;
  return nullptr;
}

}  // namespace

bool WentDown() { return state->wentDown; }
bool IsDown() { return state->isDown; }
Vector2 Position() { return state->position; }
const std::vector<Vector2>& Path() { return state->path; }
bool IsOver(const SceneObject& object) { return state->hovered && state->hovered->IsBelow(&object); }
bool IsOverUI() { return state->hovered && state->hovered->GetAbove<Canvas>(); }
float Wheel() { return state->wheel; }

bool ClaimEscape() { return std::exchange(state->escapeWentDown, false); }
std::vector<Stroke> TakeStrokes() { return std::exchange(state->strokes, {}); }
const Unfinished& UnfinishedText() { return state->unfinished; }

std::string TakeUnfinished() {
  // If there was text, ShowTypingAt has no effect until the next FeedUnfinished, and as Sample
  // resets the place, there is none in the frames between.
  state->typingRests = !state->unfinished.text.empty();
  return std::exchange(state->unfinished, {}).text;
}

void ShowTypingAt(const Box& place) {
  if (!state->typingRests) state->typingPlace = place;
}

std::optional<Box> TypingPlace() { return state->typingPlace; }

SceneObject* ObjectAt(Vector2 point) {
  SceneObject* object = InterfaceObjectAt(point);
  return object ? object : WorldObjectAt(point);
}

void Block(bool blocked) {
  state->blocked = blocked;
  state->blockedCanvases.clear();
  if (blocked)
    for (Canvas* canvas : World::FindAll<Canvas>(true)) state->blockedCanvases.push_back(canvas);
}

bool IsBlocked(const SceneObject& object) {
  if (!state->blocked || IsUnblockable(&object)) return false;
  // A canvas that isn't in the list came after Block and stays free; an object without a canvas,
  // as in the world, is blocked.
  const auto* canvas = object.GetAbove<Canvas>();
  const auto& blocked = state->blockedCanvases;
  return !canvas || std::find(blocked.begin(), blocked.end(), canvas) != blocked.end();
}

void FeedPointer(Vector2 position, bool down) { state->fedPointer.push_back({position, down}); }
void FeedKey(Key key, bool down, bool withShift) {
  // Relies on the order of Key: a held Backspace gives a stroke for each report, a held Return
  // only for the first.
  const bool isHeld = state->heldKeys.contains(key), repeats = key > Key::Tab;
  if (down && (!isHeld || repeats)) state->fedStrokes.push_back({{}, key, withShift});
  if (down)
    state->heldKeys.insert(key);
  else
    state->heldKeys.erase(key);
}

void FeedText(std::string_view text) {
  if (!text.empty()) state->fedStrokes.push_back({std::string(text)});
}

void FeedUnfinished(Unfinished text) {
  state->unfinished = std::move(text);
  state->typingRests = false;
}
void FeedWheel(float amount) { state->fedWheel += amount; }

void Sample(int steps) {
  TakeFedStrokes();
  state->typingPlace.reset();
  state->wheel = std::exchange(state->fedWheel, 0);

  // Asked before TakePointer empties the queue. A pointer that is held down counts as news even
  // while it rests.
  const bool isNews = !state->fedPointer.empty() || state->isDown || state->wheel != 0;
  TakePointer(steps);
  // TakePointer has to run before this return, or the press, release and movement of the last step
  // would stay.
  if (!isNews) return;
  Ambience::Wake();
  state->hovered = ObjectAt(state->position);
  TellHover();
  if (state->wentDown) Press();
  // Drag also runs in the step of the release, so a quick flick still begins its drag and moves
  // before OnDragEnd.
  if (state->isDown || state->wentUp) Drag();
  if (state->wentUp) Release();
}

}  // namespace Input
