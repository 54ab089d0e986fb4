#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct Sprite;

// What the game came with, by resource path and without file ending: "Texts/English". Paths never
// lead out of the asset folder.
namespace Resources {

std::optional<std::string> Text(std::string_view path);
// Resource paths of the files in a folder.
std::vector<std::string> List(std::string_view folder);
// All sprites of a group of the table, on however many sheets.
std::vector<const Sprite*> Sprites(std::string_view group);

}  // namespace Resources
