#include <cstdio>
#include <cstring>

#include "engine/Engine.h"
#include "engine/Renderer.h"
#include "engine/Templates.h"

// The game in a window.
int main() {
  Engine::Start({.window = true, .sound = true});
  if (!Renderer::IsOpen()) {
    std::fputs("Lorvane needs a display.\n", stderr);
    return 1;
  }
  Templates::Make("Samples/Widgets");
  Engine::RunUntilQuit();
  Engine::Stop();
}
