#pragma once

#include <cairo.h>

#include <functional>
#include <string>

#include "Colours.h"

struct Size {
  double width = 0, height = 0;
};

// An SVG document.
class Drawing {
 public:
  explicit Drawing(std::string svg) : svg(std::move(svg)) {}

  Size GetSize() const;
  void Paint(cairo_t* cairo) const;

  // Replaces every colour that is written as "#RRGGBB".
  void Recolour(const std::function<Colour(Colour)>& change);

 private:
  std::string svg;
};
