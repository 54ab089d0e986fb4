#include "services/Screenshot.h"

#include <algorithm>
#include <cstdio>

#include "engine/Classes.h"
#include "engine/Clock.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/Renderer.h"
#include "engine/Texture.h"
#include "shell/Core.h"
#include "shell/TooltipManager.h"

template struct Registered<Screenshot>;

namespace {

std::unique_ptr<Texture> Capture() {
  if (!Renderer::IsOpen()) return nullptr;
  Core::Instance()->tooltipManager->KillAllTweenAndDeactive();  // messages over the room are no part of it
  Renderer::DrawFrame();
  return Renderer::Capture();
}

std::string NameFor(DateTime date) {
  char name[48];
  std::snprintf(name, sizeof name, "Screenshot %02d-%02d-%04d_%02d-%02d-%02d.jpg", date.Day(), date.Month(),
                date.Year(), date.Hour(), date.Minute(), date.Second());
  return name;
}

// So few pixels that they melt into each other when they are drawn large again.
std::unique_ptr<Texture> Soften(const Texture& photo) {
  constexpr int square = 24;
  const int width = photo.Width() / square, height = photo.Height() / square;
  const Texture::Pixels pixels = photo.Read();
  Texture::Pixels soft;
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x)
      for (int channel = 0; channel < 4; ++channel) {
        int sum = 0;
        for (int i = 0; i < square * square; ++i) {
          const int row = y * square + i / square, column = x * square + i % square;
          sum += pixels[(static_cast<std::size_t>(row) * photo.Width() + column) * 4 + channel];
        }
        soft.push_back(static_cast<std::uint8_t>(sum / (square * square)));
      }
  return std::make_unique<Texture>(width, height, [soft] { return soft; });
}

}  // namespace

Screenshot::Screenshot() = default;
Screenshot::~Screenshot() = default;

void Screenshot::TakeScreenshot(Callback<std::string> onComplete) { StartRoutine(Photograph(std::move(onComplete))); }

Routine<> Screenshot::Photograph(Callback<std::string> onComplete) {
  co_await EndOfFrame();
  ClearLastScreenshotTextureData();
  lastScreenshot = Capture();
  if (lastScreenshot) {
    lastCaptureTex = Soften(*lastScreenshot);
    constexpr int quality = 90;
    lastScreenshotTextureData = lastScreenshot->EncodeJpeg(quality);
    fileName = NameFor(Clock::LocalNow());
    Files::Write(Files::Cache() + "/" + fileName, lastScreenshotTextureData);
  } else {
    Log::Warning("[Screenshot] There is no screen to take a picture of");
  }
  co_await RealSeconds(0.5f);
  onComplete(lastScreenshot ? GetSaveFolderLocation() + fileName : "");
}

void Screenshot::SaveScreenshot(Callback<std::string> onComplete, Callback<> onFailed) {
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

// In the shape that all screens can show, and not larger than it has to be.
std::string Screenshot::PhotographRoom() {
  constexpr int width = 1280, height = 720, quality = 60;
  const std::unique_ptr<Texture> screen = Capture();
  if (!screen) return "";
  const Texture::Pixels pixels = screen->Read();
  const int columns = std::min(screen->Width(), screen->Height() * width / height), rows = columns * height / width;
  const int left = (screen->Width() - columns) / 2, top = (screen->Height() - rows) / 2;
  Texture::Pixels room;
  room.reserve(std::size_t{4} * width * height);
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) {
      const int row = top + y * rows / height, column = left + x * columns / width;
      const auto pixel = pixels.begin() + 4 * (std::ptrdiff_t{row} * screen->Width() + column);
      room.insert(room.end(), pixel, pixel + 4);
    }
  return Texture(width, height, [&room] { return room; }).EncodeJpeg(quality);
}

const Sprite* Screenshot::GetLastCaptureTexture() const {
  return lastCaptureTex ? &lastCaptureTex->AsSprite() : nullptr;
}

const Sprite* Screenshot::GetTexture2dFromScreen() {
  lastCaptureTex = Capture();
  return lastCaptureTex ? &lastCaptureTex->AsSprite() : nullptr;
}
