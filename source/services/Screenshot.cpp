/*
 * Takes pictures of the screen for three uses: a screenshot to keep, a small JPEG of the room and
 * a soft backdrop. Photograph leaves the texture, the JPEG bytes and the file name in members, and
 * SaveScreenshot later writes those bytes, so it needs a finished TakeScreenshot before it. The
 * other two copy the pixels and hand the shrinking to MainThread::TakeFrom. All three start from
 * Capture, whose null result each must handle.
 */
#include "services/Screenshot.h"

#include <algorithm>
#include <array>
#include <cstdio>

#include "engine/Blur.h"
#include "engine/CanvasGroup.h"
#include "engine/Classes.h"
#include "engine/Clock.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/MainThread.h"
#include "engine/Photo.h"
#include "engine/Renderer.h"
#include "engine/Reply.h"
#include "engine/SceneObject.h"
#include "engine/Texture.h"
#include "shell/Core.h"

template struct Registered<Screenshot>;

namespace {

// Without what hangs or flies over the room.
std::unique_ptr<Texture> Capture() {
  if (!Renderer::IsOpen()) return nullptr;
  auto* topLayer = Core::Instance()->topLayerCanvasGO->GetOrAdd<CanvasGroup>();
  // An extra frame is drawn with this layer invisible. The alpha can go back to 1 before the
  // picture is read, because the frame is drawn by then.
  topLayer->alpha = 0;
  Renderer::DrawFrame();
  topLayer->alpha = 1;
  return Renderer::Capture();
}

// The middle of a picture of that size, as large as that shape allows. Each pixel is the mean of those that it stands
// for.
Texture::Pixels Shrink(const Texture::Pixels& pixels, Vector2 size, Vector2 shape, int width, int height) {
  // For a picture of 1920 by 1080 and a shape of 4 by 3 the scale is 360: the cut is 1440 by 1080,
  // with 240 columns left out on either side.
  const float scale = std::min(size.x / shape.x, size.y / shape.y);
  const int columns = static_cast<int>(shape.x * scale), rows = static_cast<int>(shape.y * scale);
  const int fullWidth = static_cast<int>(size.x), left = (fullWidth - columns) / 2,
            top = (static_cast<int>(size.y) - rows) / 2;
  Texture::Pixels small;
  small.reserve(std::size_t{4} * width * height);
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) {
      // Shrinking 300 columns to 100, x = 1 covers columns 3 to 5. When the target is the larger
      // one the range could be empty, so it takes at least one pixel, which also keeps count from
      // being zero below.
      const int right = std::max((x + 1) * columns / width, x * columns / width + 1);
      const int bottom = std::max((y + 1) * rows / height, y * rows / height + 1);
      std::array<int, 4> sum{};
      int count = 0;
      for (int row = y * rows / height; row < bottom; ++row)
        for (int column = x * columns / width; column < right; ++column, ++count) {
          const auto* pixel = &pixels[4 * (std::size_t(top + row) * fullWidth + left + column)];
          for (std::size_t channel = 0; channel < 4; ++channel) sum[channel] += pixel[channel];
        }
      for (const int channel : sum) small.push_back(static_cast<std::uint8_t>(channel / count));
    }
  return small;
}

std::string NameFor(DateTime date) {
  char name[48];
  // The name is exact to the second, so two pictures within one second share it.
  std::snprintf(name, sizeof name, "Screenshot %02d-%02d-%04d_%02d-%02d-%02d.jpg", date.Day(), date.Month(),
                date.Year(), date.Hour(), date.Minute(), date.Second());
  return name;
}

}  // namespace

Screenshot::Screenshot() = default;
Screenshot::~Screenshot() = default;

void Screenshot::TakeScreenshot(Callback<std::string> onComplete) { StartRoutine(Photograph(std::move(onComplete))); }

Routine<> Screenshot::Photograph(Callback<std::string> onComplete) {
  constexpr int quality = 90;
  co_await EndOfFrame();
  // The old picture goes first: if this one fails, SaveScreenshot finds no bytes and reports a
  // failure instead of saving the earlier picture.
  ClearLastScreenshotTextureData();
  lastScreenshot = Capture();
  if (!lastScreenshot) {
    Log::Warning("[Screenshot] There is no screen to take a picture of");
    co_await RealSeconds(0.5f);
    co_return onComplete("");
  }
  fileName = NameFor(Clock::LocalNow());
  const Reply<std::string> file;
  lastScreenshot->EncodeJpeg(quality, file.To(this));
  // The wait lasts at least half a second, and longer if the JPEG isn't encoded by then; the file
  // must not be read before that.
  co_await RealSeconds(0.5f);
  co_await Until(file);
  Files::Write(Files::Cache() + "/" + fileName, *file);
  lastScreenshotTextureData = *file;
  // Names the place in the pictures folder, which SaveScreenshot fills; so far the file is only in
  // the cache.
  onComplete(GetSaveFolderLocation() + fileName);
}

void Screenshot::SaveScreenshot(Callback<std::string> onComplete, Callback<> onFailed) {
  // Without bytes nothing is written. On success the caller gets the bare file name, not the whole
  // path that Photograph gives.
  const bool isSaved =
      !lastScreenshotTextureData.empty() && Files::Write(GetSaveFolderLocation() + fileName, lastScreenshotTextureData);
  isSaved ? onComplete(fileName) : onFailed();
}

const Sprite* Screenshot::GetLastScreenshotSprite() const {
  return lastScreenshot ? &lastScreenshot->AsSprite() : nullptr;
}

void Screenshot::ClearLastScreenshotTextureData() {
  lastScreenshotTextureData.clear();
  lastScreenshot = nullptr;
}

std::string Screenshot::GetSaveFolderLocation() { return Files::Pictures() + "/"; }

void Screenshot::PhotographRoom(Callback<std::string> onDone) {
  using Photo::height, Photo::width;
  constexpr int quality = 60;
  const std::unique_ptr<Texture> screen = Capture();
  if (!screen) return onDone("");
  // Holds its own pixels and size, because the texture is gone once this method returns.
  const auto shrink = [pixels = screen->Read(), size = screen->AsSprite().size] {
    return Shrink(pixels, size, {width, height}, width, height);
  };
  MainThread::TakeFrom(
      shrink, [onDone](Texture::Pixels room) { Texture(width, height, std::move(room)).EncodeJpeg(quality, onDone); });
}

Texture Screenshot::MakeSmall(const Texture& picture, int times) {
  const Vector2 size = picture.AsSprite().size;
  const int width = picture.Width() / times, height = picture.Height() / times;
  // Size and shape are the same, so nothing is cut off: with times = 4 a picture of 1024 by 512
  // becomes 256 by 128, each pixel the mean of 16.
  return Texture(width, height, Shrink(picture.Read(), size, size, width, height));
}

const Sprite* Screenshot::GetLastCaptureTexture() const {
  return lastCaptureTex ? &lastCaptureTex->AsSprite() : nullptr;
}

void Screenshot::CaptureBackdrop() {
  const std::unique_ptr<Texture> screen = Capture();
  if (!screen) return;
  const auto blur = [pixels = screen->Read(), size = screen->AsSprite().size] {
    // The whole screen is squeezed to the blur's size without cutting, so its proportions may
    // change.
    return Blur::Soften(Shrink(pixels, size, size, Blur::width, Blur::height));
  };
  // Until the soft pixels arrive, GetLastCaptureTexture still gives the earlier backdrop, or null
  // if there was none.
  const Callback<Texture::Pixels> keep{this, [this](Texture::Pixels soft) {
                                         lastCaptureTex =
                                             std::make_unique<Texture>(Blur::width, Blur::height, std::move(soft));
                                       }};
  MainThread::TakeFrom(blur, keep);
}
