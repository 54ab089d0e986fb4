#pragma once

#include "Folder.h"
#include "Testing.h"
#include "Waiting.h"
#include "engine/Engine.h"
#include "engine/World.h"
#include "foundation/Outside.h"

// The engine runs without a screen, for a new player. No hook may fail meanwhile.
struct Game {
  Game() { Engine::Start({.dataFolder = folder.path}); }
  ~Game() {
    CHECK(World::Faults() == 0);
    *outside = Outside();  // a test's own answers may read its variables, which are gone
    Engine::Stop();
  }
  // The game ends and is started again.
  void Restart() {
    Engine::Stop();
    Engine::Start({.dataFolder = folder.path});
  }
  static void Frames(float seconds) {
    for (int left = static_cast<int>(seconds * 100 + 0.5f); left > 0; --left) Engine::Frame(0.01f);
  }
  // Goes on until the condition holds, which hangs on another thread or program.
  template <class Condition>
  static bool Until(const Condition& condition) {
    return WaitFor(condition, [] { Engine::Frame(0.01f); });
  }

  const Folder folder;
};
