#pragma once

#include <memory>
#include <string>

class Texture;

// Draws the world: all drawables that are shown, sorted, in as few calls as possible.
class Renderer {
 public:
  // False when it can't, with the reason in `error`, as players read it.
  static bool Open(bool window, int width, int height, std::string& error);
  static void Close();
  static bool IsOpen();
  // Draws nothing when the frame equals the last one.
  static void DrawFrame();
  static void Show();  // puts the drawn frame on the screen
  // True once the screen hasn't changed for a while.
  static bool IsStill();
  // It may change now.
  static void Wake();
  // The next frame is drawn even if it equals the last one.
  static void DrawAnew();

  // The last drawn frame: in memory, and as a PNG file.
  static std::unique_ptr<Texture> Capture();
  static bool SavePicture(const std::string& path);
  static int DrawCalls();
  // Pictures are on their way that nobody misses yet.
  static bool IsLoading();
};
