#include "engine/ReadyMemory.h"

#include <malloc.h>

#include <cstdlib>
#include <cstring>

void ReadyMemory::Use(std::size_t size, const std::function<void()>& take) {
  constexpr int kept = 1 << 25;  // the most that the allocator can be told
  mallopt(M_MMAP_THRESHOLD, kept);
  Release();
  take();
  const std::size_t all = size + 4096;  // the driver's begins at a round address
  block = std::malloc(all);
  mallopt(M_MMAP_THRESHOLD, largestKept);
  if (block) touching.emplace([begin = block, all] { std::memset(begin, 0, all); });
}

void ReadyMemory::Release() {
  if (touching) touching->Finish();
  touching.reset();
  std::free(block);
  block = nullptr;
}
