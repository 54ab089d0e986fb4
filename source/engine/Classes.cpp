/*
 * Keeps the table of component classes, sorted by name, so that Make finds one by binary search. A
 * second index, by type, gives the name of a component at hand. Specimens are made once, at the
 * first request, so a class added after that has none.
 */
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

// Gives the first entry whose name is not smaller: the place to insert a new name, or to find a
// known one. For an unknown name it is the next larger entry or the end, which is why Make
// compares again.
auto PlaceOf(const std::vector<Classes::Entry>& entries, std::string_view name) {
  return std::lower_bound(entries.begin(), entries.end(), name,
                          [](const Classes::Entry& entry, std::string_view key) { return entry.name < key; });
}

}  // namespace

void Classes::Add(std::string_view name, const std::type_info& type, Component* (*make)()) {
  auto& entries = GetTable().entries;
  entries.insert(PlaceOf(entries, name), {std::string(name), make});
  GetTable().names.emplace(type, name);
}

const std::vector<Classes::Entry>& Classes::All() { return GetTable().entries; }

Component* Classes::Make(std::string_view name) {
  const auto place = PlaceOf(All(), name);
  return place != All().end() && place->name == name ? place->make() : nullptr;
}

const std::string& Classes::NameOf(const Component& component) {
  // Through the reference typeid sees the real class of the component, not its base.
  const auto found = GetTable().names.find(typeid(component));
  if (found == GetTable().names.end())
    throw std::logic_error(std::string("not a registered class: ") + typeid(component).name());
  return found->second;
}

// The list outlives main, so that they stay in reach until the very end.
const std::vector<Component*>& Classes::Specimens() {
  static const std::vector<Component*>* const specimens = [] {
    auto* made = new std::vector<Component*>;
    for (const Entry& entry : All()) made->push_back(entry.make());
    return made;
  }();
  return *specimens;
}
