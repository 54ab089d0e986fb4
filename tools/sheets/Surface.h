#pragma once

#include <cairo.h>

#include <cstdint>
#include <memory>

// A picture in memory: premultiplied colours, alpha in the highest byte, then red, green, blue.
class Surface {
 public:
  Surface(int width, int height);
  explicit Surface(cairo_surface_t* owned);

  int Width() const { return cairo_image_surface_get_width(surface.get()); }
  int Height() const { return cairo_image_surface_get_height(surface.get()); }
  cairo_surface_t* Get() const { return surface.get(); }

  // One row of pixels; after writing, call Changed before cairo draws with it again.
  uint32_t* Row(int y) const;
  void Changed() const { cairo_surface_mark_dirty(surface.get()); }

 private:
  std::unique_ptr<cairo_surface_t, decltype(&cairo_surface_destroy)> surface;
};

// What cairo draws with: ends with its scope.
class Pen {
 public:
  explicit Pen(const Surface& surface) : cairo(cairo_create(surface.Get()), cairo_destroy) {}
  operator cairo_t*() const { return cairo.get(); }

 private:
  std::unique_ptr<cairo_t, decltype(&cairo_destroy)> cairo;
};
