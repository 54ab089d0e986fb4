#pragma once

// Where something on the board points, as level files number it.
enum class Direction { Right, Left, Top, Bottom };
