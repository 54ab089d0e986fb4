#pragma once

#include <cstddef>
#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>

// What a step on a database has read, with what it has changed there since: nodes with all that lies below them. The
// database needn't be asked for them again.
class KnownNodes {
 public:
  // A node of which all entries were added.
  void Add(const std::string& node) { nodes.insert(node); }
  // A key alone; none if there is no such entry.
  void AddKey(std::string_view key, const std::optional<std::string>& value);
  void AddEntry(std::string_view key, std::string_view value) { entries.insert_or_assign(std::string(key), value); }
  void Clear();
  std::size_t Size() const { return nodes.size() + keys.size() + entries.size(); }

  // Whether all is known of a key, of a node, and of the keys from `from` up to, but without, `before`.
  bool HasKey(std::string_view key) const { return keys.contains(key) || HasNode(key); }
  bool HasNode(std::string_view node) const { return nodes.contains(node) || HasRange(node, node); }
  bool HasRange(std::string_view from, std::string_view before) const;

  // Of keys that are known.
  std::optional<std::string> Get(std::string_view key) const;
  using Visit = std::function<void(std::string_view key, std::string_view value)>;
  void ForEach(std::string_view from, std::string_view before, std::size_t atMost, const Visit& visit) const;

  // None for what goes. False when it's so already; nothing is noted of keys that aren't known.
  bool Change(std::string_view key, std::optional<std::string_view> value);
  void DeleteRange(std::string_view from, std::string_view before);

 private:
  std::set<std::string, std::less<>> nodes, keys;
  std::map<std::string, std::string, std::less<>> entries;
};
