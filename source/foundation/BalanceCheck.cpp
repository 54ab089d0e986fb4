/*
 * Compares each balance with the masked copy from its last change, and raises a lasting flag in
 * the record when they differ.
 */
#include "foundation/BalanceCheck.h"

#include <bit>
#include <cstdint>
#include <map>
#include <random>

#include "engine/Log.h"
#include "engine/RunState.h"
#include "foundation/SaveManager.h"

namespace BalanceCheck {
namespace {

RunState<std::map<GlobalPanelType, std::uint64_t>> copies;

bool& Flag() { return SaveManager::privateData().hasForeignBalance; }

// Who searches the memory for a balance doesn't find its copy.
std::uint64_t Mask(double value) {
  static const std::uint64_t mask = std::uint64_t{std::random_device()()} << 32 | std::random_device()();
  // Drawn once per process, so copies mean nothing beyond it.
  return std::bit_cast<std::uint64_t>(value) ^ mask;
}

}  // namespace

void Change(GlobalPanelType currency, double from, double to) {
  // A currency's first change just creates its copy and can't raise the flag.
  const auto copy = copies->try_emplace(currency, Mask(from)).first;
  if (copy->second != Mask(from) && !Flag()) {
    Log::Warning("[BalanceCheck] A balance was changed past the game; this player sends no more reports");
    Flag() = true;
  }
  copy->second = Mask(to);
}

// The record must be loaded before the flag is read.
bool IsFlagged() { return SaveManager::IsLoaded() && Flag(); }

void Forget() { copies->clear(); }

}  // namespace BalanceCheck
