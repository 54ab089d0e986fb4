#pragma once

#include <string>
#include <string_view>

#include "engine/Vector2.h"

class SceneObject;

// Touches and keys, one sample a frame. Positions are canvas units from the middle of the screen.
namespace Input {

enum class Key { Escape, Return, Backspace };  // Backspace repeats while it is held

bool WentDown();
bool IsDown();
Vector2 Position();
// The pointer lies on an interface object that takes touches.
bool IsOverUI();
// The front-most object under the pointer is this one or lies below it.
bool IsOver(const SceneObject& object);
float Wheel();  // turned up is above 0

bool WentDown(Key key);
// One press of Escape does one thing: the first to claim it in a frame gets it.
bool ClaimEscape();
// What was typed since the last frame.
const std::string& Typed();

// The front-most object that would take a tap there: interface first, then the world's colliders.
SceneObject* ObjectAt(Vector2 point);

// While blocked, only objects on the layer "Unblockable" take taps, with all below them, and canvases
// that were added since. Blocking again takes in those of the present moment.
void Block(bool blocked);
bool IsBlocked(const SceneObject& object);

// What the window hands over, or a script in its place; they take effect in the next frame.
void FeedPointer(Vector2 position, bool down);
void FeedKey(Key key, bool down);
void FeedText(std::string_view text);
void FeedWheel(float amount);

// The engine's part of a frame.
void Sample();

}  // namespace Input
