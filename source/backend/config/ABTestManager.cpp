/*
 * Keeps texts by key and gives them out as whole numbers, or the caller's default when the key is
 * missing or its text is no number.
 */
#include "backend/config/ABTestManager.h"

#include "engine/Log.h"
#include "foundation/DataTexts.h"
#include "shell/Core.h"

ABTestManager& ABTests() { return *Core::Instance()->abTestManager; }

int ABTestManager::GetValue(std::string_view key, int otherwise) const {
  const auto found = values.find(key);
  if (found == values.end()) return otherwise;
  try {
    return Utilities::ParseNumber(found->second);
  } catch (const std::invalid_argument&) {
    Log::Warning("A/B Testing " + std::string(key) + " value failed to cast!!");
    return otherwise;
  }
}

void ABTestManager::SetValue(std::string_view key, std::string value) {
  // emplace leaves an existing entry alone: with "1" held, setting "2" only logs the warning and
  // the key stays at 1.
  if (const auto [place, isNew] = values.emplace(key, value); isNew)
    Log::Debug("A/B Testing " + std::string(key) + " set new value : " + value);
  else
    Log::Warning("A/B Testing " + std::string(key) +
                 " Key already exists! Replacing value could caused an inconsistent behaviour!");
}
