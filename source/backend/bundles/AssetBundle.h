#pragma once

#include <string>
#include <utility>
#include <vector>

struct Sprite;

// A package of the content server.
struct AssetBundle {
  std::string name;
  std::vector<std::pair<std::string, std::string>> texts;  // by path, in the package's order
  std::vector<const Sprite*> sprites;                      // good until the run ends
};
