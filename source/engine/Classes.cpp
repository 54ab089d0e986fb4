#include "engine/Classes.h"

#include <algorithm>
#include <map>
#include <stdexcept>
#include <typeindex>

namespace {

// Filled before main starts, hence made at first use.
struct Table {
  std::vector<Classes::Entry> entries;
  std::map<std::type_index, std::string> names;
};

Table& GetTable() {
  static Table table;
  return table;
}

}  // namespace

void Classes::Add(std::string_view name, const std::type_info& type, Component* (*make)()) {
  auto& entries = GetTable().entries;
  const auto place = std::lower_bound(entries.begin(), entries.end(), name,
                                      [](const Entry& entry, std::string_view key) { return entry.name < key; });
  entries.insert(place, {std::string(name), make});
  GetTable().names.emplace(type, name);
}

const std::vector<Classes::Entry>& Classes::All() { return GetTable().entries; }

Component* Classes::Make(std::string_view name) {
  for (const Entry& entry : All())
    if (entry.name == name) return entry.make();
  return nullptr;
}

const std::string& Classes::NameOf(const Component& component) {
  const auto found = GetTable().names.find(typeid(component));
  if (found == GetTable().names.end())
    throw std::logic_error(std::string("not a registered class: ") + typeid(component).name());
  return found->second;
}

const std::vector<Component*>& Classes::Specimens() {
  static const std::vector<Component*> specimens = [] {
    std::vector<Component*> made;
    for (const Entry& entry : All()) made.push_back(entry.make());
    return made;
  }();
  return specimens;
}
