/*
 * Turns PNG and JPEG files into textures and textures back into files. Files are decoded into a
 * plain Picture first, which other threads may hold; Show then makes the Texture from it. A
 * texture keeps a function that hands over its pixels rather than the pixels themselves. Changed
 * sets size, version and sprite anew, and drops the notes of painted squares that IsPaintedAt
 * gathers.
 */
#include "engine/Texture.h"

#include <png.h>
#include <turbojpeg.h>

#include <algorithm>
#include <utility>

#include "engine/GraphicsCard.h"
#include "engine/MainThread.h"
#include "engine/Photo.h"

namespace {

// Larger pictures don't fit on the graphics cards of all phones.
constexpr int largestTexture = 4096;

// What other threads may have; none without a width.
struct Picture {
  int width = 0, height = 0;
  Texture::Pixels pixels;
};

void MultiplyAlpha(Texture::Pixels& pixels) {
  // Adding 127 rounds to the nearest: 200 at alpha 128 gives (25600 + 127) / 255 = 100. Alpha
  // itself stays as it is.
  for (std::size_t i = 0; i < pixels.size(); i += 4)
    for (std::size_t part = i; part < i + 3; ++part)
      pixels[part] = static_cast<std::uint8_t>((pixels[part] * pixels[i + 3] + 127) / 255);
}

Picture DecodePng(std::string_view file) {
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  if (!png_image_begin_read_from_memory(&image, file.data(), file.size())) return {};
  const int width = static_cast<int>(image.width), height = static_cast<int>(image.height);
  // The header alone tells the size, so a picture that is too large is turned away before memory
  // is taken for it. Leaving before png_image_finish_read calls for png_image_free.
  if (width > largestTexture || height > largestTexture) {
    png_image_free(&image);
    return {};
  }
  image.format = PNG_FORMAT_RGBA;
  Texture::Pixels pixels(PNG_IMAGE_SIZE(image));
  if (!png_image_finish_read(&image, nullptr, pixels.data(), 0, nullptr)) return {};
  MultiplyAlpha(pixels);
  return {width, height, std::move(pixels)};
}

Picture DecodeJpeg(std::string_view file) {
  const std::unique_ptr<void, int (*)(tjhandle)> reader(tjInitDecompress(), tjDestroy);
  const auto* data = reinterpret_cast<const unsigned char*>(file.data());
  int width = 0, height = 0, sampling = 0, colors = 0;  // a file that ends early tells none
  if (tjDecompressHeader3(reader.get(), data, file.size(), &width, &height, &sampling, &colors) != 0) return {};
  if (width > largestTexture || height > largestTexture) return {};
  Texture::Pixels pixels(static_cast<std::size_t>(width) * height * 4);
  // JPEG has no alpha: the library fills in 255, so there is nothing to multiply.
  if (tjDecompress2(reader.get(), data, file.size(), pixels.data(), width, 0, height, TJPF_RGBA, 0) != 0) return {};
  return {width, height, std::move(pixels)};
}

Picture DecodeFile(std::string_view file) {
  if (file.starts_with("\x89PNG")) return DecodePng(file);
  if (file.starts_with("\xff\xd8")) return DecodeJpeg(file);
  return {};
}

std::unique_ptr<Texture> Show(Picture picture) {
  if (!picture.width) return nullptr;
  return std::make_unique<Texture>(picture.width, picture.height, std::move(picture.pixels));
}

Texture::Pixels PixelsOf(const std::function<Texture::Pixels()>& read, std::size_t size) {
  Texture::Pixels pixels = read ? read() : Texture::Pixels();
  // Without a function the pixels are zeros, and whatever it returns is brought to the size that
  // callers count on.
  pixels.resize(size);
  return pixels;
}

std::string Encode(const Picture& picture, int quality) {
  const std::unique_ptr<void, int (*)(tjhandle)> writer(tjInitCompress(), tjDestroy);
  unsigned char* file = nullptr;
  unsigned long size = 0;
  const int result = tjCompress2(writer.get(), picture.pixels.data(), picture.width, 0, picture.height, TJPF_RGBX,
                                 &file, &size, TJSAMP_420, std::clamp(quality, 1, 100), 0);
  // The library allocates the file, so it is copied before tjFree. A failure gives an empty
  // string.
  std::string content(reinterpret_cast<char*>(file), result == 0 ? size : 0);
  tjFree(file);
  return content;
}

}  // namespace

Texture::Texture(int width, int height, std::function<Pixels()> read, Kind kind) : read(std::move(read)), kind(kind) {
  Changed(width, height);
}

// Copies of this function share one buffer, but each call returns a copy of it.
Texture::Texture(int width, int height, Pixels pixels)
    : Texture(width, height, [kept = std::make_shared<const Pixels>(std::move(pixels))] { return *kept; }) {}

Texture::~Texture() { GraphicsCard::Forget(*this); }

void Texture::Changed(int newWidth, int newHeight) {
  width = newWidth;
  height = newHeight;
  static int versions = 0;  // of all textures: a new one may get the address of one that went
  version = ++versions;
  sprite.texture = this;
  sprite.size = {static_cast<float>(width), static_cast<float>(height)};
  sprite.area = {{}, sprite.size};
  painted.clear();
}

Texture::Pixels Texture::Read() const {
  return PixelsOf(read, static_cast<std::size_t>(width) * height * (kind == Kind::Distances ? 1 : 4));
}

void Texture::NotePainted(const std::uint8_t* row, int width, std::vector<bool>& squares) {
  constexpr std::uint8_t faint = 40;
  // Rows of the same squares share this list, so resize keeps what earlier rows marked. A width of
  // 20 takes 20 / 8 + 1 = 3 squares, and pixel 19 falls into the last.
  squares.resize(static_cast<std::size_t>(width) / square + 1);
  for (int x = 0; x < width; ++x)
    if (row[x * 4 + 3] > faint) squares[static_cast<std::size_t>(x) / square] = true;
}

bool Texture::IsPaintedAt(Vector2 pixel) const {
  // Worked out at the first question and kept until Changed clears it. Height / 8 + 1 is at least
  // 1, so the list isn't empty afterwards.
  if (painted.empty()) {
    const Pixels pixels = Read();
    painted.resize(static_cast<std::size_t>(height) / square + 1);
    for (int y = 0; y < height; ++y)
      NotePainted(&pixels[static_cast<std::size_t>(y) * width * 4], width,
                  painted[static_cast<std::size_t>(y) / square]);
  }
  // Points outside count as the nearest pixel of the border: in a picture 100 high, y = 500
  // becomes 99 and asks row 12 of the squares.
  const int x = std::clamp(static_cast<int>(pixel.x), 0, width - 1),
            y = std::clamp(static_cast<int>(pixel.y), 0, height - 1);
  return painted[static_cast<std::size_t>(y) / square][static_cast<std::size_t>(x) / square];
}

std::unique_ptr<Texture> Texture::Decode(std::string_view file) { return Show(DecodeFile(file)); }

void Texture::DecodePhoto(std::string file, Callback<std::shared_ptr<Texture>> onDone) {
  // Files with a fault aren't decoded at all: their empty Picture reaches onDone as a null
  // texture.
  const auto decode = [file = std::move(file)] { return Photo::FaultOf(file).empty() ? DecodeFile(file) : Picture(); };
  MainThread::TakeFrom(decode, [onDone](Picture picture) { onDone(Show(std::move(picture))); });
}

std::string Texture::EncodeJpeg(int quality) const { return Encode({width, height, Read()}, quality); }

void Texture::EncodeJpeg(int quality, Callback<std::string> onDone) const {
  // Captures copies instead of the texture, which may be gone before this runs.
  const auto encode = [width = width, height = height, read = read, quality] {
    return Encode({width, height, PixelsOf(read, std::size_t{4} * width * height)}, quality);
  };
  MainThread::TakeFrom(encode, std::move(onDone));
}

bool Texture::SavePng(const std::string& path) const {
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  image.width = static_cast<png_uint_32>(width);
  image.height = static_cast<png_uint_32>(height);
  image.format = PNG_FORMAT_RGBA;
  return png_image_write_to_file(&image, path.c_str(), 0, Read().data(), 0, nullptr) != 0;
}
