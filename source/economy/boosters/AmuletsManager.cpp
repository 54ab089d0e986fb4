#include "economy/boosters/AmuletsManager.h"

#include "foundation/SaveManager.h"

namespace {
int& Count(int id) { return SaveManager::playerData().privateData.currentAmulet.at(id); }
}  // namespace

int AmuletsManager::GetCurrentAmuletOwned(int id) const { return Count(id); }

int AmuletsManager::IncreaseCurrentAmuletOwned(int id, int amount, std::string_view, std::string_view) {
  Count(id) += amount;
  SaveManager::SaveGame();
  return Count(id);
}

int AmuletsManager::DecreaseCurrentAmuletOwned(int id, std::string_view actionType) {
  return IncreaseCurrentAmuletOwned(id, -1, {}, actionType);
}
