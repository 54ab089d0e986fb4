/*
 * Reads asset texts and lists asset folders, turning resource paths without endings into files
 * below the asset folder, and file names back into such paths.
 */
#include "engine/Resources.h"

#include <filesystem>

#include "engine/Files.h"
#include "engine/Sprite.h"

namespace Resources {

std::optional<std::string> Text(std::string_view path) {
  const std::string file = Files::Below(Files::Assets(), path);
  if (file.empty()) return {};
  // The first ending that can be read wins: with a .txt and a .json of the same name, the .txt is
  // returned.
  for (const char* ending : {".txt", ".json", ".xml"})
    if (auto text = Files::Read(file + ending)) return text;
  return {};
}

std::vector<std::string> List(std::string_view folder) {
  std::vector<std::string> paths;
  const std::string root = Files::Below(Files::Assets(), folder);
  if (root.empty()) return paths;
  for (const std::string& name : Files::List(root))
    if (std::filesystem::is_regular_file(root + "/" + name))
      paths.push_back(std::string(folder) + "/" + std::filesystem::path(name).stem().string());
  return paths;
}

std::vector<const Sprite*> Sprites(std::string_view group) { return Sprite::AllOn(group); }

}  // namespace Resources
