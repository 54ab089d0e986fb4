/*
 * Answers from the switch for all features, without which IsUnlocked throws; names always throw,
 * and descriptions come from the translations.
 */
#include "backend/config/FeaturesManager.h"

#include <stdexcept>

#include "engine/EnumNames.h"
#include "foundation/Outside.h"
#include "shell/Settings.h"

bool FeaturesManager::IsUnlocked(FeaturesID id) const {
  if (Settings::Get().unlockAllFeatures) return true;
  throw std::out_of_range("Feature id not found! Feature: " + std::string(EnumName(id)));
}

std::string FeaturesManager::GetFeatureName(FeaturesID id) const {
  throw std::out_of_range("Feature name not found! Feature: " + std::string(EnumName(id)));
}

std::string FeaturesManager::GetLockedDescription(FeaturesID id) const {
  // The keys count from 1: ItemCollection, whose value is 0, asks for "feature_desc_1".
  return outside->translate("feature_desc_" + std::to_string(static_cast<int>(id) + 1), "");
}
