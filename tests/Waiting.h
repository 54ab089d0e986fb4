#pragma once

#include <chrono>
#include <thread>

// Waits for what another thread or program does, however busy the machine is: until the condition holds, with a step of
// the game between. False when that took longer than anybody would wait.
template <class Condition, class Step>
bool WaitFor(const Condition& condition, const Step& step) {
  for (const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(2); !condition(); step()) {
    if (std::chrono::steady_clock::now() > end) return false;
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  return true;
}
