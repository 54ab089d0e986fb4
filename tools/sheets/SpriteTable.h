#pragma once

#include <array>
#include <filesystem>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "Colours.h"

// One drawing, icon, text or earlier sprite inside a picture. Measures are those of the picture.
struct Layer {
  std::string source;     // "folder/file", "@icon", "=text" or the name of a sprite further up
  double width = 0;       // 0: its own width, or less where the picture is smaller
  double height = 0;      // 0: in proportion
  double x = -1, y = -1;  // its centre; -1: the middle of the picture
  double turn = 0;        // degrees, clockwise
  double opacity = 100;   // per cent
  double within = 0;      // radius of a disc in the middle of the picture that cuts it; 0: none
  double rim = 0;         // width of a cream edge around it
  bool mirrored = false;
  std::vector<std::pair<std::string, std::string>> tones;  // the second of each pair replaces the first
  double fromHue = 0, toHue = 0;                           // degrees: colours near the first are turned to the second
  std::string fill;                                        // a colour for the whole shape
  std::string effect;  // "grey", "sketch", "wanted", or the tones that replace its own
};

// How one sprite is made: layers in a box, and how large that box is on the canvas.
struct Recipe {
  std::string name, group;
  std::string package;  // empty for what the game comes with
  std::string text;     // what the table says about it
  std::vector<Layer> layers;
  double boxWidth = 0, boxHeight = 0;  // 0: the size of the first layer
  double margin = 0;                   // added to each side of the box
  double wide = 0;                     // canvas units without the margin; 0: the box times `scale`
  double scale = 1;                    // canvas units for one unit of the drawing
  double pixels = 1.5;                 // for one canvas unit
  std::array<double, 4> slice{};       // left, bottom, right and top borders that keep their size
  bool solid = false;                  // it meets its neighbours without a gap
};

// The table of all sprites, read from a text file. Errors name the file and the line.
class SpriteTable {
 public:
  explicit SpriteTable(const std::filesystem::path& file) { Add(file); }
  // Adds those of another file, which may build on the sprites before.
  void Add(const std::filesystem::path& file);

  const std::vector<Recipe>& Recipes() const { return recipes; }
  const Recipe& Find(const std::string& name) const;
  const Tones& FindTones(const std::string& name) const;
  // Names of all icons that they are made of.
  std::set<std::string> Icons() const;

 private:
  void ReadEntry(const std::string& entry);
  void ReadSprite(const std::string& name, const std::string& text);
  static void ReadPicture(const std::string& text, Recipe& recipe);

  std::vector<Recipe> recipes;
  std::map<std::string, size_t> places;
  std::map<std::string, Tones> tones;
  Recipe group;  // what the sprites of the current group have in common
};
