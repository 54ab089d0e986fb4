#include "engine/ReadyMemory.h"

#include <malloc.h>

#include <cstdlib>
#include <cstring>

namespace {
// While it lives, blocks of any size come from memory that the program has already, and go back there.
struct Reuse {
  Reuse() { mallopt(M_MMAP_THRESHOLD, 1 << 25); }  // the most that the allocator can be told
  ~Reuse() { mallopt(M_MMAP_THRESHOLD, ReadyMemory::largestKept); }
};
}  // namespace

void ReadyMemory::Use(std::size_t wanted, const std::function<void()>& take) {
  const Reuse reuse;
  Release();
  take();
  size = wanted + 4096;  // the driver's begins at a round address
}

void ReadyMemory::Prepare() {
  if (block || size == 0) return;
  const Reuse reuse;
  block = std::malloc(size);
  if (block) touching.emplace([begin = block, all = size] { std::memset(begin, 0, all); });
}

void ReadyMemory::GiveBack() {
  if (!block) return;
  Release();
  malloc_trim(0);
}

void ReadyMemory::Release() {
  if (touching) touching->Finish();
  touching.reset();
  std::free(block);
  block = nullptr;
}
