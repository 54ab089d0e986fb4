#pragma once

#include <memory>
#include <string>

class Texture;

// Draws the world: all drawables that are shown, sorted, in as few calls as possible. Hides SDL and
// OpenGL from all other code.
class Renderer {
 public:
  // False when it can't, with the reason in `error`, as players read it.
  static bool Open(bool window, int width, int height, std::string& error);
  static void Close();
  static bool IsOpen();
  // Shows a text in a small window of its own and waits until it was read. Needs no open display.
  static void ShowMessage(const std::string& text);
  // Window events into Input and Screen; false when the window was closed.
  static bool PollEvents();
  // Waits for a part of a second, or until the player does something.
  static void WaitForEvents(double seconds);
  // Draws nothing when the frame equals the last one.
  static void DrawFrame();
  static void Show();  // puts the drawn frame on the screen
  // How long each is meant to stay there, in seconds: for one picture of the screen, or for more of a quick one.
  static double FrameTime();
  // True once the screen hasn't changed for a while.
  static bool IsStill();

  // The last drawn frame: in memory, and as a PNG file.
  static std::unique_ptr<Texture> Capture();
  static bool SavePicture(const std::string& path);
  static int DrawCalls();
  // Pictures are on their way that nobody misses yet.
  static bool IsLoading();
};
