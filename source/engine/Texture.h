#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Sprite.h"

// A picture that can be drawn. Its pixels go to the graphics card when it is first shown.
class Texture {
 public:
  // Four bytes a pixel (red, green, blue and alpha, already multiplied), rows from the top.
  Texture(int width, int height, std::vector<std::uint8_t> pixels);
  Texture(const Texture&) = delete;
  Texture& operator=(const Texture&) = delete;
  ~Texture();

  // From the content of a PNG or JPEG file; none when it is neither.
  static std::unique_ptr<Texture> Decode(std::string_view file);
  // From an LZ4 block; none when it doesn't hold that many pixels.
  static std::unique_ptr<Texture> Unpack(int width, int height, std::string_view packed);
  // As the content of a JPEG file, quality 1 to 100. What is transparent comes out black.
  std::string EncodeJpeg(int quality) const;

  int Width() const { return width; }
  int Height() const { return height; }
  // The whole picture.
  const Sprite& AsSprite() const { return sprite; }

 private:
  friend class Batch;

  int width;
  int height;
  std::vector<std::uint8_t> pixels;
  Sprite sprite;
  mutable std::uint32_t handle = 0;  // on the graphics card
};
