// Makes the sprite sheets of the game:
//
//     sheets PICTURES ICONS FONT OUTPUT [PREVIEW]
//
// PICTURES is the folder with sprites.txt and the drawings, ICONS the file of the icon set, FONT the
// one for texts in pictures. OUTPUT gets the sheets and their index, and the same again for each package
// below OUTPUT/packages; PREVIEW gets a PNG for each sprite.

#include <fstream>
#include <iostream>
#include <map>
#include <tuple>

#include "IconSet.h"
#include "InParallel.h"
#include "Painter.h"
#include "SheetWriter.h"
#include "SpriteTable.h"

namespace {

// For each sprite the first one of its group that is the same picture: only that one is painted.
std::vector<size_t> FindFirstNames(const std::vector<Recipe>& recipes) {
  std::map<std::tuple<std::string, std::string, double, double>, size_t> pictures;
  std::vector<size_t> firstNames;
  for (const Recipe& recipe : recipes) {
    const std::tuple picture(recipe.group, recipe.text, recipe.scale, recipe.pixels);
    firstNames.push_back(pictures.emplace(picture, firstNames.size()).first->second);
  }
  return firstNames;
}

PaintedSprite Paint(const Painter& painter, const Recipe& recipe) {
  try {
    return {.surface = painter.Paint(recipe, SheetWriter::largestSprite), .solid = recipe.solid};
  } catch (const std::exception& error) {
    throw std::runtime_error("Sprite \"" + recipe.name + "\": " + error.what());
  }
}

void WriteIndexLine(std::ostream& stream, const Recipe& recipe, const PaintedSprite& sprite, Size size) {
  stream << recipe.name << ' ' << sprite.sheet << ' ' << sprite.x << ' ' << sprite.y << ' ' << sprite.surface->Width()
         << ' ' << sprite.surface->Height() << ' ' << size.width << ' ' << size.height;
  for (const double border : recipe.slice) {
    stream << ' ' << border;
  }
  stream << '\n';
}

// The folder and the group of a sheet.
using Place = std::pair<std::filesystem::path, std::string>;

std::filesystem::path FolderOf(const Recipe& recipe, const std::filesystem::path& output) {
  return recipe.package.empty() ? output : output / "packages" / recipe.package;
}

void MakeSheets(const std::filesystem::path& pictures, const std::filesystem::path& iconFile,
                const std::filesystem::path& output, const std::filesystem::path& preview) {
  const SpriteTable table(pictures / "sprites.txt");
  const std::vector<Recipe>& recipes = table.Recipes();
  const IconSet icons(iconFile, table.Icons());
  const Painter painter(table, icons, pictures);

  const std::vector<size_t> firstNames = FindFirstNames(recipes);
  std::vector<PaintedSprite> sprites(recipes.size());
  InParallel(recipes.size(), [&](size_t i) {
    if (firstNames[i] == i) {
      sprites[i] = Paint(painter, recipes[i]);
    }
  });

  std::map<Place, std::vector<PaintedSprite*>> groups;
  for (size_t i = 0; i < recipes.size(); ++i) {
    if (firstNames[i] == i) {
      groups[{FolderOf(recipes[i], output), recipes[i].group}].push_back(&sprites[i]);
    }
    if (!preview.empty()) {
      cairo_surface_write_to_png(sprites[firstNames[i]].surface->Get(), (preview / (recipes[i].name + ".png")).c_str());
    }
  }
  std::filesystem::remove_all(output);
  std::map<std::filesystem::path, std::ofstream> indexes;
  for (const auto& [place, its] : groups) {
    std::filesystem::create_directories(place.first);
    if (std::ofstream& index = indexes[place.first]; !index.is_open()) {
      index.open(place.first / "sprites.txt");
      index << "# name sheet x y width height unitWidth unitHeight left bottom right top\n";
    }
  }
  const std::vector<std::pair<Place, std::vector<PaintedSprite*>>> sheets(groups.begin(), groups.end());
  InParallel(sheets.size(), [&](size_t i) {
    const auto& [folder, group] = sheets[i].first;
    SheetWriter(folder, group).Write(sheets[i].second);
  });

  for (size_t i = 0; i < recipes.size(); ++i) {
    WriteIndexLine(indexes[FolderOf(recipes[i], output)], recipes[i], sprites[firstNames[i]],
                   painter.CanvasSize(recipes[i]));
  }
  for (auto& [folder, index] : indexes) {
    if (!index.flush()) {
      throw std::runtime_error("Cannot write the index of the sprites in " + folder.string());
    }
  }
}

}  // namespace

int main(int count, char** arguments) {
  if (count < 5) {
    std::cerr << "Usage: sheets PICTURES ICONS FONT OUTPUT [PREVIEW]\n";
    return 2;
  }
  try {
    Painter::UseFont(arguments[3]);
    MakeSheets(arguments[1], arguments[2], arguments[4], count > 5 ? arguments[5] : "");
  } catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 1;
  }
  return 0;
}
