/*
 * Keeps texts by key and reads them as whole numbers, giving the caller's own fallback when a key
 * is absent or its text isn't a number that fits an int.
 */
#include "backend/ABTestManager.h"

#include <charconv>

#include "engine/Log.h"

int ABTestManager::GetValue(std::string_view key, int otherwise) const {
  const auto found = values.find(key);
  if (found == values.end()) return otherwise;
  const std::string& text = found->second;
  int value = otherwise;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  // from_chars stops at the first character that doesn't belong to a number, so its end is
  // compared too: "12" gives 12, while "12px" gives the fallback.
  if (error == std::errc() && end == text.data() + text.size()) return value;
  Log::Warning("A/B Testing " + std::string(key) + " value failed to cast!!");
  return otherwise;
}

void ABTestManager::SetValue(std::string_view key, std::string value) {
  // emplace leaves an existing entry untouched, so the first value set for a key stays.
  if (const auto [place, isNew] = values.emplace(key, value); isNew)
    Log::Info("A/B Testing " + std::string(key) + " set new value : " + value);
  else
    Log::Warning("A/B Testing " + std::string(key) + " has a value already");
}
