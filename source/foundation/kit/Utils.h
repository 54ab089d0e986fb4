#pragma once

#include <string>
#include <string_view>
#include <vector>

class SceneObject;

// Small helpers of the board; those for sides and lists stand in Side.h and Collections.h.
namespace Utils {

// Puts the arguments where the text says {0}, {1} and so on.
std::string FormatText(std::string_view format, const std::vector<std::string>& arguments);

// In the middle of its parent, upright and in its own size.
void Reset(SceneObject* object);

}  // namespace Utils
