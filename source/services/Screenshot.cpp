#include "services/Screenshot.h"

#include <cstdio>

#include "engine/Classes.h"
#include "engine/Clock.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/Renderer.h"
#include "engine/Texture.h"

static const Registered<Screenshot> registered;

namespace {

std::unique_ptr<Texture> Capture() {
  if (!Renderer::IsOpen()) return nullptr;
  Renderer::DrawFrame();
  return Renderer::Capture();
}

std::string NameFor(DateTime date) {
  char name[48];
  std::snprintf(name, sizeof name, "Screenshot %02d-%02d-%04d_%02d-%02d-%02d.jpg", date.Day(), date.Month(),
                date.Year(), date.Hour(), date.Minute(), date.Second());
  return name;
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

const Sprite* Screenshot::GetTexture2dFromScreen() {
  lastCaptureTex = Capture();
  return lastCaptureTex ? &lastCaptureTex->AsSprite() : nullptr;
}
