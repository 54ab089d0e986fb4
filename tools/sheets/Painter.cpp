#include "Painter.h"

#include <librsvg/rsvg.h>

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <fstream>
#include <map>
#include <memory>
#include <numbers>
#include <sstream>
#include <stdexcept>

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

using Document = std::unique_ptr<RsvgHandle, decltype(&g_object_unref)>;

bool IsIcon(const std::string& source) { return source.starts_with('@'); }
bool IsText(const std::string& source) { return source.starts_with('='); }
bool IsPhoto(const std::string& source) { return source.ends_with(".png"); }
bool IsDrawing(const std::string& source) { return source.find('/') != std::string::npos; }

Document Open(const std::string& svg) {
  GError* error = nullptr;
  Document document(rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(svg.data()), svg.size(), &error),
                    g_object_unref);
  if (!document) {
    const std::string message = error->message;
    g_error_free(error);
    throw std::runtime_error(message);
  }
  return document;
}

Size SizeOf(const Document& document) {
  Size size;
  rsvg_handle_get_intrinsic_size_in_pixels(document.get(), &size.width, &size.height);
  return size;
}

void Paint(cairo_t* cairo, const Document& document) {
  const Size size = SizeOf(document);
  const RsvgRectangle place{0, 0, size.width, size.height};
  if (!rsvg_handle_render_document(document.get(), cairo, &place, nullptr)) {
    throw std::runtime_error("a drawing cannot be painted");
  }
}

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

Colour ParseColour(const std::string& text) { return static_cast<Colour>(std::stoul(text.substr(1), nullptr, 16)); }

std::string FormatColour(Colour colour) {
  char text[8];
  std::snprintf(text, sizeof text, "#%06X", colour);
  return text;
}

int Difference(Colour a, Colour b) {
  int sum = 0;
  for (const int shift : {16, 8, 0}) {
    const int way = static_cast<int>(a >> shift & 255) - static_cast<int>(b >> shift & 255);
    sum += way * way;
  }
  return sum;
}

// A colour near one of a material's tones becomes the same tone of the other material.
Colour ChangeTone(Colour colour, const Tones& from, const Tones& to) {
  constexpr int near = 45 * 45;
  const auto distance = [&](const std::string& tone) { return Difference(colour, ParseColour(tone)); };
  const auto nearest = std::ranges::min_element(from, {}, distance);
  return distance(*nearest) < near ? ParseColour(to[nearest - from.begin()]) : colour;
}

}  // namespace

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
    return ::SizeOf(Open(ReadDrawing(source)));
  }
  return BoxOf(table.Find(source));
}

Size Painter::BoxOf(const Recipe& recipe) const {
  return recipe.boxWidth > 0 ? Size{recipe.boxWidth, recipe.boxHeight} : SizeOf(recipe.layers.front().source);
}

Size Painter::CanvasSize(const Recipe& recipe) const {
  const Size box = BoxOf(recipe);
  const double scale = recipe.wide > 0 ? recipe.wide / box.width : recipe.scale;
  return {(box.width + 2 * recipe.margin) * scale, (box.height + 2 * recipe.margin) * scale};
}

Surface Painter::Paint(const Recipe& recipe, int largest) const {
  const Size canvas = CanvasSize(recipe);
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
  for (const Layer& layer : recipe.layers) {
    PaintLayer(cairo, layer, BoxOf(recipe));
  }
}

void Painter::PaintLayer(cairo_t* cairo, const Layer& layer, Size box) const {
  const Size size = SizeOf(layer.source);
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
  if (layer.within > 0) {
    cairo_arc(cairo, box.width / 2, box.height / 2, layer.within, 0, 2 * std::numbers::pi);
    cairo_clip(cairo);
  }
  cairo_translate(cairo, layer.x < 0 ? box.width / 2 : layer.x, layer.y < 0 ? box.height / 2 : layer.y);
  cairo_rotate(cairo, layer.turn * std::numbers::pi / 180);
  cairo_scale(cairo, layer.mirrored ? -across : across, down);
  cairo_translate(cairo, -size.width / 2, -size.height / 2);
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
    std::array<Colour, 4> colours;
    std::ranges::transform(table.FindTones(effect), colours.begin(), ParseColour);
    MapTones(surface, colours);
  }
}

void Painter::PaintSource(cairo_t* cairo, const Layer& layer) const {
  if (IsIcon(layer.source)) {
    const Document icon = Open(icons.Find(layer.source.substr(1)));
    const double scale = (iconSize.width - 2 * iconLine) / ::SizeOf(icon).width;
    cairo_translate(cairo, iconLine, iconLine);
    cairo_scale(cairo, scale, scale);
    ::Paint(cairo, icon);
  } else if (IsText(layer.source)) {
    PaintText(cairo, layer.source.substr(1));
  } else if (IsPhoto(layer.source)) {
    const Surface photo(cairo_image_surface_create_from_png((drawings / layer.source).c_str()));
    cairo_set_source_surface(cairo, photo.Get(), 0, 0);
    cairo_paint(cairo);
  } else if (IsDrawing(layer.source)) {
    ::Paint(cairo, Open(Recolour(ReadDrawing(layer.source), layer)));
  } else {
    PaintLayers(cairo, table.Find(layer.source));
  }
}

std::string Painter::ReadDrawing(const std::string& source) const {
  const std::filesystem::path file = drawings / (source + ".svg");
  std::ifstream stream(file);
  if (!stream) {
    throw std::runtime_error("there is no drawing " + file.string());
  }
  std::ostringstream text;
  text << stream.rdbuf();
  return text.str();
}

// The drawing in other colours, if the layer asks for them.
std::string Painter::Recolour(std::string svg, const Layer& layer) const {
  if (layer.from.empty() && layer.fromHue == layer.toHue) return svg;
  for (size_t place = svg.find("\"#"); place != std::string::npos; place = svg.find("\"#", place)) {
    ++place;
    if (svg.find('"', place) != place + 7) continue;  // not #RRGGBB
    const Colour colour = ParseColour(svg.substr(place, 7));
    const Colour other = layer.from.empty()
                             ? TurnHue(colour, layer.fromHue, layer.toHue)
                             : ChangeTone(colour, table.FindTones(layer.from), table.FindTones(layer.to));
    svg.replace(place, 7, FormatColour(other));
  }
  return svg;
}
