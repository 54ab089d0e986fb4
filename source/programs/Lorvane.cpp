#include <cstdio>

#include "engine/Engine.h"
#include "engine/Renderer.h"
#include "engine/Setup.h"
#include "shell/title/StartGame.h"

// The game in a window. Arguments are settings: lorvane folder=/tmp/second cloud.address=http://...
int main(int count, char** arguments) {
  if (!Setup::TakeArguments(count - 1, arguments + 1)) {
    std::fputs("usage: lorvane [SETTING=VALUE...]   (they stand in assets/settings.txt)\n", stderr);
    return 2;
  }
  Engine::Start({.dataFolder = Setup::Text("folder"), .window = true, .sound = true});
  if (!Renderer::IsOpen()) {
    std::fputs("Lorvane needs a display.\n", stderr);
    return 1;
  }
  StartGame();
  Engine::RunUntilQuit();
  Engine::Stop();
}
