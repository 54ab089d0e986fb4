#pragma once

// The last star that the score of a level has reached.
enum class StarType { None, First, Second, Third };
