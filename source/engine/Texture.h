#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Callback.h"
#include "engine/Sprite.h"

// A picture that can be drawn. Its pixels go to the graphics card when it is first shown.
class Texture {
 public:
  // Rows from the top. Colours take four bytes: red, green, blue and alpha, already multiplied.
  // Distances take one: how far a point lies from the edge of a shape (see Font).
  // What lies behind has none: the card takes it from what it has drawn so far (see Blur).
  enum class Kind { Colors, Distances, Behind };
  using Pixels = std::vector<std::uint8_t>;

  // `read` hands over the pixels whenever the card needs them; without it they are painted there.
  Texture(int width, int height, std::function<Pixels()> read, Kind kind = Kind::Colors);
  Texture(int width, int height, Pixels pixels);
  Texture(const Texture&) = delete;
  Texture& operator=(const Texture&) = delete;
  ~Texture();

  // From the content of a PNG or JPEG file; none when it is neither.
  static std::unique_ptr<Texture> Decode(std::string_view file);
  // What another player's game took; none, too, for files that no game makes (see Photo). Comes in a later frame, since
  // this takes longer than one.
  static void DecodePhoto(std::string file, Callback<std::shared_ptr<Texture>> onDone);
  // As the content of a JPEG file, quality 1 to 100. What is transparent comes out black.
  std::string EncodeJpeg(int quality) const;
  // In a later frame.
  void EncodeJpeg(int quality, Callback<std::string> onDone) const;
  // As a PNG file; false when it can't be written.
  bool SavePng(const std::string& path) const;

  int Width() const { return width; }
  int Height() const { return height; }
  Kind GetKind() const { return kind; }
  bool HasPixels() const { return read != nullptr; }
  Pixels Read() const;
  // The whole picture.
  const Sprite& AsSprite() const { return sprite; }

  // Whether anything is painted near that pixel, counted from the upper left corner.
  bool IsPaintedAt(Vector2 pixel) const;
  // Fingers are no finer than squares of so many pixels. Notes those in which a row of colours paints something.
  static constexpr int square = 8;
  static void NotePainted(const std::uint8_t* row, int width, std::vector<bool>& squares);

  // Counts the changes of the pixels, so that the card learns of them.
  int Version() const { return version; }
  void Changed(int newWidth, int newHeight);

 private:
  int width;
  int height;
  std::function<Pixels()> read;
  Kind kind;
  int version = 0;
  mutable std::vector<std::vector<bool>> painted;  // by rows of squares, once somebody asked
  Sprite sprite;
};
