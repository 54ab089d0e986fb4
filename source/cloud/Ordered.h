#pragma once

#include <array>
#include <optional>
#include <set>
#include <string>
#include <utility>
#include <vector>

class Query;
class Store;

// Lists that are kept in order, so that the first or the last of their children can be read without the others. One
// object for each list and what is asked of it, in the file of its topic, where "*" is any name:
//   const Ordered byName("team/info", "sn");
// The order is that of queries (Query.h): by a child's path or by "$value", and equal ones by their keys. It lies in
// the store beside the tree, with an entry for each child that was written, and changes in the same step as the child.
class Ordered {
 public:
  Ordered(const char* lists, const char* field);

  // For the tree: the entries of all children that a node is, holds or lies in; and what has become of them since.
  using Entries = std::set<std::string>;
  static Entries Find(Store& store, const std::string& path);
  static void Update(Store& store, const std::string& path, const Entries& before);
  // The keys of the chosen children, `atMost` of them; none when that order isn't kept.
  static std::optional<std::vector<std::string>> Choose(Store& store, const std::string& list, const Query& query,
                                                        std::size_t atMost);

  // Where the entries lie of all lists that a node is or holds: from a key up to, but without, the next.
  using Range = std::pair<std::string, std::string>;
  static std::array<Range, 2> RangesOf(const std::string& node);

  // At a cloud's start: puts in order what was written before that order was kept.
  static void Complete(Store& store);
  // A cloud that doesn't keep it has written, too: the next start looks again.
  static void Doubt(Store& store);
};
