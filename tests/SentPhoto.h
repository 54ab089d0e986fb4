#pragma once

#include <random>
#include <string>

#include "engine/Texture.h"

// The file of a photo as games send it. It shows noise, which takes the most bytes.
inline std::string SentPhoto(int width = 8, int height = 8, int quality = 60) {
  Texture::Pixels noise(4 * static_cast<std::size_t>(width) * height);
  std::minstd_rand chance(1);
  for (auto& part : noise) part = static_cast<std::uint8_t>(chance() >> 8);
  return Texture(width, height, [&noise] { return noise; }).EncodeJpeg(quality);
}
