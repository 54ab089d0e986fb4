/*
 * Reads and writes colours as text and exchanges them, either for the matching tone of another
 * material or for another hue. Both exchanges give the colour back unchanged when it is not near
 * enough to what they look for. No state is kept between calls.
 */
#include "Colours.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <stdexcept>

namespace {

int Channel(Colour colour, int shift) { return static_cast<int>(colour >> shift & 255); }

Colour Pack(double red, double green, double blue) {
  return static_cast<Colour>(std::lround(red) << 16 | std::lround(green) << 8 | std::lround(blue));
}

int Difference(Colour a, Colour b) {
  int sum = 0;
  for (const int shift : {16, 8, 0}) {
    const int way = Channel(a, shift) - Channel(b, shift);
    sum += way * way;
  }
  return sum;
}

}  // namespace

Colour ParseColour(const std::string& text) {
  if (text.size() != 7 || text[0] != '#' || text.find_first_not_of("0123456789ABCDEFabcdef", 1) != std::string::npos) {
    throw std::runtime_error("\"" + text + "\" is no colour");
  }
  return static_cast<Colour>(std::stoul(text.substr(1), nullptr, 16));
}

std::string FormatColour(Colour colour) {
  // The hash, six digits and the closing zero; the mask below keeps the digits at six.
  char text[8];
  std::snprintf(text, sizeof text, "#%06X", colour & 0xFFFFFF);
  return text;
}

Colour ChangeTone(Colour colour, const std::vector<Change>& changes) {
  // Squared, as Difference is: only tones less than 45 away count, and at equal distance the
  // earlier one stays.
  int nearest = 45 * 45;
  Colour changed = colour;
  for (const auto& [from, to] : changes) {
    for (size_t i = 0; i < from.size(); ++i) {
      const int distance = Difference(colour, from[i]);
      if (distance >= nearest) continue;
      nearest = distance;
      changed = to[i];
    }
  }
  return changed;
}

Colour TurnHue(Colour colour, double from, double to) {
  constexpr double near = 26;
  const double red = Channel(colour, 16), green = Channel(colour, 8), blue = Channel(colour, 0);
  double most = std::max({red, green, blue}), range = most - std::min({red, green, blue});
  // Greys have no clear hue, and a range of 0 would divide by zero below.
  if (range < 8) return colour;
  const double sixth = most == red     ? (green - blue) / range
                       : most == green ? (blue - red) / range + 2
                                       : (red - green) / range + 4;
  // The shorter way round the circle: a hue of 350 is -20 from 10, not 340.
  const double way = std::remainder(sixth * 60 - from, 360);
  if (std::abs(way) > near) return colour;
  if (from > 20 && from < 60) {  // what is a warm yellow would glare in any other hue
    range *= .68;
    most -= range * .2;
  }
  const auto channel = [&](double place) {  // the usual way back from hue, saturation and value
    // The 6 keeps fmod's argument positive. Pure red turned from 0 to 120 gives 1, 5 and 3 for
    // red, green and blue, and so 0, 255 and 0.
    const double turned = std::fmod(place + (to + way) / 60 + 6, 6);
    return most - range * std::clamp(std::min(turned, 4 - turned), 0., 1.);
  };
  return Pack(channel(5), channel(3), channel(1));
}
