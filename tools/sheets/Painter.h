#pragma once

#include <cairo.h>

#include <filesystem>
#include <string>

#include "Drawing.h"
#include "Surface.h"

class IconSet;
class SpriteTable;
struct Layer;
struct Recipe;

// Paints the sprites of the table from drawings, icons and text. Several threads may share it.
class Painter {
 public:
  // For all texts. Called first.
  static void UseFont(const std::string& file);

  Painter(const SpriteTable& table, const IconSet& icons, std::filesystem::path drawings)
      : table(table), icons(icons), drawings(std::move(drawings)) {}

  // The sprite's size on the canvas, in canvas units.
  Size CanvasSize(const Recipe& recipe) const;

  // The sprite at its number of pixels per unit, or as large as a sheet allows.
  Surface Paint(const Recipe& recipe, int largest) const;

 private:
  Size BoxOf(const Recipe& recipe) const;
  Size SizeOf(const std::string& source) const;
  Drawing OpenDrawing(const std::string& source) const;
  void Recolour(Drawing& drawing, const Layer& layer) const;
  void PaintLayers(cairo_t* cairo, const Recipe& recipe) const;
  void PaintLayer(cairo_t* cairo, const Layer& layer, Size box) const;
  void PaintChanged(cairo_t* cairo, const Layer& layer, Size size) const;
  void PaintSource(cairo_t* cairo, const Layer& layer) const;
  void ApplyEffect(const Surface& surface, const std::string& effect, double pixelsPerUnit) const;

  const SpriteTable& table;
  const IconSet& icons;
  const std::filesystem::path drawings;
};
