#pragma once

#include <string>

// The game's window on the desktop, or a surface in memory where nobody looks: what OpenGL draws on. It opens as
// players left it, tells the game what they do in it, and knows the pace of its screen.
class Window {
 public:
  // False when it can't, with the reason in `error`, as players read it.
  static bool Open(bool isShown, int width, int height, std::string& error);
  static void Close();
  static bool IsShown();
  // Its events into Input and Screen; false when it was closed.
  static bool PollEvents();
  // Waits for a part of a second, or until the player does something.
  static void WaitForEvents(double seconds);
  static void ShowFrame();
  // How long each is meant to stay there, in seconds: for one picture of the screen, or for more of a quick one.
  static double FrameTime();
  // Shows a text in a small window of its own and waits until it was read. Needs no open one.
  static void ShowMessage(const std::string& text);
};
