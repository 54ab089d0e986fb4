#include "engine/Texture.h"

#include <lz4.h>

#include <utility>

Texture::Texture(int width, int height, std::vector<std::uint8_t> pixels)
    : width(width), height(height), pixels(std::move(pixels)) {
  const Vector2 size{static_cast<float>(width), static_cast<float>(height)};
  sprite.texture = this;
  sprite.area = {{}, size};
  sprite.size = size;
}

Texture::~Texture() = default;

std::unique_ptr<Texture> Texture::Unpack(int width, int height, std::string_view packed) {
  constexpr int largest = 8192;
  if (width <= 0 || height <= 0 || width > largest || height > largest) return nullptr;
  std::vector<std::uint8_t> pixels(static_cast<std::size_t>(width) * height * 4);
  const int size = LZ4_decompress_safe(packed.data(), reinterpret_cast<char*>(pixels.data()),
                                       static_cast<int>(packed.size()), static_cast<int>(pixels.size()));
  if (size != static_cast<int>(pixels.size())) return nullptr;
  return std::make_unique<Texture>(width, height, std::move(pixels));
}

std::unique_ptr<Texture> Texture::Decode(std::string_view) { return nullptr; }
std::string Texture::EncodeJpeg(int) const { return {}; }
