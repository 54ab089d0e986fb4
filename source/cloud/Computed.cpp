#include "cloud/Computed.h"

#include <nlohmann/json.hpp>

#include "cloud/Tree.h"
#include "cloud/TreePath.h"

namespace {

using Segments = std::vector<std::string_view>;

struct Kind {
  std::string nodes;
  Computed::Run run;
};
std::vector<Kind>& All() {
  static std::vector<Kind> all;
  return all;
}

// What stands for each "*", when the path leads to such a node or into it.
std::optional<std::vector<std::string>> Names(const Segments& path, const Segments& nodes) {
  if (path.size() < nodes.size()) return {};
  std::vector<std::string> names;
  for (std::size_t i = 0; i < nodes.size(); ++i) {
    if (nodes[i] == "*")
      names.emplace_back(path[i]);
    else if (nodes[i] != path[i])
      return {};
  }
  return names;
}

}  // namespace

Computed::Computed(const char* nodes, Run run) { All().push_back({nodes, run}); }

Computed::Result Computed::Read(const Tree& tree, const std::string& path, std::int64_t now) {
  const Segments segments = TreePath::Split(path);
  for (const Kind& kind : All()) {
    const Segments nodes = TreePath::Split(kind.nodes);
    const auto names = Names(segments, nodes);
    if (!names) continue;
    std::string place;
    for (std::size_t i = 0; i < nodes.size(); ++i) place = TreePath::Join(place, segments[i]);
    nlohmann::json::json_pointer below;
    for (std::size_t i = nodes.size(); i < segments.size(); ++i) below /= std::string(segments[i]);
    const Result node = kind.run({tree, place, *names, now});
    if (!node || below.empty()) return node;
    return node->contains(below) ? node->at(below) : nlohmann::json();
  }
  return {};
}
