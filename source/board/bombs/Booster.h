#pragma once

// Kinds of bombs, as level files and rewards name them. Each stands for one chip template.
enum class Booster { Battery, Bomb, HorizontalRocket, VerticalRocket, Random };
