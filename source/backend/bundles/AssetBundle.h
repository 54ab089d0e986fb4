#pragma once

#include <memory>
#include <string>
#include <utility>
#include <vector>

struct Sprite;

// A package of the content server: a zip archive of files.
struct AssetBundle {
  std::string name;
  std::vector<std::pair<std::string, std::string>> texts;  // by path, in the package's order
  std::vector<const Sprite*> sprites;                      // good until the run ends
  std::vector<std::shared_ptr<const void>> pictures = {};  // what they are drawn from

  // What an archive holds; an empty name when it is none, or holds more than a package may.
  static AssetBundle Read(const std::string& name, const std::string& archive);
};
