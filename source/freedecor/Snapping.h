#pragma once

#include <string_view>

#include "engine/Box.h"

// Where a piece of free decoration comes to rest when it is let go.
namespace Snapping {

// By a rule such as "top:out,bottom:in". "in": what sticks out on that side of the area is drawn back.
// "out": what hangs free beyond that side is set against it, like a sofa that falls to the floor. Sideways the
// middle of the piece decides.
Vector2 Settle(std::string_view rule, const Box& area, const Box& piece);

}  // namespace Snapping
