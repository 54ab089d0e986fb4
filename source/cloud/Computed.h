#pragma once

#include <cstdint>
#include <initializer_list>
#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class Tree;

// Nodes that are worked out whenever somebody reads them or a part of them, since they change with the time:
// the profile of a simulated player, the points of rivals. One object for each kind, where "*" is any name:
//   const Computed profile("users/*/public", [](const Computed::Call& call) -> Computed::Result { ... });
// Who reads what lies around such a node gets only what is stored there, and who listens to it hears of what
// is written there.
class Computed {
 public:
  struct Call {
    const Tree& tree;
    const std::string& path;                // of the node
    const std::vector<std::string>& names;  // one for each "*"
    const std::int64_t now;                 // milliseconds since 1970
    // Those of the node's children that somebody wants to know; all if there are none.
    const std::initializer_list<const char*> wanted;
    bool Wants(std::string_view child) const;
  };
  using Result = std::optional<nlohmann::json>;  // none: this one is as it was written
  using Run = Result (*)(const Call&);

  Computed(const char* nodes, Run run);

  // For the tree. None when the path leads to no such node.
  static Result Read(const Tree& tree, const std::string& path, std::int64_t now,
                     std::initializer_list<const char*> wanted = {});
  // Whether some may lie below that node.
  static bool AreBelow(const std::string& path);
};
