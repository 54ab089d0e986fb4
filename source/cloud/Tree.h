#pragma once

#include <cstdint>
#include <functional>
#include <initializer_list>
#include <map>
#include <nlohmann/json_fwd.hpp>
#include <set>
#include <string>
#include <vector>

class Query;
class Store;

// Of a node with all below it.
template <class Json>
std::size_t CountValues(const Json& node) {
  std::size_t count = 1;
  if (node.is_structured())
    for (const Json& child : node) count += CountValues(child);
  return count;
}

// The JSON tree that all players share. The store has one entry for each leaf, by its path, so a subtree
// is a range of keys. Empty lists and objects are leaves too: what was written reads back the same.
// Children "0", "1", ... read back as a list.
class Tree {
 public:
  // `now` is for nodes that are computed when they are read (Computed.h).
  Tree(Store& store, std::function<std::int64_t()> now) : store(store), now(std::move(now)) {}

  // Null when there is no such node.
  nlohmann::json Read(const std::string& path) const;
  // Chosen children, in order. Others aren't read where that order is kept (Ordered.h).
  nlohmann::ordered_json Read(const std::string& path, const Query& query) const;
  // How many children that would be, of a list that is kept in order.
  std::size_t CountChosen(const std::string& path, const Query& query) const;
  // These two know only what was written.
  nlohmann::json ReadStored(const std::string& path) const;
  // Of the node's children those with these names, as far as they are short plain values: players may have written much
  // more. Null when there are none.
  nlohmann::json ReadValues(const std::string& path, std::initializer_list<const char*> names) const;
  // The same of many nodes at once.
  std::vector<nlohmann::json> ReadValues(const std::vector<std::string>& paths,
                                         std::initializer_list<const char*> names) const;
  // Its children with only these fields of each, or false for one that holds more than any game writes: for what may be
  // too full to be read. Null when it's too full even to be looked through, or that takes as long as more than `atMost`
  // values.
  nlohmann::json ReadFields(const std::string& path, const std::vector<std::string>& fields,
                            std::size_t atMost = SIZE_MAX) const;
  // Acts on one node after the other. What is read there for it comes together for many of them.
  void ForEach(const std::set<std::string>& paths, const std::function<void(const std::string& path)>& act) const;
  bool Has(const std::string& path) const;
  // Of its children, without a look at what they hold.
  std::vector<std::string> Names(const std::string& path) const;
  // Whether one of them is a plain value, without children.
  bool HasValue(const std::set<std::string>& paths) const;

  // Values by path, parents before their children, in one step of the store. A null removes the node;
  // {".sv": "timestamp"} becomes the time.
  using Values = std::map<std::string, nlohmann::json>;
  void Write(const Values& values, std::int64_t now);
  // Of all that lies below it. Gives the place from which to go on, which spares a search through what is gone already;
  // empty when that was all of it.
  std::string RemoveSome(const std::string& path, const std::string& from = {});

  // As long as it lives, all that is read and written counts together, in values; long ones count as several. Who wants
  // more gets a Refusal. Within another, that one rests.
  class Limit {
   public:
    Limit(const Tree& tree, std::size_t values) : values(values), before(tree.left), tree(tree) { tree.left = values; }
    ~Limit() { tree.left = before; }
    Limit(const Limit&) = delete;
    std::size_t Taken() const { return values - tree.left; }

   private:
    const std::size_t values, before;
    const Tree& tree;
  };

 private:
  std::vector<nlohmann::json> ReadAll(const std::vector<std::string>& paths) const;
  void Count(std::size_t bytes) const;
  std::size_t BytesLeft() const;
  void CountRemoved(const Values& values) const;
  void WriteNode(const std::string& path, const nlohmann::json& value, std::int64_t now, bool isInList = false);

  Store& store;
  const std::function<std::int64_t()> now;
  mutable std::size_t left = SIZE_MAX;  // values
};
