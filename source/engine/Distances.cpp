/*
 * Measures how far each cell of a grid lies from a shape, in time that grows with the number of
 * cells. A first pass over the columns leaves squared distances within each column, and a second
 * over the rows adds the sideways part. EdgeDistances runs this twice, towards the shape and away
 * from it, and joins both results into one byte per pixel.
 */
#include "engine/Distances.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace {

// The squared distance to the nearest zero of a row or column, found as the lower edge of the
// parabolas that stand on its cells (Felzenszwalb and Huttenlocher).
class Row {
 public:
  explicit Row(int longest) : values(longest), roots(longest), borders(longest + 1) {}

  void Measure(std::vector<float>& grid, int first, int step, int count) {
    for (int i = 0; i < count; ++i) values[i] = grid[first + i * step];
    int last = 0;
    roots[0] = 0;
    borders[0] = -std::numeric_limits<float>::infinity();
    borders[1] = std::numeric_limits<float>::infinity();
    // The last parabola kept is dropped when the new one already beats it where its own stretch
    // begins, as it is then lowest nowhere. The border at minus infinity ends this at the first.
    for (int i = 1; i < count; ++i) {
      float border = Meeting(i, roots[last]);
      while (border <= borders[last]) border = Meeting(i, roots[--last]);
      roots[++last] = i;
      borders[last] = border;
      borders[last + 1] = std::numeric_limits<float>::infinity();
    }
    for (int i = 0, k = 0; i < count; ++i) {
      while (borders[k + 1] < static_cast<float>(i)) ++k;
      const auto away = static_cast<float>(i - roots[k]);
      grid[first + i * step] = away * away + values[roots[k]];
    }
  }

 private:
  float Meeting(int a, int b) const {
    // Where both parabolas are equally high: with zeros at cells 4 and 0 it is (16 - 0) / 8 = 2.
    return (values[a] - values[b] + static_cast<float>(a * a - b * b)) / static_cast<float>(2 * (a - b));
  }

  std::vector<float> values;
  std::vector<int> roots;
  std::vector<float> borders;
};

}  // namespace

void SpreadDistances(std::vector<float>& grid, int width, int height) {
  Row row(std::max(width, height));
  for (int x = 0; x < width; ++x) row.Measure(grid, x, width, height);
  for (int y = 0; y < height; ++y) row.Measure(grid, y * width, 1, width);
}

std::vector<std::uint8_t> EdgeDistances(const std::vector<std::uint8_t>& coverage, int width, int height, float range) {
  std::vector<float> toInside(coverage.size()), toOutside(coverage.size());
  for (std::size_t i = 0; i < coverage.size(); ++i) {
    // A partly covered pixel tells how far the edge is from its middle.
    const float edge = 0.5f - static_cast<float>(coverage[i]) / 255;
    toInside[i] = coverage[i] == 0 ? farAway : edge > 0 ? edge * edge : 0;
    toOutside[i] = coverage[i] == 255 ? farAway : edge < 0 ? edge * edge : 0;
  }
  SpreadDistances(toInside, width, height);
  SpreadDistances(toOutside, width, height);
  std::vector<std::uint8_t> distances(coverage.size());
  for (std::size_t i = 0; i < coverage.size(); ++i) {
    // Two pixels inside with a range of 8, this is 0 - 2, which gives 128 + 63.75, cut to 191.
    const float outwards = std::sqrt(toInside[i]) - std::sqrt(toOutside[i]);
    distances[i] = static_cast<std::uint8_t>(std::clamp(128 - outwards / range * 255, 0.f, 255.f));
  }
  return distances;
}
