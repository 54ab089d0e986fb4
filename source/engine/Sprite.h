#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Box.h"

class PackedSheet;
class Texture;

// A picture on a sheet, or a whole texture. Lives as long as the program, or as the texture that it
// was made from.
struct Sprite {
  std::string name;
  std::string sheet;
  const Texture* texture = nullptr;  // in place of a sheet
  Box area;                          // on either, in pixels from the upper left corner
  Vector2 size;                      // in canvas units; 100 are a world unit
  Vector2 pivot{0.5f, 0.5f};
  // Fixed sides when it is stretched (nine-slice), in canvas units: left, bottom, right, top.
  Vector2 borderMin, borderMax;

  bool IsSliced() const { return borderMin != Vector2() || borderMax != Vector2(); }

  // The sprite of that name on the sheets, or none.
  static const Sprite* Find(std::string_view name);
  static std::vector<const Sprite*> AllOn(std::string_view group);
  // A sheet with all its pictures; without a size when there is none.
  static PackedSheet ReadSheet(const std::string& sheet);
  // Keeps one that came in a package until the run ends, and gives it a name; none when the file is no sheet.
  static std::string AddSheet(std::string file);
};
