#include "foundation/BalanceCheck.h"

#include <bit>
#include <cstdint>
#include <map>
#include <random>

#include "engine/Log.h"
#include "engine/RunState.h"

namespace BalanceCheck {
namespace {

struct Copies {
  std::map<GlobalPanelType, std::uint64_t> masked;
  bool isFlagged = false;
};
RunState<Copies> copies;

// Who searches the memory for a balance doesn't find its copy.
std::uint64_t Mask(double value) {
  static const std::uint64_t mask = std::uint64_t{std::random_device()()} << 32 | std::random_device()();
  return std::bit_cast<std::uint64_t>(value) ^ mask;
}

}  // namespace

void Change(GlobalPanelType currency, double from, double to) {
  const auto copy = copies->masked.try_emplace(currency, Mask(from)).first;
  if (copy->second != Mask(from) && !copies->isFlagged) {
    Log::Warning("[BalanceCheck] A balance was changed past the game; this run sends no more reports");
    copies->isFlagged = true;
  }
  copy->second = Mask(to);
}

bool IsFlagged() { return copies->isFlagged; }

void Forget() { *copies = {}; }

}  // namespace BalanceCheck
