#pragma once

#include <memory>
#include <string>

class Texture;

// Draws the world: all drawables that are shown, sorted, in as few calls as possible. Hides SDL and
// OpenGL from all other code.
class Renderer {
 public:
  // False when there is no display, with the reason in `error`.
  static bool Open(bool window, int width, int height, std::string& error);
  static void Close();
  static bool IsOpen();
  // Window events into Input and Screen; false when the window was closed.
  static bool PollEvents();
  static void DrawFrame();
  static void Show();  // puts the drawn frame on the screen

  // The last drawn frame: in memory, and as a PNG file.
  static std::unique_ptr<Texture> Capture();
  static bool SavePicture(const std::string& path);
  static int DrawCalls();
};
