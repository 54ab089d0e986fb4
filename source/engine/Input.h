#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Box.h"

class SceneObject;

// Touches and keys, one sample a frame. Positions are canvas units from the middle of the screen.
namespace Input {

// The first three don't repeat while they are held.
enum class Key {
  Escape,
  Return,
  Tab,
  Backspace,
  Delete,
  Left,
  Right,
  WordLeft,
  WordRight,
  Home,
  End,
  SelectAll,
  Copy,
  Cut,
  Paste
};

bool WentDown();
bool IsDown();
Vector2 Position();
// Where it was pressed since the last frame, up to where it was let go: a quick finger comes far while a slow screen
// shows one.
const std::vector<Vector2>& Path();
// The pointer lies on an interface object that takes touches.
bool IsOverUI();
// The front-most object under the pointer is this one or lies below it.
bool IsOver(const SceneObject& object);
float Wheel();  // turned up is above 0

// One press of Escape does one thing: the first to claim it in a frame gets it.
bool ClaimEscape();

// What was typed: letters or, without any, a key.
struct Stroke {
  std::string text;
  Key key = Key::Escape;
  bool withShift = false;
};
// Those since the last frame, for the first who asks. Tab and Return may lead to another field: what came after them
// waits for the next frame.
std::vector<Stroke> TakeStrokes();

// What an input method hasn't finished yet, and where its own cursor stands in it.
struct Unfinished {
  std::string text;
  int cursor = 0;
};
const Unfinished& UnfinishedText();
// The input method begins anew; what it had counts as it stands.
std::string TakeUnfinished();

// Whoever takes strokes says in each frame where the cursor stands on the screen: input methods work only then, beside
// that place.
void ShowTypingAt(const Box& place);
std::optional<Box> TypingPlace();

// The front-most object that would take a tap there: interface first, then the world's colliders.
SceneObject* ObjectAt(Vector2 point);

// While blocked, only objects on the layer "Unblockable" take taps, with all below them, and canvases
// that were added since. Blocking again takes in those of the present moment.
void Block(bool blocked);
bool IsBlocked(const SceneObject& object);

// What the window hands over, or a script in its place; they take effect in the next frame.
void FeedPointer(Vector2 position, bool down);
void FeedKey(Key key, bool down, bool withShift = false);
void FeedText(std::string_view text);
void FeedUnfinished(Unfinished text);
void FeedWheel(float amount);

// The engine's part of a step. So many steps, this one among them, share what was handed over.
void Sample(int steps);

}  // namespace Input
