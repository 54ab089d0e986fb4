/*
 * Keeps sorted lists as keys of the store: all that an entry says is in its key, so a walk through
 * a range of keys gives children in order. A change to the tree needs Find before the write and
 * Update with the same path after it, which works the entries out anew and replaces those that
 * differ. Choose turns a query into such a range. Complete corrects entries left behind, adds
 * lacking ones and notes for which orders it did so; Doubt takes that note away.
 */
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
// Standings point into this vector, so no order may be added while any are in use.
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
  // Turning all bits of a negative number round, and setting the first bit of the others, makes
  // hex digits compare like numbers: -1 becomes 400fffffffffffff, 0 becomes 8000000000000000 and 1
  // becomes bff0000000000000.
  constexpr std::uint64_t sign = 1ull << 63;
  const auto bits = std::bit_cast<std::uint64_t>(number + 0.0);  // without a negative zero
  char signs[17];
  std::snprintf(signs, sizeof signs, "%016llx", static_cast<unsigned long long>(bits & sign ? ~bits : bits | sign));
  return signs;
}

// Compares like the value.
std::string OrderedText(const nlohmann::json& value) {
  // The first digit ranks the kinds: false and true, numbers, strings, lists and objects, and null
  // last. Strings that agree in their first 200 bytes get the same text, so their keys decide.
  constexpr std::size_t longest = 200;  // what follows doesn't count
  if (value.is_boolean()) return value == true ? "01" : "00";
  if (value.is_number()) return "1" + OrderedSigns(value.get<double>());
  if (!value.is_string()) return value.is_null() ? "4" : "3";
  std::string text = value.get_ref<const std::string&>().substr(0, longest);
  // No separator may get into an entry by way of a value, or it would be taken apart in the wrong
  // places. Bytes beyond ASCII stay as they are, also where char is signed.
  std::ranges::replace_if(text, [](char sign) { return sign >= 0 && sign < ' '; }, ' ');
  return "2" + text;
}

// A child, and the order in which it stands.
using Standing = std::pair<std::string, const Order*>;

// The entries of those that are there. One that lacks by what it's ordered has a null for it.
Ordered::Entries EntriesOf(Store& store, const std::vector<Standing>& standings) {
  // The index of a place divided by two is that of its standing; an even one only shows that the
  // child is there.
  std::vector<std::string> places;  // two for each: the child, and by what it's ordered
  for (const auto& [child, order] : standings) {
    const bool isChild = order->field == "$value" || order->field == "$key";
    places.push_back(KeyInTree(child));
    places.push_back(KeyInTree(isChild ? child : child + "/" + order->field));
  }
  std::vector<std::optional<nlohmann::json>> criteria(standings.size());
  store.ForNodes(places, 1, [&](std::size_t place, std::string_view key, std::string_view leaf) {
    // The child has to be reported before its field, since it sets a null that the field then
    // replaces. A key that goes on below the field's place means that the field is itself an
    // object.
    std::optional<nlohmann::json>& criterion = criteria[place / 2];
    if (place % 2 == 0)
      criterion.emplace();
    else
      criterion = key == places[place] ? nlohmann::json::parse(leaf, nullptr, false) : nlohmann::json::object();
  });
  Ordered::Entries entries;
  for (std::size_t i = 0; i < standings.size(); ++i) {
    // A removed child gets no entry here, which is how Replace comes to delete its old one.
    if (!criteria[i]) continue;
    const auto& [child, order] = standings[i];
    const std::size_t slash = child.rfind('/');
    const std::string key = child.substr(slash + 1);
    // With "Ana" as its "sn", "team/info/7" gets "order/team/info|sn|2Ana|7".
    entries.insert(StartOfEntries(child.substr(0, slash), order->field) + separator +
                   OrderedText(order->field == "$key" ? nlohmann::json(key) : *criteria[i]) + separator + key);
  }
  return entries;
}

// Touches only what differs. The stored text is empty because the key says it all.
void Replace(Store& store, const Ordered::Entries& before, const Ordered::Entries& after) {
  for (const std::string& entry : before)
    if (!after.contains(entry)) store.Delete(entry);
  for (const std::string& entry : after)
    if (!before.contains(entry)) store.Set(entry, "");
}

// --- Children

// Those in lists of that form that the path is, holds or lies in.
void CollectChildren(Store& store, const Segments& path, const Segments& lists, const std::string& place,
                     std::size_t depth, std::vector<std::string>& found) {
  // The list's own names take up the depths below lists.size(), and the child's name comes at that
  // depth. Longer paths are cut there: for "team/info", both "team/info/7" and "team/info/7/sn"
  // give the child "team/info/7", while "team" gives all children of the list.
  if (depth > lists.size()) return found.push_back(place);
  const bool isNamed = depth < lists.size() && lists[depth] != "*";
  if (depth < path.size() || isNamed) {
    const std::string_view name = depth < path.size() ? path[depth] : lists[depth];
    CollectChildren(store, path, lists, TreePath::Join(place, name), depth + 1, found);
  } else {
    // Neither the path nor the form gives a name here, so all that the store has are followed.
    for (const std::string& child : store.NamesBelow(KeyInTree(place)))
      CollectChildren(store, path, lists, TreePath::Join(place, child), depth + 1, found);
  }
}

std::vector<std::string> ChildrenAt(Store& store, const std::string& path, const Order& order) {
  std::vector<std::string> children;
  const Segments segments = TreePath::Split(path);
  if (TreePath::IsOnWay(segments, order.lists)) CollectChildren(store, segments, order.lists, "", 0, children);
  return children;
}

// --- What older clouds have left

constexpr const char* noted = "orders";  // those that are complete
constexpr std::size_t aPortion = 1000;   // others may write meanwhile

// IsOnWay alone would also take a path above or below the list; the same length makes it the list
// itself.
bool Keeps(const Order& order, const Segments& list) {
  return list.size() == order.lists.size() && TreePath::IsOnWay(list, order.lists);
}

// The child that an entry is for; none when only other clouds keep that order.
std::optional<Standing> StandingOf(std::string_view entry) {
  // The key is what follows the last separator, which holds because OrderedText leaves none in the
  // value.
  const std::size_t start = entry.find('/') + 1, field = entry.find(separator),
                    value = entry.find(separator, field + 1);
  if (value == entry.npos) return {};
  const std::string list(entry.substr(start, field - start));
  for (const Order& order : AllOrders())
    if (order.field == entry.substr(field + 1, value - field - 1) && Keeps(order, TreePath::Split(list)))
      return Standing(TreePath::Join(list, entry.substr(entry.rfind(separator) + 1)), &order);
  return {};
}

// A cloud that didn't keep an order yet has changed children and left their entries.
void CorrectEntries(Store& store) {
  // Goes through all entries a portion at a time, each in a step of its own. A full portion sets
  // where the next begins; one that isn't full leaves it empty and ends the loop.
  for (std::string from = "order/", next; !from.empty(); from = next)
    store.Do([&] {
      Ordered::Entries entries;
      std::vector<Standing> standings;
      next.clear();
      std::size_t count = 0;
      store.ForKeys(from, "order0", aPortion, [&](std::string_view entry) {
        // One more sign leads just past this entry, so it isn't read twice.
        if (++count == aPortion) next = std::string(entry) + separator;
        const auto standing = StandingOf(entry);
        // Entries of an order that isn't kept here stay out of the set, so Replace leaves them
        // alone.
        if (!standing) return;
        entries.emplace(entry);
        standings.push_back(*standing);
      });
      Replace(store, entries, EntriesOf(store, standings));
    });
}

}  // namespace

Ordered::Ordered(const char* lists, const char* field) { AllOrders().push_back({TreePath::Split(lists), field}); }

Ordered::Entries Ordered::Find(Store& store, const std::string& path) {
  std::vector<Standing> standings;
  for (const Order& order : AllOrders())
    for (const std::string& child : ChildrenAt(store, path, order)) standings.emplace_back(child, &order);
  return standings.empty() ? Entries() : EntriesOf(store, standings);
}

void Ordered::Update(Store& store, const std::string& path, const Entries& before) {
  Replace(store, before, Find(store, path));
}

// No value means that the order isn't kept, while an empty list means that it is but no child
// fits.
std::optional<std::vector<std::string>> Ordered::Choose(Store& store, const std::string& list, const Query& query,
                                                        std::size_t atMost) {
  const nlohmann::json* field = query.Find("orderBy");
  const Segments names = TreePath::Split(list);
  const auto isKept = [&](const Order& order) { return field && *field == order.field && Keeps(order, names); };
  if (std::ranges::none_of(AllOrders(), isKept)) return {};

  const std::string start = StartOfEntries(list, *field);
  // Without bounds the range takes in all entries of this list and field. Each bound can only
  // narrow it.
  std::string from = start + separator, before = start + behindSeparator;
  // The separator behind the value leads to the first key with that value.
  for (const char* name : {"startAt", "equalTo"})
    if (const nlohmann::json* first = query.Find(name))
      from = std::max(from, start + separator + OrderedText(*first) + separator);
  // The sign behind the separator comes after all keys with that value, yet before longer strings:
  // up to "Ana" takes in each "Ana" but not "Anab".
  for (const char* name : {"endAt", "equalTo"})
    if (const nlohmann::json* last = query.Find(name))
      before = std::min(before, start + separator + OrderedText(*last) + behindSeparator);

  std::vector<std::string> keys;
  const auto add = [&keys](std::string_view entry) { keys.emplace_back(entry.substr(entry.rfind(separator) + 1)); };
  const auto limit = [&](const char* name) {
    const nlohmann::json* most = query.Find(name);
    return most ? std::min(most->get<std::size_t>(), atMost) : atMost;
  };
  const std::size_t last = limit("limitToLast");
  // With both limits, the last ones are taken from among the first: of a to g, a limitToFirst of 5
  // and a limitToLast of 2 leave d and e. Without limitToLast, `last` is atMost and nothing is
  // cut.
  if (query.Find("limitToFirst") || !query.Find("limitToLast")) {
    store.ForKeys(from, before, limit("limitToFirst"), add);
    if (keys.size() > last) keys.erase(keys.begin(), keys.end() - static_cast<std::ptrdiff_t>(last));
  } else {
    store.ForLastKeys(from, before, last, add);
    // They came from the end backwards, but the answer stands in rising order in either case.
    std::ranges::reverse(keys);
  }
  return keys;
}

// The first range is for the node as a list, the second for lists below it. One range over both
// would take in strangers: "order/team-old/" lies between them for "team", as '-' comes before
// '/'.
std::array<Ordered::Range, 2> Ordered::RangesOf(const std::string& node) {
  const std::string start = "order/" + node;
  return {Range{start + separator, start + behindSeparator}, {start + "/", start + "0"}};  // '0' follows '/'
}

void Ordered::Doubt(Store& store) { store.Delete(noted); }

void Ordered::Complete(Store& store) {
  // A set, so that the same orders give the same note in whatever sequence their objects were
  // built.
  std::set<std::string> names{"corrected"};  // which clouds that kept the same orders didn't do
  for (const Order& order : AllOrders()) {
    std::string name = order.field;
    for (const std::string_view part : order.lists) (name += "/") += part;
    names.insert(name);
  }
  const std::string all = nlohmann::json(names).dump();
  if (store.Get(noted) == all) return;
  CorrectEntries(store);
  for (const Order& order : AllOrders()) {
    // Read once, ahead of the portions. EntriesOf looks at each child again within its step, so
    // one removed since then gets no entry.
    const std::vector<std::string> children = ChildrenAt(store, "", order);
    for (std::size_t next = 0; next < children.size(); next += aPortion)
      store.Do([&] {
        std::vector<Standing> standings;
        for (std::size_t i = next; i < std::min(next + aPortion, children.size()); ++i)
          standings.emplace_back(children[i], &order);
        // Nothing is deleted here, since CorrectEntries has already dealt with outdated entries.
        Replace(store, {}, EntriesOf(store, standings));
      });
  }
  // Comes last: if the work breaks off earlier, the next start finds no fitting note and does it
  // again.
  store.Set(noted, all);
}
