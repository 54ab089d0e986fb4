/*
 * Fills one map in steps, each laid over the one before: the defaults that came with the game, the
 * file kept from an earlier fetch, then the answers of new fetches. All of them pass through Take.
 * The map holds raw JSON; the getters turn it into text, and numbers are read from that text.
 */
#include "backend/config/RemoteConfigManager.h"

#include "backend/cloud/BackendManager.h"
#include "backend/http/HttpClient.h"
#include "engine/DiskWriter.h"
#include "engine/Fields.h"
#include "engine/Files.h"
#include "engine/Json.h"
#include "engine/Log.h"

namespace {

constexpr float timeOut = 15;

// The values of the last run, and those that the game came with.
std::string Kept() { return Files::Cache() + "/remote_config.json"; }
std::string Seeds() { return Files::Assets() + "/cloud/seeds.json"; }

}  // namespace

RemoteConfigManager::RemoteConfigManager() {
  OrderedMap<std::string, JsonText> seeds;
  if (!Json::Read(Files::Read(Seeds()).value_or(""), seeds).empty() || !Take(seeds["remoteConfiguration"].json))
    Log::Error("[RemoteConfigManager] The defaults can't be read");
  // Has to come after the defaults, or they would cover the kept values. A missing file counts as
  // an empty object.
  Take(Files::Read(Kept()).value_or("{}"));
}

// New values come over the old ones; what isn't named keeps its value.
bool RemoteConfigManager::Take(const std::string& json) {
  // Parsed into a map of its own first, so unreadable JSON changes no value.
  OrderedMap<std::string, JsonText> read;
  if (!Json::Read(json, read).empty()) return false;
  for (auto& [key, value] : read) values[key] = std::move(value);
  return true;
}

void RemoteConfigManager::FetchData(Callback<bool> onDone) {
  HttpClient::Instance()->Send({.address = BackendManager::Endpoint("configUrl"), .timeOut = timeOut},
                               {this, [this, onDone](const HttpAnswer& answer) {
                                  const bool isGood = !FailureOf(answer) && Take(answer.body);
                                  // Written only after Take has accepted the body, so a bad answer
                                  // doesn't replace the kept file.
                                  if (isGood) DiskWriter::Write(Kept(), answer.body);
                                  isNew |= isGood;
                                  onDone(isGood);
                                }});
}

std::string RemoteConfigManager::GetStringValue(std::string_view key) const {
  const auto found = values.find(std::string(key));
  if (found == values.end()) return {};
  std::string text;
  return Json::Read(found->second.json, text).empty() ? text : found->second.json;
}

// The low 32 bits of a whole number.
int RemoteConfigManager::GetIntValue(std::string_view key) const {
  std::int64_t number = 0;
  types::ReadNumber(GetStringValue(key), number);
  return static_cast<int>(static_cast<std::uint32_t>(number));
}
