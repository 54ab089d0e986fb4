#pragma once

// Switches of builds that test levels. They are off in the game.
struct TestingManager {
  static constexpr bool TESTING_BUILD = false;
  static constexpr bool pausing = false;
};
