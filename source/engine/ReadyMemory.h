#pragma once

#include <cstddef>
#include <functional>
#include <optional>

#include "engine/Errand.h"

// Has the memory ready that a driver without a graphics card takes for the next page of pictures. The system hands out
// fresh memory in small pieces, for longer than a frame lasts: another thread has it do so before, while somebody
// plays.
class ReadyMemory {
 public:
  // Larger blocks than that come from the system otherwise, and go back to it at once.
  static constexpr int largestKept = 1 << 18;

  ~ReadyMemory() { Release(); }
  // `take` asks for a block of that size and finds the one that is ready.
  void Use(std::size_t size, const std::function<void()>& take);
  // Prepares the next one, as large as the last.
  void Prepare();
  void GiveBack();

 private:
  void Release();

  std::size_t size = 0;
  void* block = nullptr;
  std::optional<Errand> touching;
};
