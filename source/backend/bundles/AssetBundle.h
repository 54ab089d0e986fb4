#pragma once

#include <string>
#include <utility>
#include <vector>

// A package of the content server.
struct AssetBundle {
  std::string name;
  std::vector<std::pair<std::string, std::string>> texts;  // by path, in the package's order
};
