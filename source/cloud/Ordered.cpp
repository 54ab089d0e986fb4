#include "cloud/Ordered.h"

#include <algorithm>
#include <bit>
#include <cstdio>
#include <nlohmann/json.hpp>

#include "cloud/Query.h"
#include "cloud/Store.h"
#include "cloud/TreePath.h"

namespace {

using Segments = std::vector<std::string_view>;

struct Order {
  Segments lists;  // as in "team/info"
  std::string field;
};
std::vector<Order>& AllOrders() {
  static std::vector<Order> all;
  return all;
}

// An entry is "order/LIST|FIELD|VALUE|KEY", where a sign that no key has stands for each "|".
constexpr char separator = '\x01', behindSeparator = '\x02';

std::string StartOfEntries(const std::string& list, const std::string& field) {
  return "order/" + list + separator + field;
}
std::string KeyInTree(const std::string& path) { return "tree/" + path; }

// --- Entries

// The signs of a positive double are in order, those of a negative one the other way round.
std::string OrderedSigns(double number) {
  constexpr std::uint64_t sign = 1ull << 63;
  const auto bits = std::bit_cast<std::uint64_t>(number + 0.0);  // without a negative zero
  char signs[17];
  std::snprintf(signs, sizeof signs, "%016llx", static_cast<unsigned long long>(bits & sign ? ~bits : bits | sign));
  return signs;
}

// Compares like the value.
std::string OrderedText(const nlohmann::json& value) {
  constexpr std::size_t longest = 200;  // what follows doesn't count
  if (value.is_boolean()) return value == true ? "01" : "00";
  if (value.is_number()) return "1" + OrderedSigns(value.get<double>());
  if (!value.is_string()) return value.is_null() ? "4" : "3";
  std::string text = value.get_ref<const std::string&>().substr(0, longest);
  std::ranges::replace_if(
      text, [](char sign) { return sign >= 0 && sign < ' '; }, ' ');
  return "2" + text;
}

// By what a child is ordered: null when it lacks that, none when there is no such child.
std::optional<nlohmann::json> CriterionOf(Store& store, const std::string& child, const std::string& field) {
  const bool isChild = field == "$value" || field == "$key";
  const std::string place = KeyInTree(isChild ? child : child + "/" + field);
  std::optional<nlohmann::json> found;
  store.ForNode(place, 1, [&](std::string_view key, std::string_view leaf) {
    found = key == place ? nlohmann::json::parse(leaf, nullptr, false) : nlohmann::json::object();
  });
  if (found && field == "$key") return child.substr(child.rfind('/') + 1);
  if (!found) store.ForNode(KeyInTree(child), 1, [&found](std::string_view, std::string_view) { found.emplace(); });
  return found;
}

void AddEntry(Store& store, const std::string& child, const Order& order, Ordered::Entries& entries) {
  const auto criterion = CriterionOf(store, child, order.field);
  const std::size_t slash = child.rfind('/');
  if (criterion)
    entries.insert(StartOfEntries(child.substr(0, slash), order.field) + separator + OrderedText(*criterion) +
                   separator + child.substr(slash + 1));
}

// --- Children

std::vector<std::string> ChildrenOf(Store& store, const std::string& node) {
  std::vector<std::string> children;
  const std::string place = KeyInTree(node) + "/", behind = KeyInTree(node) + "0";  // '0' follows '/'
  for (std::string from = place; const auto found = store.First(from, behind);) {
    const std::string& key = found->first;
    const std::size_t slash = key.find('/', place.size());
    children.push_back(TreePath::Join(node, key.substr(place.size(), slash - place.size())));
    from = slash == key.npos ? key + separator : key.substr(0, slash) + "0";
  }
  return children;
}

// Those in lists of that form that the path is, holds or lies in.
void CollectChildren(Store& store, const Segments& path, const Segments& lists, const std::string& place,
                     std::size_t depth, std::vector<std::string>& found) {
  if (depth > lists.size()) return found.push_back(place);
  const std::string_view name = depth < lists.size() ? lists[depth] : "*";
  if (depth < path.size()) {
    if (name == "*" || name == path[depth])
      CollectChildren(store, path, lists, TreePath::Join(place, path[depth]), depth + 1, found);
  } else if (name != "*") {
    CollectChildren(store, path, lists, TreePath::Join(place, name), depth + 1, found);
  } else {
    for (const std::string& child : ChildrenOf(store, place))
      CollectChildren(store, path, lists, child, depth + 1, found);
  }
}

std::vector<std::string> ChildrenAt(Store& store, const std::string& path, const Order& order) {
  std::vector<std::string> children;
  CollectChildren(store, TreePath::Split(path), order.lists, "", 0, children);
  return children;
}

}  // namespace

Ordered::Ordered(const char* lists, const char* field) { AllOrders().push_back({TreePath::Split(lists), field}); }

Ordered::Entries Ordered::Find(Store& store, const std::string& path) {
  Entries entries;
  for (const Order& order : AllOrders())
    for (const std::string& child : ChildrenAt(store, path, order)) AddEntry(store, child, order, entries);
  return entries;
}

void Ordered::Update(Store& store, const std::string& path, const Entries& before) {
  const Entries after = Find(store, path);
  for (const std::string& entry : before)
    if (!after.contains(entry)) store.Delete(entry);
  for (const std::string& entry : after)
    if (!before.contains(entry)) store.Set(entry, "");
}

std::optional<std::vector<std::string>> Ordered::Choose(Store& store, const std::string& list, const Query& query,
                                                        std::size_t atMost) {
  const nlohmann::json* field = query.Find("orderBy");
  const Segments names = TreePath::Split(list);
  const auto isKept = [&](const Order& order) {
    return field && *field == order.field &&
           std::ranges::equal(names, order.lists, [](auto name, auto form) { return form == "*" || form == name; });
  };
  if (std::ranges::none_of(AllOrders(), isKept)) return {};

  const std::string start = StartOfEntries(list, *field);
  std::string from = start + separator, before = start + behindSeparator;
  for (const char* name : {"startAt", "equalTo"})
    if (const nlohmann::json* first = query.Find(name))
      from = std::max(from, start + separator + OrderedText(*first) + separator);
  for (const char* name : {"endAt", "equalTo"})
    if (const nlohmann::json* last = query.Find(name))
      before = std::min(before, start + separator + OrderedText(*last) + behindSeparator);

  std::vector<std::string> keys;
  const auto add = [&keys](std::string_view entry, std::string_view) {
    keys.emplace_back(entry.substr(entry.rfind(separator) + 1));
  };
  const auto limit = [&](const char* name) {
    const nlohmann::json* most = query.Find(name);
    return most ? std::min(most->get<std::size_t>(), atMost) : atMost;
  };
  const std::size_t last = limit("limitToLast");
  if (query.Find("limitToFirst") || !query.Find("limitToLast")) {
    store.ForEach(from, before, limit("limitToFirst"), add);
    if (keys.size() > last) keys.erase(keys.begin(), keys.end() - static_cast<std::ptrdiff_t>(last));
  } else {
    store.ForLast(from, before, last, add);
    std::ranges::reverse(keys);
  }
  return keys;
}

void Ordered::Complete(Store& store) {
  constexpr const char* noted = "orders";
  std::set<std::string> names;
  for (const Order& order : AllOrders()) {
    std::string name = order.field;
    for (const std::string_view part : order.lists) (name += "/") += part;
    names.insert(name);
  }
  const std::string all = nlohmann::json(names).dump();
  if (store.Get(noted) == all) return;
  for (const Order& order : AllOrders()) {
    constexpr std::size_t atOnce = 1000;  // others may write meanwhile
    const std::vector<std::string> children = ChildrenAt(store, "", order);
    for (std::size_t next = 0; next < children.size(); next += atOnce)
      store.Do([&] {
        Entries entries;
        for (std::size_t i = next; i < std::min(next + atOnce, children.size()); ++i)
          AddEntry(store, children[i], order, entries);
        for (const std::string& entry : entries) store.Set(entry, "");
      });
  }
  store.Set(noted, all);
}
