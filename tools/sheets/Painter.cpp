/*
 * Builds sprites from the layers of their recipes. Paint makes the surface and goes through
 * PaintLayers, PaintLayer and PaintSource, with a detour by PaintChanged where pixels have to be
 * altered; a sprite used as a source leads back into PaintLayers. SizeOf and PaintSource must
 * agree on each kind of source, as a layer is placed by the one and painted by the other. Nothing
 * is cached: drawings and photos are read anew for each use.
 */
#include "Painter.h"

#include <fontconfig/fontconfig.h>

#include <algorithm>
#include <cmath>
#include <fstream>
#include <numbers>
#include <sstream>
#include <stdexcept>

#include "Colours.h"
#include "Drawing.h"
#include "Effects.h"
#include "IconSet.h"
#include "SpriteTable.h"

namespace {

constexpr Size iconSize{128, 128};
constexpr double iconLine = .035 * iconSize.width;
constexpr Colour plum = 0x4A2A5C;
constexpr Colour cream = 0xFFF8E4;
constexpr double fontSize = 100;        // of a text that has not been given a size
constexpr double finer = 3;             // how much larger pictures are painted before their shape is used,
constexpr double largestDetour = 1800;  // as long as they are no larger than this

// Asked in this order by SizeOf and PaintSource, because the kinds overlap: a photo or a text may
// hold a slash too. What fits none of them is the name of a sprite.
bool IsIcon(const std::string& source) { return source.starts_with('@'); }
bool IsText(const std::string& source) { return source.starts_with('='); }
bool IsPhoto(const std::string& source) { return source.ends_with(".png"); }
bool IsDrawing(const std::string& source) { return source.find('/') != std::string::npos; }

void ChooseFont(cairo_t* cairo) {
  cairo_select_font_face(cairo, "Lilita One", CAIRO_FONT_SLANT_NORMAL, CAIRO_FONT_WEIGHT_NORMAL);
  cairo_set_font_size(cairo, fontSize);
}

// White with a plum outline that is a little thicker below.
void PaintText(cairo_t* cairo, const std::string& text) {
  ChooseFont(cairo);
  cairo_set_line_join(cairo, CAIRO_LINE_JOIN_ROUND);
  cairo_set_line_width(cairo, .2 * fontSize);
  for (const double lower : {5., 0.}) {
    cairo_move_to(cairo, 0, .86 * fontSize + lower);
    cairo_text_path(cairo, text.c_str());
    cairo_set_source_rgb(cairo, 0x4A / 255., 0x2A / 255., 0x5C / 255.);
    cairo_stroke_preserve(cairo);
    cairo_set_source_rgb(cairo, 1, 1, 1);
    cairo_fill(cairo);
  }
}

}  // namespace

void Painter::UseFont(const std::string& file) {
  // Else a font that is installed meanwhile would have all fonts looked for anew, and this one forgotten.
  FcConfigSetRescanInterval(nullptr, 0);
  if (!FcConfigAppFontAddFile(nullptr, reinterpret_cast<const FcChar8*>(file.c_str()))) {
    throw std::runtime_error("Cannot read the font " + file);
  }
}

Size Painter::SizeOf(const std::string& source) const {
  if (IsIcon(source)) {
    return iconSize;
  }
  if (IsText(source)) {
    const Surface none(1, 1);
    const Pen pen(none);
    ChooseFont(pen);
    cairo_text_extents_t extents;
    cairo_text_extents(pen, source.c_str() + 1, &extents);
    return {extents.x_advance, fontSize};
  }
  if (IsPhoto(source)) {
    const Surface photo(cairo_image_surface_create_from_png((drawings / source).c_str()));
    return {double(photo.Width()), double(photo.Height())};
  }
  if (IsDrawing(source)) {
    return OpenDrawing(source).GetSize();
  }
  return BoxOf(table.Find(source));
}

Size Painter::BoxOf(const Recipe& recipe) const {
  // Without a box of its own the sprite takes the size of its first layer. Such a recipe needs at
  // least one layer, and its sources must not lead back to itself.
  return recipe.boxWidth > 0 ? Size{recipe.boxWidth, recipe.boxHeight} : SizeOf(recipe.layers.front().source);
}

Size Painter::CanvasSize(const Recipe& recipe) const {
  const Size box = BoxOf(recipe);
  // A given width is that of the box, without the margin: a box of 200 with wide 100 and margin 10
  // becomes 110 on the canvas.
  const double scale = recipe.wide > 0 ? recipe.wide / box.width : recipe.scale;
  return {(box.width + 2 * recipe.margin) * scale, (box.height + 2 * recipe.margin) * scale};
}

Surface Painter::Paint(const Recipe& recipe, int largest) const {
  const Size canvas = CanvasSize(recipe);
  // A canvas of 400 by 100 at 2 pixels per unit would be 800 wide; with a largest of 600 it gets
  // 1.5, and so 600 by 150.
  const double pixels = std::min(recipe.pixels, largest / std::max(canvas.width, canvas.height));
  Surface surface(std::max(1, int(std::lround(canvas.width * pixels))),
                  std::max(1, int(std::lround(canvas.height * pixels))));
  const Pen pen(surface);
  const Size box = BoxOf(recipe);
  cairo_scale(pen, surface.Width() / (box.width + 2 * recipe.margin),
              surface.Height() / (box.height + 2 * recipe.margin));
  cairo_translate(pen, recipe.margin, recipe.margin);
  PaintLayers(pen, recipe);
  return surface;
}

void Painter::PaintLayers(cairo_t* cairo, const Recipe& recipe) const {
  const Size box = BoxOf(recipe);
  for (const Layer& layer : recipe.layers) {
    PaintLayer(cairo, layer, box);
  }
}

void Painter::PaintLayer(cairo_t* cairo, const Layer& layer, Size box) const {
  const Size size = SizeOf(layer.source);
  // Without a size of its own a source is shrunk to fit the box but never enlarged: 200 by 100 in
  // a box of 100 by 100 gets .5.
  double across = std::min({1., box.width / size.width, box.height / size.height});
  double down = across;
  if (layer.width > 0) {
    across = down = layer.width / size.width;
  }
  if (layer.height > 0) {
    down = layer.height / size.height;
    across = layer.width > 0 ? across : down;
  }

  cairo_save(cairo);
  // Clipped before the layer is moved and turned, so the circle stays in the middle of the box.
  if (layer.within > 0) {
    cairo_arc(cairo, box.width / 2, box.height / 2, layer.within, 0, 2 * std::numbers::pi);
    cairo_clip(cairo);
  }
  // The place of the layer's centre; a negative one stands for the middle of the box.
  cairo_translate(cairo, layer.x < 0 ? box.width / 2 : layer.x, layer.y < 0 ? box.height / 2 : layer.y);
  cairo_rotate(cairo, layer.turn * std::numbers::pi / 180);
  cairo_scale(cairo, layer.mirrored ? -across : across, down);
  // The source's centre becomes the origin, so the turn and the mirroring above happen around it.
  cairo_translate(cairo, -size.width / 2, -size.height / 2);
  // Painted as a group, so that overlapping parts do not show through each other when it is faded.
  if (layer.opacity < 100) cairo_push_group(cairo);
  if (IsIcon(layer.source) || layer.rim > 0 || !layer.fill.empty() || !layer.effect.empty()) {
    PaintChanged(cairo, layer, size);
  } else {
    PaintSource(cairo, layer);
  }
  if (layer.opacity < 100) {
    cairo_pop_group_to_source(cairo);
    cairo_paint_with_alpha(cairo, layer.opacity / 100);
  }
  cairo_restore(cairo);
}

void Painter::PaintChanged(cairo_t* cairo, const Layer& layer, Size size) const {
  // The length of three units on the target, whatever the turn, is the number of pixels for one
  // unit here. A source 900 wide gets 2 at most, as 1800 is the limit.
  double pixelWidth = finer, pixelHeight = 0;
  cairo_user_to_device_distance(cairo, &pixelWidth, &pixelHeight);
  const double margin = 12;
  const double pixels =  // for one unit of the source
      std::min(std::hypot(pixelWidth, pixelHeight), largestDetour / std::max(size.width, size.height));
  const Surface surface(int(std::ceil((size.width + 2 * margin) * pixels)),
                        int(std::ceil((size.height + 2 * margin) * pixels)));
  {
    const Pen pen(surface);
    cairo_scale(pen, pixels, pixels);
    cairo_translate(pen, margin, margin);
    PaintSource(pen, layer);
  }
  // Order counts: the effect sees only the source, the plum line then goes round the result, a
  // fill paints over both, and the rim comes last, so it keeps its cream outside them all.
  if (!layer.effect.empty()) {
    ApplyEffect(surface, layer.effect, pixels);
  }
  if (IsIcon(layer.source)) {
    AddOutline(surface, iconLine * pixels, plum);
  }
  if (!layer.fill.empty()) {
    Fill(surface, ParseColour(layer.fill));
  }
  if (layer.rim > 0) {
    AddOutline(surface, layer.rim * pixels, cream);
  }
  // Back from pixels to units, with the margin taken off, so the picture lands where PaintSource
  // would have put it directly.
  cairo_translate(cairo, -margin, -margin);
  cairo_scale(cairo, 1 / pixels, 1 / pixels);
  cairo_set_source_surface(cairo, surface.Get(), 0, 0);
  cairo_paint(cairo);
}

void Painter::ApplyEffect(const Surface& surface, const std::string& effect, double pixelsPerUnit) const {
  if (effect == "grey") {
    MakeGrey(surface);
  } else if (effect == "sketch") {
    MakeSketch(surface);
  } else if (effect == "wanted") {
    MakeWanted(surface, pixelsPerUnit);
  } else {
    MapTones(surface, table.FindTones(effect));
  }
}

void Painter::PaintSource(cairo_t* cairo, const Layer& layer) const {
  if (IsIcon(layer.source)) {
    const Drawing icon(icons.Find(layer.source.substr(1)));
    // Leaves room for the outline on all sides: (128 - 2 * 4.48) / 32 = 3.72 for an icon 32 wide.
    const double scale = (iconSize.width - 2 * iconLine) / icon.GetSize().width;
    cairo_translate(cairo, iconLine, iconLine);
    cairo_scale(cairo, scale, scale);
    icon.Paint(cairo);
  } else if (IsText(layer.source)) {
    PaintText(cairo, layer.source.substr(1));
  } else if (IsPhoto(layer.source)) {
    const Surface photo(cairo_image_surface_create_from_png((drawings / layer.source).c_str()));
    cairo_set_source_surface(cairo, photo.Get(), 0, 0);
    cairo_paint(cairo);
  } else if (IsDrawing(layer.source)) {
    Drawing drawing = OpenDrawing(layer.source);
    Recolour(drawing, layer);
    drawing.Paint(cairo);
  } else {
    // Uses the sprite's box and layers only; its margin, scale and pixels count when it is painted
    // by itself.
    PaintLayers(cairo, table.Find(layer.source));
  }
}

Drawing Painter::OpenDrawing(const std::string& source) const {
  const std::filesystem::path file = drawings / (source + ".svg");
  std::ifstream stream(file);
  if (!stream) throw std::runtime_error("there is no drawing " + file.string());
  std::ostringstream text;
  text << stream.rdbuf();
  return Drawing(text.str());
}

void Painter::Recolour(Drawing& drawing, const Layer& layer) const {
  if (!layer.tones.empty()) {
    std::vector<Change> changes;
    // Collected for one pass, so a colour that has been replaced is not replaced again by the next
    // material.
    for (const auto& [from, to] : layer.tones) changes.emplace_back(table.FindTones(from), table.FindTones(to));
    drawing.Recolour([&](Colour colour) { return ChangeTone(colour, changes); });
  }
  if (layer.fromHue != layer.toHue) {
    drawing.Recolour([&](Colour colour) { return TurnHue(colour, layer.fromHue, layer.toHue); });
  }
}
