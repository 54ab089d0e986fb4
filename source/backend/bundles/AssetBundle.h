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
  std::string hash = {};                                   // by which it is kept on this device

  // What an archive holds: pictures, sheets with their list of sprites, texts. An empty name when it is no
  // archive, or holds more than a package may.
  static AssetBundle Read(const std::string& name, const std::string& archive);
};
