#pragma once

#include <string_view>

#include "engine/Box.h"

// Where a piece of free decoration comes to rest when it is let go.
namespace Snapping {

// By a rule such as "top:out,bottom:in". "in": what sticks out on that side of the area is drawn back.
// "out": what hangs free beyond that side is set against it, like a sofa that falls to the floor.
Vector2 Settle(std::string_view rule, const Box& area, const Box& piece);

// Out from under a button at the lower edge of the screen: above it or beside it, whichever is nearer.
Vector2 Clear(const Box& button, const Box& piece);

// Out from behind a row at the lower edge of the screen, so far above it that a finger finds the piece. One that sticks
// out beside it stays.
Vector2 LookOut(const Box& row, const Box& piece);

}  // namespace Snapping
