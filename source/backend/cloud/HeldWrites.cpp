/*
 * Keeps writes in the player's record, by path, until they are released. Hold folds each new value
 * into what is held already and hands out a ticket with the entry's version. Read and Release heed
 * a ticket only while that version is current, so a value that changed after it was sent stays
 * held.
 */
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

// Stands in a path for the user's id until GiveUser puts the real one there.
constexpr std::string_view nobody = "$uid";

// Versions count for this run only: what an earlier one sent is sent again.
struct HeldState {
  // By the key of the entry. One that an earlier run left has none, so it reads as 0 both in All
  // and in IsCurrent, and its ticket is valid.
  std::map<std::string, std::uint64_t> versions;
  std::uint64_t last = 0;
};
RunState<HeldState> held;

// Older records may still hold some in a list of their own: the first look takes them over.
auto& Values() {
  PlayerData& player = SaveManager::playerData();
  for (const auto& [path, json] : std::exchange(player.pendingRawDataToSave, {}))
    player.pendingDataToSave[path].json = json;
  return player.pendingDataToSave;
}

void DropBelow(const std::string& path) {
  // Collected first, since erasing within the loop would invalidate its iterator.
  std::vector<std::string> old;
  for (const auto& [key, value] : Values())
    if (TreePath::IsWithin(BackendDbManager::Clean(key), path)) old.push_back(key);
  for (const std::string& key : old) Values().erase(key);
}

// A list that gets a child which doesn't continue it goes on as entries by number, as the cloud keeps it.
nlohmann::ordered_json ToEntries(const nlohmann::ordered_json& node) {
  // Anything but a list, such as a number or null, leaves nothing behind: it gives way to an empty
  // object.
  auto entries = nlohmann::ordered_json::object();
  if (node.is_array())
    for (std::size_t i = 0; i < node.size(); ++i) entries[std::to_string(i)] = node[i];
  return entries;
}

// Sets the value at a path below the node and makes what is missing on the way. In [a, b] the key
// 2 continues the list, while 5 turns it into {"0": a, "1": b, "5": value}.
void Put(nlohmann::ordered_json& node, std::string_view below, nlohmann::ordered_json value) {
  const std::vector<std::string_view> segments = TreePath::Split(below);
  nlohmann::ordered_json* place = &node;
  for (std::size_t i = 0; i < segments.size(); ++i) {
    const std::string key(segments[i]);
    // Fewer than seven digits keep stoul within its range.
    const bool isNumber = key.find_first_not_of("0123456789") == key.npos && key.size() < 7;
    if (place->is_array() && isNumber && std::stoul(key) <= place->size()) {
      if (std::stoul(key) == place->size()) place->push_back(nullptr);
      place = &(*place)[std::stoul(key)];
      continue;
    }
    if (!place->is_object()) *place = ToEntries(*place);
    // Null deletes, so the key goes. Within a list the element becomes null instead, and the
    // others keep their places.
    if (i + 1 == segments.size() && value.is_null()) return void(place->erase(key));
    place = &(*place)[key];
  }
  *place = std::move(value);
}

// True, with the key, when an entry above the path took the value in.
bool PutIntoParent(const std::string& path, const std::string& json, std::string& parent) {
  for (auto& [key, entry] : Values()) {
    const std::string plain = BackendDbManager::Clean(key);
    if (!TreePath::IsWithin(path, plain)) continue;
    auto node = nlohmann::ordered_json::parse(entry.json, nullptr, false);
    Put(node, std::string_view(path).substr(plain.size()), nlohmann::ordered_json::parse(json, nullptr, false));
    // Invalid UTF-8 is replaced, as dump would throw otherwise.
    entry.json = node.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
    parent = key;
    return true;
  }
  return false;
}

HeldWrites::Ticket Stamp(const std::string& path) { return {path, held->versions[path] = ++held->last}; }

// What is held below the path goes first, as the new value replaces it. The ticket names the entry
// that took the value in, which may be one above the path.
HeldWrites::Ticket HoldOne(const std::string& path, const std::string& json) {
  const std::string plain = BackendDbManager::Clean(path);
  DropBelow(plain);
  std::string parent;
  if (PutIntoParent(plain, json, parent)) return Stamp(parent);
  Values()[path].json = json;
  return Stamp(path);
}

bool IsCurrent(const HeldWrites::Ticket& ticket) {
  return Values().contains(ticket.path) && held->versions[ticket.path] == ticket.version;
}

}  // namespace

HeldWrites::Tickets HeldWrites::Hold(const Texts& values) {
  Tickets tickets;
  for (const auto& [path, json] : values) {
    const Ticket ticket = HoldOne(path, json);
    // With "a" held, writing "a/x" and "a/y" stamps "a" twice, say 5 and 6. Only the ticket with 6
    // is still current.
    std::erase_if(tickets, [&](const Ticket& old) { return old.path == ticket.path; });
    tickets.push_back(ticket);
  }
  SaveManager::SaveGame();
  return tickets;
}

HeldWrites::Texts HeldWrites::Read(const Tickets& tickets) {
  Texts values;
  for (const Ticket& ticket : tickets)
    if (IsCurrent(ticket)) values[ticket.path] = Values()[ticket.path].json;
  return values;
}

// If version 3 was sent and the entry is at 4 by now, it stays for the next write.
void HeldWrites::Release(const Tickets& tickets) {
  bool hasChanged = false;
  for (const Ticket& ticket : tickets) {
    if (!IsCurrent(ticket)) continue;
    Values().erase(ticket.path);
    hasChanged = true;
  }
  if (hasChanged) SaveManager::SaveGame(false);
}

// Lays what is held at or below the path over the given json, with this device's time for the
// cloud's timestamps. An entry above the path isn't looked into. Empty means that nothing is
// there.
std::string HeldWrites::Complete(const std::string& path, const std::string& json) {
  auto node = nlohmann::ordered_json::parse(json, nullptr, false);
  const std::string now = std::to_string(outside->now().UnixMilliseconds());
  for (const auto& [key, value] : Values()) {
    const std::string plain = BackendDbManager::Clean(key);
    const std::string dated = Utilities::Replace(value.json, R"({".sv":"timestamp"})", now);
    if (TreePath::IsWithin(plain, path))
      Put(node, std::string_view(plain).substr(path.size()), nlohmann::ordered_json::parse(dated, nullptr, false));
  }
  return node.is_discarded() || node.is_null() ? ""
                                               : node.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
}

bool HeldWrites::IsEmpty() { return Values().empty(); }

// Versions stay and the counter goes on, so an old ticket can't match a path that is held anew.
void HeldWrites::Clear() {
  Values().clear();
  SaveManager::SaveGame();
}

// What already has an id was written later, so it comes last and wins.
void HeldWrites::GiveUser(const std::string& id) {
  // Taken out as a whole and held again one by one, so that renamed paths merge with the others.
  // Each gets a new version, which makes earlier tickets stale.
  const auto values = std::exchange(Values(), {});
  for (const bool isNamed : {false, true})
    for (auto [path, value] : values) {
      const std::size_t place = path.find(nobody);
      // The first round takes the paths with the placeholder, the second the rest. With the id 7,
      // "users/$uid/a" becomes "users/7/a", and a held "users/7/a" then replaces it.
      if ((place == path.npos) != isNamed) continue;
      if (!isNamed) path.replace(place, nobody.size(), id);
      HoldOne(path, value.json);
    }
}

HeldWrites::Tickets HeldWrites::All(const std::string& id) {
  Tickets tickets;
  for (const auto& [path, value] : Values())
    if (TreePath::IsWithin(BackendDbManager::Clean(path), "users/" + id))
      tickets.push_back({path, held->versions[path]});
  return tickets;
}
