#include "engine/Blur.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <vector>

#include "engine/Classes.h"
#include "engine/Painter.h"

template struct Registered<Blur>;

// Upside down, as the card hands its rows over.
void Blur::Draw(Painter& painter) {
  const Box box = Bounds();
  painter.Draw(behind.AsSprite(), {{box.min.x, box.max.y}, {box.max.x, box.min.y}}, color);
}

namespace {

// Each value becomes the mean of those around it. Beyond its ends the line goes on as it ended.
void TakeMeans(float* line, int count, int step) {
  constexpr int reach = 3;
  std::array<float, Blur::width> old;
  for (int i = 0; i < count; ++i) old[i] = line[i * step];
  float sum = old[0] * reach;
  for (int i = 0; i <= reach; ++i) sum += old[i];
  for (int i = 0; i < count; ++i) {
    line[i * step] = sum / (2 * reach + 1);
    sum += old[std::min(i + reach + 1, count - 1)] - old[std::max(i - reach, 0)];
  }
}

}  // namespace

// Means of means of means: they leave neither squares nor stars.
Texture::Pixels Blur::Soften(const Texture::Pixels& pixels) {
  constexpr int row = width * 4;
  std::vector<float> values(pixels.begin(), pixels.end());
  for (int time = 0; time < 3; ++time) {
    for (int y = 0; y < height; ++y)
      for (int channel = 0; channel < 4; ++channel) TakeMeans(&values[y * row + channel], width, 4);
    for (int x = 0; x < row; ++x) TakeMeans(&values[x], height, row);
  }
  Texture::Pixels soft;
  soft.reserve(values.size());
  for (const float value : values) soft.push_back(static_cast<std::uint8_t>(std::lround(value)));
  return soft;
}
