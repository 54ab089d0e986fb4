#pragma once

#include <memory>
#include <string>

#include "engine/Callback.h"
#include "engine/Component.h"

class Texture;
struct Sprite;

// Takes pictures of the screen: photos that players keep or share, and the room that lies behind levels.
class Screenshot final : public Component {
 public:
  Screenshot();
  ~Screenshot() override;

  // Tells the file that SaveScreenshot would write, or an empty name when no picture came about.
  void TakeScreenshot(Callback<std::string> onComplete);
  // Keeps the last photo among the player's pictures.
  void SaveScreenshot(Callback<std::string> onComplete, Callback<> onFailed = {});
  const Sprite* GetLastScreenshotSprite() const;
  void ClearLastScreenshotTextureData();
  static std::string GetSaveFolderLocation();

  // Keeps the screen as it is now, blurred, until the next call. It is there in a later frame.
  void CaptureBackdrop();
  // None before the first in this run.
  const Sprite* GetLastCaptureTexture() const;

  // The middle of the screen as it is now, as a JPEG file for others to look at. Comes in a later frame; empty without
  // a display.
  static void PhotographRoom(Callback<std::string> onDone);

  // A copy that is so many times smaller.
  static Texture MakeSmall(const Texture& picture, int times);

 private:
  Routine<> Photograph(Callback<std::string> onComplete);

  std::string fileName;
  std::string lastScreenshotTextureData;  // as a JPEG file
  std::unique_ptr<Texture> lastScreenshot;
  std::unique_ptr<Texture> lastCaptureTex;
};
