/*
 * Keeps the JSON tree in a store that has one entry for each leaf. Reads ask Computed first where
 * nodes may be computed, then put the leaves of a key range together again and turn numbered
 * children into lists. Writes remove what stood at and below a path, and parents that were plain
 * values, before they set the new leaves and bring the ordered lists up to date. The work is
 * charged through Count to `left`, which a Limit sets for as long as it lives, so costs are mostly
 * counted before the store is asked.
 */
#include "cloud/Tree.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <vector>

#include "cloud/Computed.h"
#include "cloud/Limits.h"
#include "cloud/Ordered.h"
#include "cloud/Query.h"
#include "cloud/Refusal.h"
#include "cloud/Store.h"
#include "cloud/TreePath.h"

namespace {

// The empty path gives "tree" itself, and "a/b" gives "tree/a/b".
std::string Key(std::string_view path) { return TreePath::Join("tree", path); }

// Objects whose children are numbered from 0, without a gap, become lists.
void MakeLists(nlohmann::json& node) {
  if (!node.is_object()) return;
  // Children come first, as the node may be moved into a list below.
  for (nlohmann::json& child : node) MakeLists(child);
  std::size_t count = 0;
  for (const auto& [key, child] : node.items()) {
    // At most six digits pass here, so std::stoul can neither throw nor overflow.
    if (!TreePath::IsPlace(key)) return;
    count = std::max(count, std::stoul(key) + 1);
  }
  // `count` is the highest number plus one. Keys "0" and "2" give 3 for two children: there is a
  // gap, and the node stays an object. An empty object stays one too.
  if (node.empty() || count > node.size()) return;
  nlohmann::json list = nlohmann::json::array();
  // Goes by number, since the object holds its keys in the order of text, with "10" before "2".
  for (std::size_t i = 0; i < count; ++i) list.push_back(std::move(node[std::to_string(i)]));
  node = std::move(list);
}

nlohmann::json Parse(std::string_view leaf) {
  // Parses without exceptions: a broken leaf comes back as discarded and becomes a Refusal.
  nlohmann::json value = nlohmann::json::parse(leaf, nullptr, false);
  if (value.is_discarded()) throw Refusal{500, "the cloud can't read this"};
  return value;
}

Refusal TooMuch() { return {413, "this is too much for one answer"}; }

bool IsTimestamp(const nlohmann::json& value) {
  return value.is_object() && value.size() == 1 && value.contains(".sv") && value[".sv"] == "timestamp";
}

// Empty lists and objects have no child that could stand for them, so they are stored as leaves
// themselves.
bool IsLeaf(const nlohmann::json& value) { return !value.is_structured() || value.empty() || IsTimestamp(value); }

void Place(nlohmann::json& node, std::string_view below, std::string_view leaf) {
  nlohmann::json* part = &node;
  // Missing nodes on the way become objects, also for names like "0", until MakeLists runs. When
  // nothing is below, the leaf becomes the whole node.
  for (const std::string_view name : TreePath::Split(below)) part = &(*part)[std::string(name)];
  *part = Parse(leaf);
}

// A bound in place of SIZE_MAX, which would overflow when multiplied by aValue.
constexpr std::size_t all = 100'000'000;
constexpr std::size_t aValue = Store::anEntry;  // bytes that take as long as another value,
constexpr std::size_t aLook = 5 * aValue;       // also where nothing is found
constexpr std::size_t aPath = 200;              // bytes of the longest that games write

}  // namespace

void Tree::Count(std::size_t bytes) const {
  // Even 0 bytes cost one value, and 2.5 times aValue cost three.
  const std::size_t values = 1 + bytes / aValue;
  // Compared before it is subtracted, so `left` never wraps around, and a refused request leaves
  // it as it was.
  if (values > left) throw Refusal{413, "this is too much for one request"};
  left -= values;
}

// Who reads more gets a Refusal for certain, so the store needn't look for it.
std::size_t Tree::BytesLeft() const { return std::min(left, all) * aValue; }

nlohmann::json Tree::Read(const std::string& path) const {
  Computed::Result computed = Computed::Read(*this, path, now());
  return computed ? std::move(*computed) : ReadStored(path);
}

nlohmann::ordered_json Tree::Read(const std::string& path, const Query& query) const {
  // Each stored child costs six values for the look alone: one, and five for aLook. With 600 left
  // that allows 100 keys, and the one more makes sure that a list that is too long meets a Refusal
  // instead of coming back cut short.
  const auto keys = Ordered::Choose(store, path, query, std::min(left / (1 + aLook / aValue), Limits::read) + 1);
  // No order is kept for this query, so the whole node is read and the query chooses from it.
  if (!keys) return query.Choose(Read(path));
  nlohmann::json chosen = nlohmann::json::object();
  constexpr std::size_t atOnce = 200;
  std::size_t count = 0;
  for (auto next = keys->begin(); next != keys->end();) {
    std::vector<std::string> paths;
    const auto first = next;
    for (; next != keys->end() && paths.size() < atOnce; ++next) paths.push_back(TreePath::Join(path, *next));
    std::vector<nlohmann::json> children = ReadAll(paths);
    for (std::size_t i = 0; i < children.size(); ++i) {
      // Counts on over all portions, so the bound holds for the whole answer.
      if ((count += CountValues(children[i])) > Limits::read) throw TooMuch();
      chosen[first[static_cast<std::ptrdiff_t>(i)]] = std::move(children[i]);
    }
  }
  return query.Choose(chosen);  // an older cloud may have changed a child and left its place as it was
}

std::size_t Tree::CountChosen(const std::string& path, const Query& query) const {
  // A list whose order isn't kept counts as 0.
  return Ordered::Choose(store, path, query, all).value_or(std::vector<std::string>()).size();
}

// Those that hold much are read once more, each for itself: all of them at once could be too much.
std::vector<nlohmann::json> Tree::ReadAll(const std::vector<std::string>& paths) const {
  constexpr std::size_t few = 100;
  std::vector<nlohmann::json> nodes(paths.size());
  // `stored` leads from a place in the joint request back to the index in `paths`, as computed
  // nodes are left out of it. `counts` goes by the index in `paths`.
  std::vector<std::size_t> stored, counts(paths.size());
  std::vector<std::string> places;
  for (std::size_t i = 0; i < paths.size(); ++i) {
    if (Computed::Result computed = Computed::Read(*this, paths[i], now())) {
      nodes[i] = std::move(*computed);
      continue;
    }
    Count(aLook);
    stored.push_back(i);
    places.push_back(Key(paths[i]));
  }
  const auto place = [&](std::size_t number, std::string_view key, std::string_view leaf) {
    const std::size_t i = stored[number];
    // Further leaves are dropped: this node is incomplete now, and ReadStored replaces it below.
    if (++counts[i] > few) return;
    Count(leaf.size());
    Place(nodes[i], key.substr(places[number].size()), leaf);
  };
  // One more than `few`, or a node with just that many couldn't be told from a larger one.
  store.ForNodes(places, few + 1, place, BytesLeft());
  for (const std::size_t i : stored)
    if (counts[i] > few)
      nodes[i] = ReadStored(paths[i]);
    else
      MakeLists(nodes[i]);
  return nodes;
}

nlohmann::json Tree::ReadStored(const std::string& path) const {
  // Stays null when no leaf is found.
  nlohmann::json node;
  std::size_t count = 0;
  const std::string place = Key(path);
  Count(aLook);
  const auto add = [&](std::string_view key, std::string_view leaf) {
    Count(leaf.size());
    // The store is asked for one leaf more than is allowed, so that too large a node is refused
    // and not cut short.
    if (++count > Limits::read) throw TooMuch();
    Place(node, key.substr(place.size()), leaf);
  };
  store.ForNode(place, Limits::read + 1, add, BytesLeft());
  MakeLists(node);
  return node;
}

nlohmann::json Tree::ReadValues(const std::string& path, std::initializer_list<const char*> names) const {
  return ReadValues(std::vector{path}, names)[0];
}

std::vector<nlohmann::json> Tree::ReadValues(const std::vector<std::string>& paths,
                                             std::initializer_list<const char*> names) const {
  std::vector<nlohmann::json> nodes(paths.size());
  std::vector<std::pair<std::size_t, const char*>> stored;  // nodes, and names of their children
  std::vector<std::string> keys;
  for (std::size_t i = 0; i < paths.size(); ++i) {
    if (Computed::Result computed = Computed::Read(*this, paths[i], now(), names)) {
      nodes[i] = std::move(*computed);
      continue;
    }
    Count(aLook);  // the children lie close by
    // Asked once for each node, which spares a try for every name where nothing below is computed.
    const bool mayCompute = Computed::AreBelow(paths[i]);
    for (const char* name : names) {
      const std::string child = TreePath::Join(paths[i], name);
      if (Computed::Result value = mayCompute ? Computed::Read(*this, child, now()) : std::nullopt) {
        nodes[i][name] = std::move(*value);
        continue;
      }
      // One value for each name, on top of the look: three names of a stored node cost 6 + 3 = 9.
      Count(0);
      stored.emplace_back(i, name);
      keys.push_back(Key(child));
    }
  }
  const auto values = store.GetAll(keys, Limits::text);
  for (std::size_t i = 0; i < values.size(); ++i)
    if (values[i]) nodes[stored[i].first][stored[i].second] = Parse(*values[i]);
  return nodes;
}

nlohmann::json Tree::ReadFields(const std::string& path, const std::vector<std::string>& fields,
                                std::size_t atMost) const {
  constexpr std::size_t passedAtOnce = 10;  // in the time that one takes to read
  nlohmann::json node = nlohmann::json::object();
  const std::string place = Key(path);
  std::size_t count = 0, passed = 0, looked = 0, inChild = 0;
  std::string last;
  const auto look = [&](std::string_view key, std::string_view leaf) {
    // A leaf that is only passed costs about a tenth of a value, and one more value for each 20
    // times aValue of its length.
    const std::size_t bytes = aValue / passedAtOnce + leaf.size() / 20;  // and of long ones still more
    if (++count > Limits::request || (looked += bytes) / aValue > atMost) throw TooMuch();
    // Small costs gather until they make a whole value. Count adds one by itself, so that one is
    // taken off first: 2.5 times aValue is charged as two, and the rest is let go.
    if ((passed += bytes) >= aValue) Count(std::exchange(passed, 0) - aValue);
    const std::vector<std::string_view> names = TreePath::Split(key.substr(place.size()));
    // The node is a plain value itself and has no children.
    if (names.empty()) return;
    // The leaves of one child lie side by side in the order of keys, so one counter is enough.
    if (names[0] != last) last = names[0], inChild = 0;
    nlohmann::json& child = node[last];
    // Once over the bound the count stays there, so no later leaf is put into what is `false` by
    // now.
    if ((inChild += 1 + leaf.size() / Limits::text) > Limits::entry)
      child = false;
    else if (names.size() == 2 && std::ranges::find(fields, names[1]) != fields.end())
      child[std::string(names[1])] = Parse(leaf);
  };
  try {
    store.ForNode(place, Limits::request + 1, look, passedAtOnce * std::min(atMost, all) * aValue);
  } catch (const Refusal& refusal) {
    // Count refuses with the same number, so a used up Limit gives null here too. Others, such as
    // for a broken leaf, go on to the caller.
    if (refusal.status != 413) throw;
    return {};
  }
  return node;
}

void Tree::ForEach(const std::set<std::string>& paths, const std::function<void(const std::string& path)>& act) const {
  if (!store.IsShared()) return std::ranges::for_each(paths, act), void();
  constexpr std::size_t atOnce = 100;
  for (auto next = paths.begin(); next != paths.end();) {
    std::vector<std::string> places;
    const auto first = next;
    for (; next != paths.end() && places.size() < atOnce; ++next) places.push_back(Key(*next));
    if (places.size() > 1) store.Foresee(places, BytesLeft());
    std::for_each(first, next, act);
  }
}

bool Tree::Has(const std::string& path) const {
  Count(aLook);
  return store.Has(Key(path));
}

std::vector<std::string> Tree::Names(const std::string& path) const {
  Count(aLook);
  return store.NamesBelow(Key(path));
}

bool Tree::HasValue(const std::set<std::string>& paths) const {
  std::vector<std::string> places;
  for (const std::string& path : paths) Count(aLook), places.push_back(Key(path));
  bool hasValue = false;
  // One leaf of each is enough: the key of a plain value is the place itself, while those of
  // children go on behind it.
  store.ForNodes(places, 1, [&](std::size_t place, std::string_view key, std::string_view) {
    hasValue = hasValue || key == places[place];
  });
  return hasValue;
}

// What is below them goes, and a player may have written much there bit by bit.
void Tree::CountRemoved(const Values& values) const {
  if (left > Limits::request) return;  // the cloud does this by itself
  std::vector<std::string> places;
  for (const auto& [path, value] : values) places.push_back(Key(path));
  // One more than `left` is already refused, so the store needn't count further. Adding it can't
  // overflow after the check above.
  Count(store.CountToRemove(places, left + 1) * aValue);
}

void Tree::Write(const Values& values, std::int64_t now) {
  CountRemoved(values);
  std::set<std::string> paths;
  for (const auto& [path, value] : values) paths.insert(paths.end(), path);
  std::set<std::string_view> parents;
  ForEach(paths, [&](const std::string& path) {
    const nlohmann::json& value = values.at(path);
    // The empty path sorts before all others, so nothing is written yet when this throws.
    if (path.empty()) throw Refusal{403, "nobody writes the whole tree"};
    Count(aLook + CountValues(value) * aValue);  // before the first is written
    // Has to be found before anything is deleted, as Update needs the old entries to compare with.
    const Ordered::Entries before = Ordered::Find(store, path);
    // A value takes the place of another.
    if (value.is_null() || !IsLeaf(value)) store.Delete(Key(path));
    // For "a" this takes "tree/a/b" but not "tree/ab".
    store.DeleteRange(Key(path) + "/", Key(path) + "0");  // '0' follows '/'
    // A parent that was a value of its own no longer is one.
    for (std::size_t end = path.find('/'); end != path.npos && !value.is_null(); end = path.find('/', end + 1))
      if (const auto parent = std::string_view(path).substr(0, end); parents.insert(parent).second) {
        // Once for each parent is enough: a parent's own path sorts before those below it, so it
        // can't be written again later.
        Count(aLook);
        store.Delete(Key(parent));
      }
    WriteNode(path, value, now);
    Ordered::Update(store, path, before);
  });
}

std::string Tree::RemoveSome(const std::string& path, const std::string& from) {
  constexpr std::size_t atOnce = 500;  // players wait meanwhile
  const auto [list, lists] = Ordered::RangesOf(path);
  for (const auto& [first, end] : {list, lists, Ordered::Range(Key(path) + "/", Key(path) + "0")}) {  // '0' follows '/'
    // Ranges that earlier calls finished are passed over. This needs them in ascending order.
    if (from >= end) continue;
    std::string next;
    std::size_t count = 0;
    store.ForEfforts(std::max(first, from), end, atOnce + 1, [&](std::string_view key, std::size_t effort) {
      // The first key after enough effort is where the next call begins. With efforts of 300, 300
      // and 1, two entries go and the third is given back. It is a key of the store, not a path.
      if (count >= atOnce && next.empty()) next = key;
      count += effort;
    });
    store.DeleteRange(std::max(first, from), next.empty() ? end : next);
    if (!next.empty()) return next;
  }
  return {};
}

void Tree::WriteNode(const std::string& path, const nlohmann::json& value, std::int64_t now, bool isInList) {
  // In a list a null is stored, or [1, null, 3] would leave a gap and read back as an object.
  if (value.is_null() && !isInList) return;
  if (IsLeaf(value)) {
    const std::string leaf =
        IsTimestamp(value) ? std::to_string(now) : value.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
    // Long paths count as well: 300 bytes with a leaf of 10 make 310, while one of 200 adds
    // nothing.
    Count(leaf.size() + (path.size() > aPath ? path.size() : 0));
    return store.Set(Key(path), leaf);
  }
  for (const auto& [key, child] : value.items()) {
    // A slash would put the child deeper than it was, and an empty key would put it in its
    // parent's place.
    if (key.empty() || key.find('/') != key.npos) throw Refusal{400, "a key is empty or holds a slash"};
    // Clean checks the whole path at each step, so its greatest depth also ends this recursion.
    WriteNode(TreePath::Clean(path + "/" + key), child, now, value.is_array());
  }
}
