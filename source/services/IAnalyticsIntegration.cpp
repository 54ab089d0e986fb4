/*
 * Splits each text at its first colon, so "time:12:30" gives "time" and "12:30"; one bad key
 * discards the whole table.
 */
#include "services/IAnalyticsIntegration.h"

std::optional<IAnalyticsIntegration::Segmentation> IAnalyticsIntegration::KeysToSementation(
    const std::vector<std::string>& keys) {
  Segmentation table;
  for (const std::string& key : keys) {
    const std::size_t colon = key.find(':');
    if (colon == key.npos || !table.emplace(key.substr(0, colon), key.substr(colon + 1)).second) return std::nullopt;
  }
  return table;
}
