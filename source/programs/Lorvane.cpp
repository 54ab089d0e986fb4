#include <cstdio>

#include "engine/Engine.h"
#include "engine/Renderer.h"
#include "shell/StartGame.h"

// The game in a window.
int main() {
  Engine::Start({.window = true, .sound = true});
  if (!Renderer::IsOpen()) {
    std::fputs("Lorvane needs a display.\n", stderr);
    return 1;
  }
  StartGame();
  Engine::RunUntilQuit();
  Engine::Stop();
}
