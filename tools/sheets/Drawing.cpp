/*
 * Measures, paints and recolours an SVG document that is kept as text. GetSize and Paint parse
 * that text anew through Open, so what Recolour has replaced shows in the next call. A text that
 * librsvg cannot parse is thrown as its error message.
 */
#include "Drawing.h"

#include <librsvg/rsvg.h>

#include <memory>
#include <stdexcept>

namespace {

using Document = std::unique_ptr<RsvgHandle, decltype(&g_object_unref)>;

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

}  // namespace

Size Drawing::GetSize() const {
  Size size;
  rsvg_handle_get_intrinsic_size_in_pixels(Open(svg).get(), &size.width, &size.height);
  return size;
}

void Drawing::Paint(cairo_t* cairo) const {
  const Size size = GetSize();
  const RsvgRectangle place{0, 0, size.width, size.height};
  if (!rsvg_handle_render_document(Open(svg).get(), cairo, &place, nullptr)) {
    throw std::runtime_error("a drawing cannot be painted");
  }
}

void Drawing::Recolour(const std::function<Colour(Colour)>& change) {
  // Steps past the quote each time, or a match that is left alone would be found for ever.
  for (size_t place = svg.find("\"#"); place != std::string::npos; place = svg.find("\"#", place)) {
    ++place;
    // "#FFF" is passed over, as its closing quote comes too early. A replacement has the same
    // seven characters, so the place stays valid.
    if (svg.find('"', place) == place + 7) {
      svg.replace(place, 7, FormatColour(change(ParseColour(svg.substr(place, 7)))));
    }
  }
}
