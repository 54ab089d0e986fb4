#include "cloud/Store.h"

#include "cloud/FileStore.h"

std::unique_ptr<Store> Store::Open(const std::string& folder, std::string& error, bool replacesDamaged) {
  return FileStore::Open(folder + "/cloud.db", error, replacesDamaged);
}

std::optional<std::pair<std::string, std::string>> Store::First(std::string_view from, std::string_view before) {
  std::optional<std::pair<std::string, std::string>> first;
  ForEach(from, before, 1, [&first](std::string_view key, std::string_view value) { first.emplace(key, value); });
  return first;
}
