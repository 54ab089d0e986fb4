#include "engine/Standstill.h"

#include <algorithm>
#include <utility>

void Standstill::EndFrame() {
  const auto [now, last] = std::ranges::mismatch(looks, before);
  const bool isStill = now == looks.end() && last == before.end();
  least = std::min(least, static_cast<std::size_t>(now - looks.begin()));
  before = std::exchange(looks, {});
  constexpr int patience = 10;  // things that rest for a moment would be painted anew with each move
  if (isStill || (least >= count && ++frames < patience)) return;
  count = std::exchange(least, all);
  frames = 0;
}
