/*
 * Gives cairo image surfaces an owner and direct access to their pixels.
 */
#include "Surface.h"

#include <stdexcept>

Surface::Surface(int width, int height) : Surface(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height)) {}

Surface::Surface(cairo_surface_t* owned) : surface(owned, cairo_surface_destroy) {
  // The member already owns the surface here, so it is destroyed even if this throws.
  const cairo_status_t status = cairo_surface_status(owned);
  if (status != CAIRO_STATUS_SUCCESS) {
    throw std::runtime_error(cairo_status_to_string(status));
  }
}

uint32_t* Surface::Row(int y) const {
  // Cairo must finish pending drawing before the memory is touched.
  cairo_surface_flush(surface.get());
  unsigned char* data = cairo_image_surface_get_data(surface.get());
  // The stride counts bytes and may exceed the width of the pixels, so it is added before the
  // cast.
  return reinterpret_cast<uint32_t*>(data + ptrdiff_t{y} * cairo_image_surface_get_stride(surface.get()));
}
