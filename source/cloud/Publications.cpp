/*
 * Keeps in the store since when each package of the manifest has had its present hash. Note
 * compares the manifest with what is stored, and List gives out the times without the hashes.
 */
#include "cloud/Publications.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "cloud/Store.h"
#include "engine/Files.h"

namespace {

constexpr const char* key = "publications";  // {"1-1_data": {"hash": "...", "time": 1767225600000}, ...}

// Lacking or broken text counts as an empty object.
nlohmann::json ReadObject(const std::optional<std::string>& text) {
  const nlohmann::json read = text ? nlohmann::json::parse(*text, nullptr, false) : nlohmann::json();
  return read.is_object() ? read : nlohmann::json::object();
}

}  // namespace

void Publications::Note(std::int64_t now) {
  const nlohmann::json known = ReadObject(store.Get(key)), packages = ReadObject(Files::Read(folder + "/manifest"));
  // Later than all before, also when the machine's clock was set back.
  for (const auto& [name, package] : known.items()) now = std::max(now, package["time"].get<std::int64_t>() + 1);
  // Starts empty, so packages that have left the manifest drop out.
  nlohmann::json published = nlohmann::json::object();
  for (const auto& [name, hash] : packages.items()) {
    const auto old = known.find(name);
    const bool isSame = old != known.end() && (*old)["hash"] == hash;
    // The same hash keeps its time. With 900 as the latest known time and the clock at 700, a new
    // hash gets 901.
    published[name] = isSame ? *old : nlohmann::json{{"hash", hash}, {"time", now}};
  }
  if (published != known) store.Set(key, published.dump());
}

std::string Publications::List() const {
  const nlohmann::json published = ReadObject(store.Get(key));
  nlohmann::json times = nlohmann::json::object();
  for (const auto& [name, package] : published.items()) times[name] = package["time"];
  return nlohmann::json{{"android", times}}.dump();
}
