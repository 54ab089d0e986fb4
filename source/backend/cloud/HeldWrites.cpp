#include "backend/cloud/HeldWrites.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <utility>

#include "backend/cloud/BackendDbManager.h"
#include "cloud/TreePath.h"
#include "engine/RunState.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"

namespace {

constexpr std::string_view nobody = "$uid";

// Versions count for this run only: what an earlier one sent is sent again.
struct HeldState {
  std::map<std::string, std::uint64_t> versions;
  std::uint64_t last = 0;
};
RunState<HeldState> held;

auto& Values() { return SaveManager::playerData().pendingDataToSave; }
// Older records may still hold some here.
auto& RawValues() { return SaveManager::playerData().pendingRawDataToSave; }

std::string& TextOf(std::string& entry) { return entry; }
std::string& TextOf(JsonText& entry) { return entry.json; }

template <class Held>
void DropBelow(Held& held, const std::string& path) {
  std::vector<std::string> old;
  for (const auto& [key, value] : held)
    if (TreePath::IsWithin(BackendDbManager::Clean(key), path)) old.push_back(key);
  for (const std::string& key : old) held.erase(key);
}

// A list that gets a child which doesn't continue it goes on as entries by number, as the cloud keeps it.
nlohmann::ordered_json ToEntries(const nlohmann::ordered_json& node) {
  auto entries = nlohmann::ordered_json::object();
  if (node.is_array())
    for (std::size_t i = 0; i < node.size(); ++i) entries[std::to_string(i)] = node[i];
  return entries;
}

void Put(nlohmann::ordered_json& node, std::string_view below, nlohmann::ordered_json value) {
  const std::vector<std::string_view> segments = TreePath::Split(below);
  nlohmann::ordered_json* place = &node;
  for (std::size_t i = 0; i < segments.size(); ++i) {
    const std::string key(segments[i]);
    const bool isNumber = key.find_first_not_of("0123456789") == key.npos && key.size() < 7;
    if (place->is_array() && isNumber && std::stoul(key) <= place->size()) {
      if (std::stoul(key) == place->size()) place->push_back(nullptr);
      place = &(*place)[std::stoul(key)];
      continue;
    }
    if (!place->is_object()) *place = ToEntries(*place);
    if (i + 1 == segments.size() && value.is_null()) return void(place->erase(key));
    place = &(*place)[key];
  }
  *place = std::move(value);
}

// True, with the key, when an entry above the path took the value in.
template <class Held>
bool PutIntoParent(Held& held, const std::string& path, const std::string& json, std::string& parent) {
  for (auto& [key, entry] : held) {
    const std::string plain = BackendDbManager::Clean(key);
    if (!TreePath::IsWithin(path, plain)) continue;
    auto node = nlohmann::ordered_json::parse(TextOf(entry), nullptr, false);
    Put(node, std::string_view(path).substr(plain.size()), nlohmann::ordered_json::parse(json, nullptr, false));
    TextOf(entry) = node.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
    parent = key;
    return true;
  }
  return false;
}

HeldWrites::Ticket Stamp(const std::string& path) { return {path, held->versions[path] = ++held->last}; }

HeldWrites::Ticket HoldOne(const std::string& path, const std::string& json) {
  const std::string plain = BackendDbManager::Clean(path);
  DropBelow(Values(), plain);
  DropBelow(RawValues(), plain);
  std::string parent;
  if (PutIntoParent(Values(), plain, json, parent) || PutIntoParent(RawValues(), plain, json, parent))
    return Stamp(parent);
  Values()[path].json = json;
  return Stamp(path);
}

const std::string* FindHeld(const std::string& path) {
  if (const auto found = Values().find(path); found != Values().end()) return &found->second.json;
  const auto found = RawValues().find(path);
  return found == RawValues().end() ? nullptr : &found->second;
}

bool IsCurrent(const HeldWrites::Ticket& ticket) {
  return FindHeld(ticket.path) && held->versions[ticket.path] == ticket.version;
}

}  // namespace

HeldWrites::Tickets HeldWrites::Hold(const Texts& values) {
  Tickets tickets;
  for (const auto& [path, json] : values) {
    const Ticket ticket = HoldOne(path, json);
    std::erase_if(tickets, [&](const Ticket& old) { return old.path == ticket.path; });
    tickets.push_back(ticket);
  }
  SaveManager::SaveGame();
  return tickets;
}

HeldWrites::Texts HeldWrites::Read(const Tickets& tickets) {
  Texts values;
  for (const Ticket& ticket : tickets)
    if (IsCurrent(ticket)) values[ticket.path] = *FindHeld(ticket.path);
  return values;
}

void HeldWrites::Release(const Tickets& tickets) {
  bool hasChanged = false;
  for (const Ticket& ticket : tickets) {
    if (!IsCurrent(ticket)) continue;
    Values().erase(ticket.path);
    RawValues().erase(ticket.path);
    hasChanged = true;
  }
  if (hasChanged) SaveManager::SaveGame(false);
}

std::string HeldWrites::Complete(const std::string& path, const std::string& json) {
  auto node = nlohmann::ordered_json::parse(json, nullptr, false);
  const std::string now = std::to_string(outside->now().UnixMilliseconds());
  const auto put = [&](const std::string& key, const std::string& value) {
    const std::string plain = BackendDbManager::Clean(key);
    const std::string dated = Utilities::Replace(value, R"({".sv":"timestamp"})", now);
    if (TreePath::IsWithin(plain, path))
      Put(node, std::string_view(plain).substr(path.size()), nlohmann::ordered_json::parse(dated, nullptr, false));
  };
  for (const auto& [key, value] : Values()) put(key, value.json);
  for (const auto& [key, value] : RawValues()) put(key, value);
  return node.is_discarded() || node.is_null() ? ""
                                               : node.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
}

bool HeldWrites::IsEmpty() { return Values().empty() && RawValues().empty(); }

void HeldWrites::Clear() {
  Values().clear();
  RawValues().clear();
  SaveManager::SaveGame();
}

// What already has an id was written later, so it comes last and wins.
void HeldWrites::GiveUser(const std::string& id) {
  const auto values = std::exchange(Values(), {});
  const auto rawValues = std::exchange(RawValues(), {});
  for (const bool isNamed : {false, true}) {
    const auto hold = [&](std::string path, const std::string& json) {
      const std::size_t place = path.find(nobody);
      if ((place == path.npos) != isNamed) return;
      if (!isNamed) path.replace(place, nobody.size(), id);
      HoldOne(path, json);
    };
    for (const auto& [path, value] : values) hold(path, value.json);
    for (const auto& [path, json] : rawValues) hold(path, json);
  }
}

HeldWrites::Tickets HeldWrites::All(const std::string& id) {
  Tickets tickets;
  const auto add = [&](const auto& values) {
    for (const auto& entry : values)
      if (TreePath::IsWithin(BackendDbManager::Clean(entry.first), "users/" + id))
        tickets.push_back({entry.first, held->versions[entry.first]});
  };
  add(Values());
  add(RawValues());
  return tickets;
}
