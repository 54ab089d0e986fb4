#include <chrono>
#include <cstdio>
#include <functional>

#include "engine/Engine.h"

namespace {

double Milliseconds(const std::function<void()>& run) {
  const auto start = std::chrono::steady_clock::now();
  run();
  return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

}  // namespace

int main() {
  Engine::Start({});
  std::printf("an empty frame: %.4f ms\n", Milliseconds([] { Engine::Frame(0.02f); }));
  Engine::Stop();
}
