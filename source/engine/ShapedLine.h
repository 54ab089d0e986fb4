#pragma once

#include <cstddef>
#include <string>
#include <vector>

// A typed line as it is drawn from the left, and what stands where: letters that join or run from the right don't stand
// in the order in which they were typed.
struct ShapedLine {
  std::string text;
  std::vector<std::size_t> shown;  // by drawn character: which typed one it is, or the first of those that it joins
  std::vector<bool> runsLeft;      // by typed character
};
