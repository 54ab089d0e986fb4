/*
 * Changes the pixels of a painted surface in place. ForEachPixel walks the rows from top to bottom
 * and then tells the surface that its pixels have changed. Channels are premultiplied, so new
 * colours are scaled by the alpha they are written with. What an effect has to remember about the
 * old pixels goes into a vector in the same order and is read back by position.
 */
#include "Effects.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "Surface.h"
#include "engine/Distances.h"

namespace {

int Channel(uint32_t pixel, int shift) { return static_cast<int>(pixel >> shift & 255); }

uint32_t Pack(double alpha, double red, double green, double blue) {
  // Rounds after the clamp: 254.6 gives 255, and anything above 255 still ends there.
  const auto byte = [](double value) { return static_cast<uint32_t>(std::clamp(value, 0., 255.) + .5); };
  return byte(alpha) << 24 | byte(red) << 16 | byte(green) << 8 | byte(blue);
}

// The colour at a share of full alpha, premultiplied.
uint32_t Premultiplied(Colour colour, double alpha) {
  return Pack(alpha * 255, Channel(colour, 16) * alpha, Channel(colour, 8) * alpha, Channel(colour, 0) * alpha);
}

// How bright a premultiplied pixel is, against its own alpha: 0 to 1.
double Brightness(uint32_t pixel) {
  return (.3 * Channel(pixel, 16) + .59 * Channel(pixel, 8) + .11 * Channel(pixel, 0)) /
         std::max(1, Channel(pixel, 24));
}

template <typename Change>
void ForEachPixel(const Surface& surface, const Change& change) {
  for (int y = 0; y < surface.Height(); ++y) {
    uint32_t* row = surface.Row(y);
    std::for_each(row, row + surface.Width(), change);
  }
  surface.Changed();
}

}  // namespace

void AddOutline(const Surface& surface, double width, Colour colour) {
  std::vector<float> distances;
  ForEachPixel(surface, [&](uint32_t pixel) { distances.push_back(Channel(pixel, 24) >= 128 ? 0 : farAway); });
  SpreadDistances(distances, surface.Width(), surface.Height());
  const float* distance = distances.data();
  ForEachPixel(surface, [&](uint32_t& pixel) {
    // The spread distances are squares. With a width of 3 the line is full up to 2.5 pixels away,
    // half at 3 and gone at 3.5, which gives it a soft edge.
    const double line = std::clamp(width + .5 - std::sqrt(*distance++), 0., 1.);
    // Each channel has room left for the line behind it, so the sum never passes 255.
    const int room = 255 - Channel(pixel, 24);
    if (line > 0 && room > 0) pixel += Premultiplied(colour, line * room / 255);
  });
}

void Fill(const Surface& surface, Colour colour) {
  ForEachPixel(surface, [&](uint32_t& pixel) { pixel = Premultiplied(colour, Channel(pixel, 24) / 255.); });
}

void MakeGrey(const Surface& surface) {
  ForEachPixel(surface, [](uint32_t& pixel) {
    // Times alpha again, to be premultiplied like the channels it is mixed with. Opaque pure red
    // ends as 75, 55, 55.
    const double grey = Brightness(pixel) * Channel(pixel, 24);
    const auto fade = [&](int shift) { return .8 * (.9 * grey + .1 * Channel(pixel, shift)); };
    pixel = Pack(Channel(pixel, 24), fade(16), fade(8), fade(0));
  });
}

void MapTones(const Surface& surface, const Tones& lightToDark) {
  ForEachPixel(surface, [&](uint32_t& pixel) {
    const double place = (1 - std::clamp(Brightness(pixel), 0., 1.)) * 3;
    // At most 2, so that tone + 1 stays within the four tones. Brightness .5 gives place 1.5:
    // halfway between the main and the deep tone.
    const int tone = std::min(2, static_cast<int>(place));
    const double alpha = Channel(pixel, 24) / 255.;
    const auto mix = [&](int shift) {
      const double from = Channel(lightToDark[tone], shift);
      return alpha * (from + (place - tone) * (Channel(lightToDark[tone + 1], shift) - from));
    };
    pixel = Pack(Channel(pixel, 24), mix(16), mix(8), mix(0));
  });
}

void MakeWanted(const Surface& surface, double pixelsPerUnit) {
  std::vector<double> inside;
  // Taken before the outlines fill up the alpha around the shape.
  ForEachPixel(surface, [&](uint32_t pixel) { inside.push_back(Channel(pixel, 24) / 255.); });
  Fill(surface, 0xFFFFFF);
  AddOutline(surface, 10 * pixelsPerUnit, 0xFFF3D6);
  // Measured from the cream edge, which is painted by now, so the brown line lies outside it.
  AddOutline(surface, 3 * pixelsPerUnit, 0x9A5F2C);
  const double* share = inside.data();
  ForEachPixel(surface, [&](uint32_t& pixel) {
    // Only the inside turns pale: where the shape was solid 68 % of the opacity stays, where it
    // was empty all of it.
    const double left = 1 - .32 * *share++;
    pixel =
        Pack(Channel(pixel, 24) * left, Channel(pixel, 16) * left, Channel(pixel, 8) * left, Channel(pixel, 0) * left);
  });
}

void MakeSketch(const Surface& surface) {
  const int columns = surface.Width(), rows = surface.Height();
  std::vector<double> brightness;
  ForEachPixel(surface, [&](uint32_t pixel) { brightness.push_back(Brightness(pixel)); });
  for (int y = 0; y < rows; ++y) {
    uint32_t* row = surface.Row(y);
    for (int x = 0; x < columns; ++x) {
      const double* here = &brightness[size_t(y) * columns + x];
      // Compared with the pixel two further on; the last two columns and rows have none and count
      // as flat.
      const double across = x + 2 < columns ? here[2] - *here : 0;
      const double down = y + 2 < rows ? here[2 * columns] - *here : 0;
      // Steps of up to .06 leave plain paper; from .26 on the ink is full.
      const double line = std::clamp((std::hypot(across, down) - .06) * 5, 0., 1.);
      const auto mix = [&](int paper, int ink) { return paper + line * (ink - paper); };
      row[x] = Pack(255, mix(0xFF, 0xB0), mix(0xF6, 0x7A), mix(0xE0, 0x45));
    }
  }
  surface.Changed();
}
