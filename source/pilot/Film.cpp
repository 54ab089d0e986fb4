/*
 * Turns a stretch of the moving screen into a contact sheet and writes it as a PNG. The
 * constructor fixes the pace and the grid, then Watch counts time after each frame and hands a
 * fresh capture to Keep, which scales it into the next free place. Save comes last. A film that
 * nobody will see goes through the same count, but captures and writes nothing.
 */
#include "pilot/Film.h"

#include <algorithm>
#include <cmath>
#include <memory>
#include <utility>

#include "engine/Renderer.h"
#include "engine/Screen.h"

namespace {
constexpr int shortestPace = 3;    // frames from picture to picture
constexpr int longestSheet = 120;  // pictures
constexpr int sheetWidth = 1920;
constexpr int gap = 4;  // between the pictures
}  // namespace

Film::Film(std::string file, float seconds, Box part, bool isSeen)
    : file(std::move(file)), part(part), isSeen(isSeen), lastFrame(static_cast<int>(std::ceil(seconds * 60))) {
  // A film of 1.5 s has 90 frames: 90 / 120 is 0, so the pace stays 3. One of 10 s has 600 and
  // gets 5.
  pace = std::max(shortestPace, lastFrame / longestSheet);
  const Vector2 size = part.Size();
  columns = size.x > 1.3f * size.y ? 4 : 6;
  width = sheetWidth / columns;
  height = static_cast<int>(static_cast<float>(width) * size.y / size.x);
}

void Film::Watch(int sixtieths) {
  // Decided before the new frames count, so the first call already takes a picture.
  const bool isDue = !IsFull() && frames >= pictures * pace;
  frames += sixtieths;
  if (!isDue || !isSeen) return;
  Renderer::DrawFrame();
  Keep(*Renderer::Capture());
}

// Each pixel of the sheet is the mean of those that it stands for.
void Film::Keep(const Texture& screen) {
  const int picture = pictures++, left = picture % columns * width, top = picture / columns * height;
  const std::size_t row = static_cast<std::size_t>(sheetWidth) * 4;
  // The sheet grows by a row of pictures at a time, in opaque white. Keep writes no alpha and
  // leaves the gaps alone, so both stay 255.
  if (sheet.size() < row * (top + height)) sheet.resize(row * (top + height), 255);

  const Texture::Pixels pixels = screen.Read();
  const auto pixelAt = [&](float x, float y) {
    // Sheet lines run downwards, canvas units upwards from the middle of the screen: hence the
    // flip and the half size.
    const Vector2 place = part.min + part.Size() * Vector2{x / width, 1 - y / height} + Screen::Size() / 2;
    const Vector2 pixel = place / Screen::UnitsPerPixel();
    const int column = std::clamp(static_cast<int>(pixel.x), 0, screen.Width() - 1);
    const int line = std::clamp(screen.Height() - 1 - static_cast<int>(pixel.y), 0, screen.Height() - 1);
    return pixels.data() + (static_cast<std::size_t>(line) * screen.Width() + column) * 4;
  };
  constexpr int samples = 3;  // in each direction
  for (int y = 0; y < height - gap; ++y)
    for (int x = 0; x < width - gap; ++x) {
      int sum[3] = {};
      for (int i = 0; i < samples * samples; ++i) {
        const std::uint8_t* pixel = pixelAt(x + (i % samples + 0.5f) / samples, y + (i / samples + 0.5f) / samples);
        for (int part = 0; part < 3; ++part) sum[part] += pixel[part];
      }
      std::uint8_t* to = sheet.data() + row * (top + y) + static_cast<std::size_t>(left + x) * 4;
      for (int part = 0; part < 3; ++part) to[part] = static_cast<std::uint8_t>(sum[part] / (samples * samples));
    }
}

bool Film::Save() const {
  if (!isSeen) return true;
  const int lines = static_cast<int>(sheet.size() / 4 / sheetWidth);
  return Texture(sheetWidth, lines, [this] { return sheet; }).SavePng(file);
}
